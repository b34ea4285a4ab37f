import type axe from 'axe-core'

/** A control that shows something and changes nothing. Its name finds it again after the page was mounted anew. */
export interface Opener {
  name: string
  label: string
}

export interface PageTexts {
  /** Of the buttons that open something. */
  openingLabels: string[]
  /** Of the choices that would outlast the page: language and theme. */
  lastingChoices: string[]
  /** What the keys of the catalog begin with. */
  namespaces: string[]
}

/** Runs in the program's page and travels there as text, so it may use nothing else of this file. */
export function createWalker({ openingLabels, lastingChoices, namespaces }: PageTexts) {
  const OPENS = [
    '[role="tab"][aria-selected="false"]',
    'tr[tabindex]',
    '.tile.busy',
    '.photo-open',
    '[aria-keyshortcuts="Control+N"]',
    '[aria-expanded="false"]',
  ].join()
  const UNFINISHED = '.loading, .arriving, [aria-busy="true"]'
  const NO_TEXT = new RegExp(
    `\\b(${namespaces.join('|')})\\.[a-z][\\w.]+|\\{\\{\\S*|\\b(undefined|NaN)\\b|\\[object`,
    'g',
  )
  const PATIENCE_MS = 60_000

  const all = (selector: string, root: ParentNode = document) => [...root.querySelectorAll<HTMLElement>(selector)]
  const textOf = (element?: Element | null) => element?.textContent.trim() ?? ''
  const entries = () => all('nav .side-list button')
  const openTabs = () => all('h1, [role="tab"][aria-selected="true"]').map(textOf)

  let hasChanged = false
  new MutationObserver(() => {
    hasChanged = true
  }).observe(document.body, { subtree: true, childList: true, characterData: true })

  /** Each turn waits for an answer of the core, and so for those that were asked before it. */
  async function until<Found>(what: string, find: () => Found | undefined | false): Promise<Found> {
    for (const end = performance.now() + PATIENCE_MS; performance.now() < end; await window.api.app.getInfo()) {
      const found = find()
      if (found) return found
    }
    throw new Error(`Waited in vain for ${what} in ${openTabs().join(' > ')}`)
  }

  async function untilAtRest(): Promise<void> {
    let quietTurns = 0
    await until('the end of all loading', () => {
      const unfinished = document.querySelector(UNFINISHED)
      // A photo is read only once it is in sight.
      unfinished?.scrollIntoView({ block: 'nearest' })
      quietTurns = hasChanged || unfinished ? 0 : quietTurns + 1
      hasChanged = false
      return quietTurns > 2
    })
  }

  /** Those of the topmost dialog, if there is one. In a dialog or a form, the same words would change something. */
  function controls(): HTMLElement[] {
    const isChoice = (control: Element) => control.ariaPressed === 'false' && !lastingChoices.includes(textOf(control))
    const isListed = (control: Element) => openingLabels.includes(textOf(control))
    return all('button:enabled, tr', all('main, [aria-modal="true"]').at(-1)).filter(
      control =>
        control.matches(OPENS) ||
        ((isChoice(control) || isListed(control)) && !control.closest('form:not(.bar), [aria-modal="true"]')),
    )
  }

  /** Controls that do the same share a name: of a table's rows, one of each state is enough, and folds open together. */
  function nameOf(control: HTMLElement): string {
    const bar = control.closest('[role="tablist"]')
    if (bar) return [bar.ariaLabel, textOf(control)].join('|')
    if (control.matches('.fold')) return [...openTabs(), 'folds'].join('|')
    const row = control.closest('tr')
    return [
      ...openTabs(),
      textOf(control.closest('section')?.querySelector('h2')),
      textOf(control.closest('table')?.tHead),
      ...(row ? all('.badge', row).map(textOf) : []),
      control === row ? '' : textOf(control),
    ].join('|')
  }

  return {
    pages: async () => (await until('the sidebar', () => entries().length > 0 && entries())).map(textOf),

    openers: (): Opener[] =>
      controls().map(control => ({ name: nameOf(control), label: textOf(control).slice(0, 40) })),

    /** The sidebar mounts its page anew, which ends every form and dialog. */
    async go(page: string, path: Opener[]): Promise<void> {
      const before = document.querySelector('main')
      entries()
        .find(entry => textOf(entry) === page)!
        .click()
      await until(page, () => !before?.isConnected)
      await untilAtRest()
      for (const { name } of path) {
        const isNamed = (control: HTMLElement) => nameOf(control) === name
        const control = await until(name, () => controls().find(isNamed))
        for (const each of control.matches('.fold') ? controls().filter(isNamed) : [control]) each.click()
        if (control.role === 'tab') await until(name, () => control.ariaSelected === 'true')
        await untilAtRest()
      }
    },

    /** Also in what only the pointer or a screen reader brings out. */
    missingTexts(): string[] {
      const texts = all('body *:not(script, style)').flatMap(element => [
        ...[...element.childNodes].map(node => node.nodeValue),
        ...['title', 'placeholder', 'alt', 'aria-label', 'label'].map(name => element.getAttribute(name)),
      ])
      return texts.flatMap(text => text?.match(NO_TEXT) ?? [])
    },

    shownErrors: () => all('[role="alert"]').map(textOf),

    emptyLists: () => all('.empty, .msg.info').map(textOf),

    /** The same for two views of one tab that are built of the same parts. */
    makeUp(): string {
      const parts = all('body *').map(part => [part.tagName, ...part.classList, ...part.getAttributeNames()].join())
      return [...openTabs(), ...[...new Set(parts)].sort()].join('|')
    },

    async barriers(): Promise<string[]> {
      await untilAtRest()
      // What is half faded in would be judged by its passing colours.
      await until('the end of all animations', () => document.getAnimations().length === 0)
      const { violations } = await (window as unknown as { axe: typeof axe }).axe.run({ resultTypes: ['violations'] })
      return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id} at ${html.slice(0, 160)}`))
    },
  }
}
