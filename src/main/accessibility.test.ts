import type { ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import axe from 'axe-core'
import type { Frame } from 'playwright-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { connect, type RunningWindow } from '../desktop/testing'
import { translate } from '../shared/translator'
import { startBuiltProgram } from './testing/builtProgram'

/** axe-core over whatever the sidebar and the tab bars of the real window lead to, so a new page needs no line here. */

const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'velmo-accessibility-'))
let program: ChildProcess
let programWindow: RunningWindow
let ui: Frame

beforeAll(async () => {
  program = startBuiltProgram(folder)
  programWindow = await connect(folder)
  ui = programWindow.ui
  // What has to scroll anywhere does so in the smallest window.
  await programWindow.shell.setViewportSize({ width: 960, height: 600 })
  await setUpWithSampleData()
  await ui.evaluate(axe.source)
})

afterAll(async () => {
  await programWindow?.close()
  program.kill()
  await once(program, 'exit')
  fs.rmSync(folder, { recursive: true, force: true })
})

it.each(['light', 'dark'])('finds no barrier on any page or tab in the %s theme', { timeout: 300_000 }, async theme => {
  await ui.evaluate(theme => document.documentElement.setAttribute('data-theme', theme), theme)
  const barriers: string[] = []
  const entries = await ui.getByRole('navigation').first().getByRole('button').all()
  expect(entries).not.toEqual([])
  for (const entry of entries) {
    await entry.click()
    await entry.and(ui.locator('[aria-current]')).waitFor()
    barriers.push(...(await barriersInTabs(await entry.innerText(), 0)))
  }
  expect(barriers).toEqual([])
})

it('names the language of the frame and the page inside it', async () => {
  const { shell } = programWindow
  expect(await shell.locator('html').getAttribute('lang')).toBe('tr')
  expect(await shell.locator('iframe').getAttribute('title')).toBe(await ui.title())
})

/** A tab may hold a tab bar of its own, which then is the next one on the page. */
async function barriersInTabs(place: string, depth: number): Promise<string[]> {
  await untilDrawn(place)
  const tabs = await ui.getByRole('tablist').nth(depth).getByRole('tab').all()
  if (tabs.length === 0) return (await findBarriers()).map(barrier => `${place}: ${barrier}`)
  const barriers: string[] = []
  for (const tab of tabs) {
    await tab.click()
    await tab.and(ui.locator('[aria-selected="true"]')).waitFor()
    barriers.push(...(await barriersInTabs(`${place} > ${await tab.innerText()}`, depth + 1)))
  }
  return barriers
}

/** What is half faded in would be judged by its passing colours. */
async function untilDrawn(place: string): Promise<void> {
  const findUnfinished = () =>
    ui.evaluate(() =>
      [
        ...document.querySelectorAll('.loading, .arriving, [aria-busy="true"]'),
        ...document.getAnimations().map(({ effect }) => (effect as KeyframeEffect).target),
      ].map(element => element?.outerHTML.slice(0, 160)),
    )
  await expect.poll(findUnfinished, { timeout: 30_000, message: `${place} never comes to rest` }).toEqual([])
}

function findBarriers(): Promise<string[]> {
  return ui.evaluate(async () => {
    const { violations } = await (window as unknown as { axe: typeof axe }).axe.run({ resultTypes: ['violations'] })
    return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id} at ${html.slice(0, 160)}`))
  })
}

async function setUpWithSampleData(): Promise<void> {
  const button = (name: string) => ui.getByRole('button', { name, exact: true })
  await button('Türkçe').click()
  for (const step of ['currency', 'company', 'cash', 'sample', 'done'] as const) {
    await button(translate('tr', 'setupWizard.next')).click()
    await ui.getByRole('heading', { name: translate('tr', `setupWizard.${step}_title`), exact: true }).waitFor()
    if (step === 'sample') await ui.getByRole('checkbox').check()
  }
  await button(translate('tr', 'setupWizard.finish')).click()
  await ui.getByRole('navigation').first().waitFor()
}
