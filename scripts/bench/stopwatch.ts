import type { ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { setTimeout as wait } from 'node:timers/promises'
import type Database from 'better-sqlite3'
import type { Frame } from 'playwright-core'
import { type TextKey, translate } from '../../src/shared/translator'

/** What shows that a page is there. */
export const ROWS = '.page tbody td:not(.empty)'
export const TABS = '.page [role=tab]'

const ROUNDS = 5
const PATIENCE_MS = 120_000

/** A request as the page calls it: `['cari.list', { search: 'gıda' }]`. */
export type Call = [request: string, ...args: unknown[]]

export interface Figures {
  ms: number
  /** The same rows read or written by plain SQL in the same rounds. */
  plainMs?: number
  /** The longest time in which the core could answer nobody else. */
  heldMs?: number
}

/** Measures the running program and prints a line for each thing that a user does. */
export class Stopwatch {
  constructor(
    private readonly core: ChildProcess,
    /** The program's page, in English. */
    readonly ui: Frame,
    /** The plain side: a connection of its own to the program's data file. */
    readonly sql: Database.Database,
    /** The program's data folder; it is removed after the run. */
    readonly folder: string,
  ) {}

  /** From the click in the sidebar to `content`, seen from inside the page. */
  page(label: TextKey, content: string, plain?: string): Promise<void> {
    const open = async () => {
      await this.ui.getByRole('button', { name: translate('en', 'menu.help'), exact: true }).click()
      await this.ui.getByRole('heading', { name: translate('en', 'components.header_titles.yardim') }).waitFor()
      return this.ui.evaluate(openPage, [translate('en', label), content] as const)
    }
    const readPlain = plain ? () => this.sql.prepare(plain).all() : undefined
    return this.measure(`open the page: ${translate('en', label)}`, open, readPlain)
  }

  /** A request beside the query that reads the same rows. */
  reading(what: string, call: Call, plain: string, ...values: unknown[]): Promise<void> {
    return this.measure(
      what,
      () => this.send(call),
      () => this.sql.prepare(plain).all(...values),
    )
  }

  /**
   * `action` answers the milliseconds that it took. Both sides take turns, and the best round of each counts: what else
   * the computer did then belongs to neither. For the core's pause the middle round counts.
   */
  async measure(what: string, action: () => Promise<number>, plain?: () => unknown, rounds = ROUNDS): Promise<void> {
    const times: number[] = []
    const plainTimes: number[] = []
    const pauses: number[] = []
    for (let round = 0; round < rounds; round++) {
      await this.longestPause()
      times.push(await Promise.race([action(), giveUpOn(what)]))
      pauses.push(await this.longestPause())
      const start = performance.now()
      plain?.()
      plainTimes.push(performance.now() - start)
    }
    const heldMs = pauses.sort((a, b) => a - b)[Math.floor(rounds / 2)]
    this.print(what, { ms: Math.min(...times), plainMs: plain && Math.min(...plainTimes), heldMs })
  }

  /** The milliseconds from the page's call to the answer in the page. */
  send([request, ...args]: Call): Promise<number> {
    return this.ui.evaluate(
      async ([road, args]) => {
        // biome-ignore lint/suspicious/noExplicitAny: the table of requests is walked by name
        const send = road.reduce((node: any, name) => node[name], window.api)
        const start = performance.now()
        await send(...args)
        return performance.now() - start
      },
      [request.split('.'), args] as const,
    )
  }

  /** Of the core's thread, since this was asked last. */
  async longestPause(): Promise<number> {
    this.core.send('longest pause?')
    const [ms] = await once(this.core, 'message')
    return ms
  }

  async coreMegabytes(): Promise<number> {
    this.core.send('memory?')
    const [bytes] = await once(this.core, 'message')
    return bytes / 2 ** 20
  }

  print(what: string, { ms, plainMs, heldMs }: Figures): void {
    const cell = (figure?: number) => figure?.toFixed(figure < 10 ? 1 : 0) ?? ''
    printLine(what, [ms, plainMs, plainMs && ms / plainMs, heldMs].map(cell))
  }

  printHeading(area: string): void {
    printLine(`\n${area.toUpperCase().padEnd(WHAT_WIDTH)}`, ['ms', 'plain', 'ratio', 'core held'])
  }
}

const WHAT_WIDTH = 48

/** An action may wait for something that never shows. */
async function giveUpOn(what: string): Promise<never> {
  await wait(PATIENCE_MS, undefined, { ref: false })
  throw new Error(`No end in sight: ${what}`)
}

function printLine(what: string, cells: string[]): void {
  console.log(what.padEnd(WHAT_WIDTH) + cells.map(cell => cell.padStart(10)).join(''))
}

/** For `evaluate`: the milliseconds from the click until `content` is there. */
export async function clickAndWait(button: HTMLElement, content: string): Promise<number> {
  const start = performance.now()
  button.click()
  while (!document.querySelector(content)) await new Promise(requestAnimationFrame)
  return performance.now() - start
}

async function openPage([label, content]: readonly [string, string]): Promise<number> {
  const buttons = [...document.querySelectorAll<HTMLElement>('.side button')]
  const start = performance.now()
  buttons.find(button => button.textContent === label)!.click()
  while (!document.querySelector(content)) await new Promise(requestAnimationFrame)
  return performance.now() - start
}
