import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import Database from 'better-sqlite3'
import type { Frame } from 'playwright-core'
import { setDataFolder } from '../../src/desktop/paths'
import { connect } from '../../src/desktop/testing'
import { closeDatabase, DB_FILE_NAME } from '../../src/main/database/db'
import { todayLocal } from '../../src/main/utils/dateUtils'
import type { Api } from '../../src/shared/api'
import { type TextKey, translate } from '../../src/shared/translator'
import { COMPANY, createTenYearCompany } from './company'

/** The company is made once and kept; each run works on a copy. */
const companyFolder = path.join(os.tmpdir(), `velmo-bench-company-${os.userInfo().username}`)
const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'velmo-bench-'))
const dataFile = path.join(folder, DB_FILE_NAME)
const ROUNDS = 5

interface Result {
  what: string
  ms: number
  /** The same rows read or written by plain SQL in this run. */
  plainMs?: number
}
const results: Result[] = []
let sql: Database.Database

/** From the click to the first rows, seen from inside the page. */
async function measurePages(ui: Frame): Promise<void> {
  const pages: [label: TextKey, rows: string][] = [
    ['menu.dashboard', ACCOUNTS],
    ['menu.accounts', ACCOUNTS],
    ['menu.income_expense', 'SELECT * FROM cash_transactions ORDER BY transaction_date DESC, id DESC LIMIT 1000'],
    ['menu.checks', 'SELECT * FROM checks ORDER BY due_date'],
  ]
  for (const [label, rows] of pages) {
    const times: number[] = []
    for (let round = 0; round < ROUNDS; round++) {
      await ui.getByRole('button', { name: translate('en', 'menu.help') }).click()
      await ui.getByRole('heading', { name: translate('en', 'components.header_titles.yardim') }).waitFor()
      times.push(await ui.evaluate(timeToFirstRow, translate('en', label)))
    }
    results.push({
      what: `open the page: ${translate('en', label)}`,
      ms: middle(times),
      plainMs: await median(() => sql.prepare(rows).all()),
    })
  }
}

async function timeToFirstRow(label: string): Promise<number> {
  const buttons = [...document.querySelectorAll<HTMLElement>('.side button')]
  const start = performance.now()
  buttons.find(button => button.textContent === label)!.click()
  while (!document.querySelector('.page tbody td:not(.empty)')) await new Promise(requestAnimationFrame)
  return performance.now() - start
}

const ACCOUNTS = `
  SELECT account.*, SUM(CASE WHEN transaction_type IN ('debt', 'adjustment', 'payment') THEN amount_kurus
    WHEN transaction_type <> 'opening' THEN -amount_kurus ELSE 0 END) AS net
  FROM cari_accounts account LEFT JOIN cari_transactions movement
    ON movement.cari_account_id = account.id AND movement.is_deleted = 0 AND movement.is_cancelled = 0
  WHERE account.is_deleted = 0 GROUP BY account.id`

/** From the page's call to the answer in the page. */
async function measureRequests(ui: Frame): Promise<void> {
  const today = todayLocal()
  const month = today.slice(0, 7)
  const year = Number(today.slice(0, 4))
  const read = async (what: string, call: Call, plain: string) =>
    results.push({
      what,
      ms: await median(() => inPage(ui, call)),
      plainMs: await median(() => sql.prepare(plain).all()),
    })
  const write = async (what: string, call: Call, plain: () => unknown, rounds = ROUNDS) =>
    results.push({ what, ms: await median(() => inPage(ui, call), rounds), plainMs: await median(plain, rounds) })

  await read(
    'search an account',
    [['cari', 'list'], { search: 'yıldız gıda' }],
    `${ACCOUNTS} HAVING name LIKE '%Yıldız Gıda%'`,
  )
  await read(
    "a month's cash rows",
    [['kasa', 'list'], { date_from: `${month}-01`, date_to: `${month}-31` }],
    `SELECT * FROM cash_transactions WHERE transaction_date BETWEEN '${month}-01' AND '${month}-31'`,
  )
  await read('the figures of the home page', [['dashboard', 'summary']], ACCOUNTS)
  await read('products with their stock', [['stok', 'products', 'list'], {}], STOCK)
  await read('report: account balances', [['rapor', 'cariBalance'], {}], ACCOUNTS)
  await read(
    'report: due tracking',
    [['rapor', 'vadeTakibi']],
    'SELECT * FROM cari_transactions WHERE due_date > 0 AND settled_amount_kurus < amount_kurus',
  )
  await read(
    "report: a year's cash",
    [['rapor', 'cashRange'], { date_from: `${year - 1}-01-01`, date_to: `${year - 1}-12-31` }],
    `SELECT * FROM cash_transactions WHERE transaction_date LIKE '${year - 1}%'`,
  )

  const entry = { transaction_type: 'income', amount_kurus: 100_00, transaction_date: today }
  const insert =
    sql.prepare(`INSERT INTO cash_transactions (transaction_type, amount_kurus, transaction_date, created_at, updated_at)
    VALUES ('income', 10000, '${today}', '', '')`)
  await write('save a cash entry', [['kasa', 'create'], entry], () => insert.run())
  await write(
    'save a collection of the largest account',
    [['kasa', 'createLinked'], { ...entry, cari_account_id: 1 }],
    () => insert.run(),
  )

  const rows = sql
    .prepare('SELECT id FROM cash_transactions WHERE is_cancelled = 0 AND related_cari_account_id > 1 ORDER BY id')
    .pluck()
    .all() as number[]
  const cancel = sql.prepare('UPDATE cash_transactions SET is_cancelled = 1 WHERE id = ?')
  await write(
    'cancel a cash entry',
    () => [['kasa', 'cancel'], rows.pop()!],
    () => cancel.run(rows.pop()),
  )
  const thousand = () => rows.splice(-1_000)
  await write(
    'cancel 1,000 cash entries',
    () => [['kasa', 'bulkCancel'], thousand()],
    () => sql.transaction(() => thousand().map(id => cancel.run(id)))(),
    2,
  )

  await write(
    'workbook of the account balances',
    [['rapor', 'exportExcel'], 'cariBalance', {}],
    () => sql.prepare(ACCOUNTS).all(),
    2,
  )
  await write(
    "workbook of a year's cash",
    [['rapor', 'exportExcel'], 'cashRange', { date_from: `${year - 1}-01-01`, date_to: `${year - 1}-12-31` }],
    () => sql.prepare(`SELECT * FROM cash_transactions WHERE transaction_date LIKE '${year - 1}%'`).all(),
    2,
  )
  let copy = 0
  await write(
    'a backup',
    [['backup', 'create']],
    () => sql.prepare('VACUUM INTO ?').run(path.join(folder, `copy-${++copy}.sqlite`)),
    2,
  )
}

const STOCK = `
  SELECT product.*, SUM(CASE WHEN movement_type IN ('in', 'opening', 'adjustment') THEN quantity_milliunit ELSE -quantity_milliunit END)
  FROM products product LEFT JOIN stock_movements movement ON movement.product_id = product.id AND movement.is_cancelled = 0
  GROUP BY product.id`

type Call = [road: string[], ...args: unknown[]] | (() => [road: string[], ...args: unknown[]])

async function inPage(ui: Frame, call: Call): Promise<void> {
  const [road, ...args] = typeof call === 'function' ? call() : call
  await ui.evaluate(
    async ([road, args]) => {
      // biome-ignore lint/suspicious/noExplicitAny: the table of requests is walked by name
      const request = road.reduce((node: any, name) => node[name], (window as unknown as { api: Api }).api)
      await request(...args)
    },
    [road, args] as const,
  )
}

async function median(work: () => unknown, rounds = ROUNDS): Promise<number> {
  const times: number[] = []
  for (let round = 0; round < rounds; round++) {
    const start = performance.now()
    await work()
    times.push(performance.now() - start)
  }
  return middle(times)
}

function middle(times: number[]): number {
  return times.sort((a, b) => a - b)[Math.floor(times.length / 2)]!
}

function prepareCompany(): void {
  if (!fs.existsSync(path.join(companyFolder, 'complete'))) {
    const { accounts, movements, cashRows, products } = COMPANY
    console.log(
      `Making a company of ${accounts} accounts, ${movements} movements, ${cashRows} cash rows, ${products} products …`,
    )
    fs.rmSync(companyFolder, { recursive: true, force: true })
    setDataFolder(companyFolder)
    createTenYearCompany()
    closeDatabase()
    fs.writeFileSync(path.join(companyFolder, 'complete'), '')
  }
  fs.copyFileSync(path.join(companyFolder, DB_FILE_NAME), dataFile)
}

function startProgram(): ChildProcess {
  const env = { ...process.env, VELMO_E2E_USER_DATA: folder, VELMO_AUTOMATION: '1' }
  return spawn(process.execPath, ['dist/main/main.js'], { stdio: 'inherit', env })
}

function print(): void {
  const cell = (ms: number) => (ms < 10 ? ms.toFixed(1) : ms.toFixed(0)).padStart(8)
  console.log(`${'what a user does'.padEnd(44)}      ms   plain   ratio`)
  for (const { what, ms, plainMs } of results) {
    const plain = plainMs === undefined ? '' : `${cell(plainMs)}${(ms / plainMs).toFixed(1).padStart(8)}`
    console.log(`${what.padEnd(44)}${cell(ms)}${plain}`)
  }
}

async function bench(): Promise<void> {
  prepareCompany()
  const startedAt = performance.now()
  const program = startProgram()
  sql = new Database(dataFile)
  // As the program does: an entry counts as saved only once it is on the disk.
  sql.pragma('synchronous = FULL')
  try {
    const { ui } = await connect(folder)
    await ui.locator('.figures b').first().waitFor()
    results.push({ what: 'open the program', ms: performance.now() - startedAt })
    await measurePages(ui)
    await measureRequests(ui)
  } finally {
    print()
    program.kill()
    await once(program, 'exit')
    sql.close()
    fs.rmSync(folder, { recursive: true, force: true })
  }
}

await bench()
process.exit()
