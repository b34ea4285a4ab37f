import assert from 'node:assert/strict'
import type { ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import type Database from 'better-sqlite3'
import type { Frame } from 'playwright-core'
import { buildStyledWorksheet, type SheetCell, writeWorkbook } from '../../src/main/services/workbook/xlsxHelpers'
import { type TextKey, translate } from '../../src/shared/translator'

/** What shows that a page is there. */
export const ROWS = '.page tbody td:not(.empty)'
export const TABS = '.page [role=tab]'
export const HOME_FIGURES = '.stack:not(.arriving) .figures b'

/** The pages from which the others are opened: they read nothing that grows. */
const HELP = { label: 'menu.help', title: 'components.header_titles.yardim' } as const
const SETTINGS = { label: 'menu.settings', title: 'components.header_titles.ayarlar' } as const

const ROUNDS = 5
const PATIENCE_MS = 120_000

/** A request as the page calls it: `['cari.list', { search: 'gıda' }]`. */
export type Call = [request: string, ...args: unknown[]]

/** The query, or all the queries, that an action cannot do without. */
type Plain = string | string[]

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
  page(label: TextKey, content: string, plain?: Plain): Promise<void> {
    const entry = (of: TextKey) =>
      this.ui.locator('.side').getByRole('button', { name: translate('en', of), exact: true })
    const before = label === 'menu.help' ? SETTINGS : HELP
    const open = async () => {
      await entry(before.label).click()
      await this.ui.getByRole('heading', { name: translate('en', before.title), level: 1 }).waitFor()
      return entry(label).evaluate(clickAndWait, content)
    }
    const readPlain = plain ? () => this.readPlain(plain) : undefined
    return this.measure(`open the page: ${translate('en', label)}`, open, readPlain)
  }

  /** A request beside the queries that read the same rows. One that finds nothing where they do was asked wrongly. */
  reading(what: string, call: Call, plain: Plain, ...values: unknown[]): Promise<void> {
    const isEmptyInFile = this.readPlain([plain].flat()[0]!, values) === 0
    const read = async () => {
      const { ms, isEmpty } = await this.ask(call)
      if (isEmpty && !isEmptyInFile) throw new Error(`An empty answer: ${what}`)
      return ms
    }
    return this.measure(what, read, () => this.readPlain(plain, values))
  }

  /** A request that writes. `call` gets the round, for a name or a record that serves only once. */
  saving(what: string, call: (round: number) => Call): Promise<void> {
    let round = 0
    return this.measure(what, () => this.send(call(round++)))
  }

  /** The first value of each row. */
  idsOf(query: string): number[] {
    return this.sql.prepare<[], number>(query).pluck().all()
  }

  /** For a request that would gladly pass over rows that are cancelled already: it must cancel every one of `ids`. */
  async cancel(request: string, table: string, ids: unknown[]): Promise<number> {
    const cancelled = this.sql.prepare<[string], number>(`
      SELECT COUNT(*) FROM ${table} WHERE is_cancelled = 1 AND id IN (SELECT value FROM json_each(?))`)
    const countCancelled = () => cancelled.pluck().get(JSON.stringify(ids))!
    const before = countCancelled()
    const ms = await this.send([request, ids])
    assert(ids.length > 0 && countCancelled() - before === ids.length, `${request} found rows cancelled already`)
    return ms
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

  /** The milliseconds from the page's call to the answer in the page. A refusal ends the run, thrown or answered. */
  async send(call: Call): Promise<number> {
    return (await this.ask(call)).ms
  }

  private ask([request, ...args]: Call): Promise<{ ms: number; isEmpty: boolean }> {
    return this.ui.evaluate(
      async ([road, args]) => {
        // biome-ignore lint/suspicious/noExplicitAny: the table of requests is walked by name
        const send = road.reduce((node: any, name) => node[name], window.api)
        const start = performance.now()
        const answer = await send(...args)
        const ms = performance.now() - start
        if (answer?.success === false) throw new Error(`${road.join('.')} was refused: ${JSON.stringify(answer)}`)
        const lists = Array.isArray(answer) ? [answer] : Object.values(answer ?? {}).filter(Array.isArray)
        return { ms, isEmpty: answer === null || (lists.length > 0 && lists.every(list => list.length === 0)) }
      },
      [request.split('.'), args] as const,
    )
  }

  /** Answers the number of rows. */
  private readPlain(plain: Plain, values: unknown[] = []): number {
    return [plain].flat().reduce((rows, query) => rows + this.sql.prepare(query).all(...values).length, 0)
  }

  /** Writes a workbook into the folder where the request's dialog opens, chooses it there, and answers its token. */
  async chooseWorkbook(request: string, folder: string, rows: SheetCell[][]): Promise<string> {
    const target = { folder: path.join(this.folder, folder), fileName: 'filled.xlsx' }
    await writeWorkbook(buildStyledWorksheet({ rows }), target)
    const choice = this.ui.evaluate<{ token: string }>(`window.api.${request}()`)
    await this.ui.page().getByText(target.fileName).dblclick()
    return (await choice).token
  }

  /** Removes the rows that `work` adds to these tables, so that the areas after it measure the same company. */
  async takingBack(tables: string[], work: () => Promise<void>): Promise<void> {
    const lastIds = tables.map(table => this.sql.prepare(`SELECT COALESCE(MAX(id), 0) FROM ${table}`).pluck().get())
    await work()
    // Nothing else links to these rows, and SQLite would read whole tables for each of them to be sure.
    this.sql.pragma('foreign_keys = OFF')
    for (const [i, table] of tables.entries()) this.sql.prepare(`DELETE FROM ${table} WHERE id > ?`).run(lastIds[i])
    this.sql.pragma('foreign_keys = ON')
  }

  /** Of the core's thread, since this was asked last. */
  async longestPause(): Promise<number> {
    this.core.send('longest pause?')
    const [ms] = await once(this.core, 'message')
    return ms
  }

  /** A leak shows in `kept`. The whole process also has SQLite's cache and the room that V8 takes when it is busy. */
  async coreMegabytes(): Promise<{ kept: number; whole: number }> {
    this.core.send('memory?')
    const [{ heapUsed, rss }] = await once(this.core, 'message')
    return { kept: heapUsed / 2 ** 20, whole: rss / 2 ** 20 }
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

/** For `evaluate`: the milliseconds from the click until `content` is there and laid out. */
export async function clickAndWait(button: HTMLElement, content: string): Promise<number> {
  if (document.querySelector(content)) throw new Error(`There before the click: ${content}`)
  const start = performance.now()
  button.click()
  while (!document.querySelector(content)) await new Promise(requestAnimationFrame)
  document.body.getBoundingClientRect()
  return performance.now() - start
}
