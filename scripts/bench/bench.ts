import { once } from 'node:events'
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import Database from 'better-sqlite3'
import type { Frame } from 'playwright-core'
import { setDataFolder } from '../../src/desktop/paths'
import { connect } from '../../src/desktop/testing'
import { closeDatabase, DB_FILE_NAME } from '../../src/main/database/db'
import { startBuiltProgram } from '../../src/main/testing/builtProgram'
import { todayLocal } from '../../src/main/utils/dateUtils'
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
  /** The same rows read or written by plain SQL in the same rounds. */
  plainMs?: number
}
const results: Result[] = []
let sql: Database.Database

/** From the click to what the page is opened for, seen from inside the page. */
async function measurePages(ui: Frame): Promise<void> {
  const pages: [label: TextKey, content: string, plain?: string][] = [
    ['menu.dashboard', ROWS, ACCOUNTS],
    ['menu.accounts', ROWS, ACCOUNTS],
    ['menu.income_expense', ROWS, 'SELECT * FROM cash_transactions ORDER BY transaction_date DESC, id DESC LIMIT 1000'],
    ['menu.checks', ROWS, 'SELECT * FROM checks ORDER BY due_date'],
    ['menu.reports', TABS],
    ['menu.settings', TABS],
  ]
  for (const [label, content, plain] of pages) {
    const open = async () => {
      await ui.getByRole('button', { name: translate('en', 'menu.help'), exact: true }).click()
      await ui.getByRole('heading', { name: translate('en', 'components.header_titles.yardim') }).waitFor()
      return ui.evaluate(openPage, [translate('en', label), content] as const)
    }
    const readPlain = plain ? () => sql.prepare(plain).all() : undefined
    await measure(`open the page: ${translate('en', label)}`, open, readPlain)
  }
}

const ROWS = '.page tbody td:not(.empty)'
const TABS = '.page [role=tab]'

async function openPage([label, content]: readonly [string, string]): Promise<number> {
  const buttons = [...document.querySelectorAll<HTMLElement>('.side button')]
  const start = performance.now()
  buttons.find(button => button.textContent === label)!.click()
  while (!document.querySelector(content)) await new Promise(requestAnimationFrame)
  return performance.now() - start
}

const ACCOUNTS = `
  SELECT account.*, SUM(CASE WHEN transaction_type IN ('debt', 'adjustment', 'payment') THEN amount_kurus
    WHEN transaction_type <> 'opening' THEN -amount_kurus ELSE 0 END) AS net
  FROM cari_accounts account LEFT JOIN cari_transactions movement
    ON movement.cari_account_id = account.id AND movement.is_deleted = 0 AND movement.is_cancelled = 0
  WHERE account.is_deleted = 0 GROUP BY account.id`
const STOCK = `
  SELECT product.*, SUM(CASE WHEN movement_type IN ('in', 'opening', 'adjustment') THEN quantity_milliunit ELSE -quantity_milliunit END)
  FROM products product LEFT JOIN stock_movements movement ON movement.product_id = product.id AND movement.is_cancelled = 0
  GROUP BY product.id`
const OPEN_DEBTS = 'SELECT * FROM cari_transactions WHERE due_date > 0 AND settled_amount_kurus < amount_kurus'
const MOVEMENTS_OF_ACCOUNT = 'SELECT * FROM cari_transactions WHERE cari_account_id = ?'
const LARGEST_ACCOUNT = 1

/** From the page's call to the answer in the page. */
async function measureReading(ui: Frame): Promise<void> {
  const read = (what: string, call: Call, plain: string, ...values: unknown[]) =>
    measure(
      what,
      () => inPage(ui, call),
      () => sql.prepare(plain).all(...values),
    )
  const today = todayLocal()
  const month = today.slice(0, 7)
  const lastYear = Number(today.slice(0, 4)) - 1
  const year = { date_from: `${lastYear}-01-01`, date_to: `${lastYear}-12-31` }
  const cashRows = 'SELECT * FROM cash_transactions WHERE transaction_date BETWEEN ? AND ?'
  const ofYear = [year.date_from, year.date_to] as const
  const ofMonth = [`${month}-01`, `${month}-31`] as const

  await read(
    'search an account',
    ['cari.list', { search: 'yıldız gıda' }],
    `${ACCOUNTS} HAVING name LIKE 'Yıldız Gıda%'`,
  )
  await read('the largest account', ['cari.listTransactions', LARGEST_ACCOUNT], MOVEMENTS_OF_ACCOUNT, LARGEST_ACCOUNT)
  await read('products with their stock', ['stok.products.list', {}], STOCK)
  await read('report: account balances', ['rapor.cariBalance', {}], ACCOUNTS)
  await read('report: due tracking', ['rapor.vadeTakibi'], OPEN_DEBTS)
  await read("report: a day's cash", ['rapor.dailyCash', today], cashRows, today, today)
  await read("report: a month's cash", ['rapor.monthlyCash', lastYear, 12], cashRows, `${lastYear}-12-01`, year.date_to)
  await read("report: a year's cash", ['rapor.cashRange', year], cashRows, ...ofYear)
  await read('workbook: account balances', ['rapor.exportExcel', 'cariBalance', {}], ACCOUNTS)
  await read('workbook: due tracking', ['rapor.exportExcel', 'vadeTakibi', {}], OPEN_DEBTS)
  await read("workbook: a year's cash", ['rapor.exportExcel', 'cashRange', year], cashRows, ...ofYear)
  await read('workbook: the accounts', ['cari.exportList', {}], ACCOUNTS)
  await read(
    'workbook: the largest account',
    ['cari.exportTransactions', LARGEST_ACCOUNT, {}],
    MOVEMENTS_OF_ACCOUNT,
    LARGEST_ACCOUNT,
  )
  await read(
    "workbook: a month's cash book",
    ['kasa.exportExcel', { date_from: ofMonth[0], date_to: ofMonth[1] }],
    cashRows,
    ...ofMonth,
  )
  let copy = 0
  await measure(
    'a backup',
    () => inPage(ui, ['backup.create']),
    () => sql.prepare('VACUUM INTO ?').run(path.join(folder, `copy-${++copy}.sqlite`)),
  )
}

/** The plain side writes the same rows, and reads the accounts whose items have to be settled again. */
async function measureWriting(ui: Frame): Promise<void> {
  const today = todayLocal()
  const entry = { transaction_type: 'income', amount_kurus: 100_00, transaction_date: today }
  const insertCash = sql.prepare(`
    INSERT INTO cash_transactions (transaction_type, amount_kurus, transaction_date, created_at, updated_at)
    VALUES ('income', 10000, '${today}', '', '')`)
  const insertMovement = sql.prepare(`
    INSERT INTO cari_transactions (cari_account_id, transaction_type, amount_kurus, transaction_date, created_at, updated_at)
    VALUES (?, 'collection', 10000, '${today}', '', '')`)
  const readItems = sql.prepare(`
    SELECT id, transaction_type, amount_kurus, settled_amount_kurus FROM cari_transactions WHERE cari_account_id = ?`)
  await measure(
    'save a cash entry',
    () => inPage(ui, ['kasa.create', entry]),
    () => insertCash.run(),
  )
  await measure(
    'save a collection of the largest account',
    () => inPage(ui, ['kasa.createLinked', { ...entry, cari_account_id: LARGEST_ACCOUNT }]),
    sql.transaction(() => {
      insertCash.run()
      insertMovement.run(LARGEST_ACCOUNT)
      readItems.all(LARGEST_ACCOUNT)
    }),
  )

  const rows = sql
    .prepare(`
      SELECT id, related_cari_transaction_id AS movementId, related_cari_account_id AS accountId
      FROM cash_transactions WHERE is_cancelled = 0 AND related_cari_account_id > ? ORDER BY id`)
    .all(LARGEST_ACCOUNT) as { id: number; movementId: number; accountId: number }[]
  const cancelCash = sql.prepare('UPDATE cash_transactions SET is_cancelled = 1 WHERE id = ?')
  const cancelMovement = sql.prepare('UPDATE cari_transactions SET is_cancelled = 1 WHERE id = ?')
  const cancel = sql.transaction((count: number) => {
    for (const { id, movementId, accountId } of rows.splice(-count)) {
      cancelCash.run(id)
      cancelMovement.run(movementId)
      readItems.all(accountId)
    }
  })
  await measure(
    'cancel a cash entry',
    () => inPage(ui, ['kasa.cancel', rows.pop()!.id]),
    () => cancel(1),
  )
  await measure(
    'cancel 1,000 cash entries',
    () => inPage(ui, ['kasa.bulkCancel', rows.splice(-1_000).map(({ id }) => id)]),
    () => cancel(1_000),
  )
}

type Call = [request: string, ...args: unknown[]]

async function inPage(ui: Frame, [request, ...args]: Call): Promise<number> {
  return ui.evaluate(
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

/** Both sides take turns, and the best round of each counts: what else the computer did then belongs to neither. */
async function measure(what: string, action: () => Promise<number>, plain?: () => unknown): Promise<void> {
  let ms = Number.POSITIVE_INFINITY
  let plainMs = Number.POSITIVE_INFINITY
  for (let round = 0; round < ROUNDS; round++) {
    ms = Math.min(ms, await action())
    if (!plain) continue
    const start = performance.now()
    plain()
    plainMs = Math.min(plainMs, performance.now() - start)
  }
  results.push({ what, ms, plainMs: plain ? plainMs : undefined })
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
  const program = startBuiltProgram(folder)
  sql = new Database(dataFile)
  // As the program does: an entry counts as saved only once it is on the disk.
  sql.pragma('synchronous = FULL')
  sql.pragma('cache_size = -65536')
  try {
    const { ui } = await connect(folder)
    await ui.locator('.figures b').first().waitFor()
    results.push({ what: 'open the program', ms: performance.now() - startedAt })
    await measurePages(ui)
    await measureReading(ui)
    await measureWriting(ui)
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
