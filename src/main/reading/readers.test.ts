import { type ChildProcess, spawn } from 'node:child_process'
import { subscribe } from 'node:diagnostics_channel'
import { once } from 'node:events'
import fs from 'node:fs'
import { setTimeout as wait } from 'node:timers/promises'
import Database from 'better-sqlite3'
import { afterEach, expect, it, vi } from 'vitest'
import { PackedAnswer, recordPieces } from '../../desktop/page/pieces'
import { dataFolder } from '../../desktop/paths'
import { api } from '../../shared/api'
import {
  closeDatabase,
  closeDatabaseForGood,
  getDatabase,
  getDatabasePath,
  inSnapshot,
  statement,
} from '../database/db'
import { setLanguage, t } from '../i18n'
import { deleteToken } from '../ipc/importTokenStore'
import { createManualBackup, restoreBackupFromFile } from '../services/backup/backupService'
import { getCashRangeReport } from '../services/kasa/kasaRaporService'
import { getExportFolderPath } from '../services/workbook/exportFolder'
import { fileToImport } from '../testing/fileToImport'
import { useTestDatabase } from '../testing/testDatabase'
import { readers } from './readers'

/** With real reader processes; other tests run their long readings in place. */

useTestDatabase()

const MARCH = { date_from: '2026-03-01', date_to: '2026-03-31' }
const started: ChildProcess[] = []
subscribe('child_process', message => started.push((message as { process: ChildProcess }).process))

afterEach(async () => {
  setLanguage('tr')
  vi.useRealTimers()
  // Windows removes no folder in which a file is open.
  if (process.platform === 'win32') await readers.pauseFor(() => {})
})

const read = (request: { channel: string }, ...args: unknown[]) => readers.readForCore(request.channel, args)
const failureOf = (reading: Promise<unknown>) => reading.catch(error => error as Error)
const running = () => started.filter(({ exitCode, signalCode }) => exitCode === null && signalCode === null)

it('answers as the service does, also more readings at once than there are readers', async () => {
  addCashRows(4_500)
  const days = ['01', '02', '03', '04', '05', '06'].map(day => ({ ...MARCH, date_to: `2026-03-${day}` }))
  expect(await Promise.all(days.map(range => read(api.rapor.cashRange, range)))).toEqual(days.map(getCashRangeReport))

  const pieces = [...recordPieces(getCashRangeReport(MARCH))]
  expect(await readers.readForPage(api.rapor.cashRange.channel, [MARCH])).toEqual(new PackedAnswer(pieces))
})

it("refuses in the core's language, and keeps the code of a technical failure", async () => {
  for (const language of ['en', 'tr']) {
    setLanguage(language)
    await expect(read(api.rapor.exportExcel, 'unknown', {})).rejects.toThrow(t('export.err_invalid_report_type'))
  }
  getDatabase().exec('DROP TABLE checks')
  await expect(read(api.cek.list, {})).rejects.toMatchObject({ code: 'SQLITE_ERROR' })
})

it('previews a chosen file for as long as the core holds its token', async () => {
  const token = await fileToImport([['Title'], ['Flat']])
  const preview = () => read(api.emlak.imports.properties.previewImport, token)
  expect(await preview()).toMatchObject({ validCount: 1 })
  deleteToken(token)
  await expect(preview()).rejects.toThrow(t('errSystem.import_token_invalid'))
})

it('sees the books of one moment, and cannot change them', async () => {
  addCashRows(1)
  closeDatabase()
  const core = new Database(getDatabasePath())
  const count = () => statement('SELECT COUNT(*) AS n FROM cash_transactions').get()
  await inSnapshot(() => {
    expect(count()).toEqual({ n: 1 })
    core.exec('DELETE FROM cash_transactions')
    expect(count()).toEqual({ n: 1 })
    expect(() => addCashRows(1)).toThrow(/readonly/)
  })
  core.close()
})

it('keeps the file open between readings, but no snapshot, and lets go of it for a pause', async () => {
  const db = getDatabase()
  db.pragma('busy_timeout = 0')
  for (const count of [1, 2]) {
    addCashRows(1)
    expect(await read(api.kasa.balance)).toMatchObject({ balanceKurus: count })
    await expect(read(api.cari.exportTransactions, 404, {})).rejects.toThrow(t('errCore.cari_cari_not_found'))
    expect(db.pragma('wal_checkpoint(TRUNCATE)')).toEqual([{ busy: 0, log: 0, checkpointed: 0 }])
  }
  // Only a connection that has the file to itself can do this.
  const leaveJournal = () => db.pragma('journal_mode = DELETE', { simple: true })
  expect(leaveJournal).toThrow(/locked/)
  expect(await readers.pauseFor(leaveJournal)).toBe('delete')
})

it('leaves nothing in the journal where the core closes the file before a reader has', async () => {
  await read(api.kasa.balance)
  addCashRows(1)
  closeDatabaseForGood()
  expect(fs.statSync(`${getDatabasePath()}-wal`).size).toBe(0)
})

it('fails only the export whose reader dies, and leaves no part of its file', async () => {
  addCashRows(100_000)
  const doomed = failureOf(read(api.kasa.exportExcel, {}))
  const pid = await writerOfUnfinishedFile()
  const other = read(api.kasa.exportExcel, { date_to: '2026-03-01' })
  process.kill(pid, 'SIGKILL')

  expect(await doomed).toEqual(new Error(t('errSystem.reading_interrupted')))
  expect([await other]).toMatchObject(exportedFiles().map(fileName => ({ fileName })))
})

it('begins again after a restore, and reads the restored books', async () => {
  const backup = await createManualBackup()
  addCashRows(3)
  makeChecksEndless()
  await read(api.rapor.cashRange, MARCH)
  const endless = read(api.cek.list, {})
  await wait(200)

  expect(await restoreBackupFromFile(backup.path!)).toMatchObject({ success: true })
  expect(await endless).toEqual([])
  expect(await read(api.rapor.cashRange, MARCH)).toMatchObject({ transactions: [] })
})

it('answers an urgent reading while others hold all readers, and lets no other take its place', async () => {
  makeChecksEndless()
  const endless = Array.from({ length: 5 }, () => failureOf(read(api.cek.list, {})))
  // biome-ignore lint/complexity/useLiteralKeys: nothing else tells that an endless reading has begun
  await expect.poll(() => readers['busy'].size, { timeout: 50_000 }).toBe(4)
  for (let round = 0; round < 2; round++) {
    const answer = await readers.readForPage(api.rapor.cashRange.channel, [MARCH], { isUrgent: true })
    expect(answer).toEqual(new PackedAnswer([...recordPieces(getCashRangeReport(MARCH))]))
    await expect.poll(running, { timeout: 20_000 }).toHaveLength(5)
  }
  readers.endAll()
  await Promise.all(endless.slice(0, 4))
})

it('lets a new reading wait for the end of a pause', async () => {
  await read(api.rapor.cashRange, MARCH)
  const { reading } = await readers.pauseFor(async () => {
    const reading = read(api.rapor.cashRange, MARCH)
    await wait(200)
    addCashRows(1)
    return { reading }
  })
  expect(await reading).toMatchObject({ transactions: [{ amount_kurus: 1 }] })
})

it('ends with the program, and takes an unfinished file along', async () => {
  addCashRows(100_000)
  const exporting = failureOf(read(api.kasa.exportExcel, {}))
  await writerOfUnfinishedFile()
  readers.endAll()
  expect(exportedFiles()).toEqual([])
  await exporting
  await expect.poll(running).toEqual([])
})

it('gives way to a fresh reader after a while without work', async () => {
  readers.endAll()
  await expect.poll(running).toEqual([])
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await read(api.rapor.cashRange, MARCH)
  const [worn] = running()
  vi.runOnlyPendingTimers()
  await once(worn!, 'exit')
  expect(running()).toHaveLength(1)
})

it('does not outlive a killed core, even in the middle of a query', async () => {
  makeChecksEndless()
  const script = `
    import { setDataFolder } from './src/desktop/paths.ts'
    import { readers } from './src/main/reading/readers.ts'
    setDataFolder(process.argv[1])
    await readers.readForCore('${api.rapor.vadeTakibi.channel}', [])
    setTimeout(() => process.kill(process.pid, 'SIGKILL'), 300)
    await readers.readForCore('${api.cek.list.channel}', [{}])`
  const core = spawn(process.execPath, ['--import', 'tsx', '--input-type=module', '--eval', script, dataFolder()])
  // The reader shares the core's output, which therefore closes only when both have gone.
  expect(await once(core, 'close')).toEqual(process.platform === 'win32' ? [1, null] : [null, 'SIGKILL'])
})

function addCashRows(count: number): void {
  getDatabase().exec(`
    WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ${count})
    INSERT INTO cash_transactions (transaction_type, amount_kurus, transaction_date, cash_account_id, created_at, updated_at)
    SELECT 'income', i, date('2026-03-01', (i % 31) || ' days'), 1, '', '' FROM n`)
}

/** Listing the cheques then never returns from the database engine. */
function makeChecksEndless(): void {
  getDatabase().exec(`
    ALTER TABLE checks RENAME TO no_checks;
    CREATE VIEW checks AS WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n)
      SELECT no_checks.* FROM n LEFT JOIN no_checks ON no_checks.id = i`)
}

function exportedFiles(): string[] {
  if (!fs.existsSync(getExportFolderPath())) return []
  const entries = fs.readdirSync(getExportFolderPath(), { recursive: true, withFileTypes: true })
  return entries.filter(entry => entry.isFile()).map(entry => entry.name)
}

async function writerOfUnfinishedFile(): Promise<number> {
  await expect.poll(exportedFiles, { interval: 5, timeout: 30_000 }).toEqual([expect.stringMatching(/\.part$/)])
  return Number(exportedFiles()[0]!.split('.').at(-2))
}
