import fs from 'node:fs'
import axe from 'axe-core'
import type { Frame } from 'playwright-core'
import type { RunningWindow } from '../../../desktop/testing'
import { catalogs } from '../../../renderer/locales/catalogs'
import { LANGUAGES, type Language, translate } from '../../../shared/translator'
import { createWalker, type Opener } from './inPage'
import { OPENING_BUTTONS } from './openingButtons'

/** A busy machine is no failure. A page that hangs for good runs into the time limit. */
const SLOW_MACHINE = '[Renderer] The page stopped responding.'

export interface View {
  /** The page, and what was pressed on the way from there. */
  place: string[]
  faults: string[]
  emptyLists: string[]
}

/** From now on. Answers the function that hands over what has gone wrong since it was last called. */
export function watchErrors({ shell }: RunningWindow, logFile: string): () => string[] {
  const pageErrors: string[] = []
  shell.on('pageerror', error => pageErrors.push(error.message))
  shell.on('console', message => message.type() === 'error' && pageErrors.push(message.text()))
  let linesRead = 0
  return () => {
    const lines = fs.readFileSync(logFile, 'utf8').split('\n').slice(linesRead, -1)
    linesRead += lines.length
    const logged = lines.flatMap(line => line.split('] [error] ').slice(1)).filter(text => text !== SLOW_MACHINE)
    return [
      ...pageErrors.splice(0).map(text => `page error: ${text}`),
      ...logged.map(text => `error in the log: ${text}`),
    ]
  }
}

/** Loads the page anew in that language and theme. */
export async function startWalk(ui: Frame, takeErrors: () => string[], language: Language, theme: string) {
  await ui.evaluate(stored => void Object.assign(localStorage, stored), { language, theme })
  await ui.goto(ui.url())
  await ui.evaluate(axe.source)
  const walker = await ui.evaluateHandle(createWalker, {
    openingLabels: OPENING_BUTTONS.map(key => translate(language, key)),
    lastingChoices: [
      ...LANGUAGES.map(({ name }) => name),
      ...(['system', 'light', 'dark'] as const).map(name => translate(language, `ayarlar.theme_${name}`)),
    ],
    namespaces: Object.keys(catalogs[language]),
  })
  const pages = await walker.evaluate(walker => walker.pages())
  const pressed = new Set<string>()
  const judged = new Set<string>()

  async function* everyView(): AsyncGenerator<View> {
    for (const page of pages) yield* viewsFrom(page, [])
    await ui.locator('h1').press('Control+k')
    await ui.getByRole('dialog').locator('input').fill('ay')
    await ui.getByRole('option').first().waitFor()
    yield judge(['Ctrl+K'])
  }

  async function* viewsFrom(page: string, path: Opener[]): AsyncGenerator<View> {
    await walker.evaluate((walker, { page, path }) => walker.go(page, path), { page, path })
    const openers = await walker.evaluate(walker => walker.openers())
    const unpressed = openers.filter(({ name }) => !pressed.has(name) && pressed.add(name))
    yield judge([page, ...path.map(({ label }) => label)])
    for (const opener of unpressed) yield* viewsFrom(page, [...path, opener])
  }

  async function judge(place: string[]): Promise<View> {
    const faults = [...(await findBarriers()), ...(await findFaults())]
    return { place, faults, emptyLists: await walker.evaluate(walker => walker.emptyLists()) }
  }

  /** What the page shows now, and what has gone wrong since the last look. */
  async function findFaults(): Promise<string[]> {
    const [texts, shown] = await walker.evaluate(walker => [walker.missingTexts(), walker.shownErrors()] as const)
    return [...texts.map(text => `no text: ${text}`), ...shown.map(text => `error shown: ${text}`), ...takeErrors()]
  }

  /** axe takes longer than all the rest, so it is spared views whose like it has seen. */
  async function findBarriers(): Promise<string[]> {
    const makeUp = await walker.evaluate(walker => walker.makeUp())
    if (judged.has(makeUp)) return []
    judged.add(makeUp)
    return walker.evaluate(walker => walker.barriers())
  }

  return { everyView, findFaults }
}
