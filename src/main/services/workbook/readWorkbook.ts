import { on } from 'node:events'
import fs from 'node:fs'
import { Worker } from 'node:worker_threads'
import { t } from '../../i18n'
import { assertImportFileSize } from '../../utils/importFileGuard'
import { log } from '../../utils/logService'
import { MAX_ROWS } from './reader/limits'
import type { ImportedSheet, ReaderMessage, SheetChoice } from './reader/types'

const TIME_LIMIT_MS = 30_000
const MEMORY_LIMIT_MB = 320

export type { ImportedSheet, SheetValue } from './reader/types'

/** Sheets of a workbook that the user chose, in the order of their tabs. The others cost nothing, however large. */
export async function readWorkbook(file: string, choice: SheetChoice = 'all'): Promise<ImportedSheet[]> {
  if (!fs.existsSync(file)) throw new Error(t('export.err_file_not_found'))
  assertImportFileSize(file)
  const worker = startReader(file, choice)
  try {
    const sheets = await collectSheets(worker).catch(error => {
      log.warn('[import]', error)
      throw new Error(t('export.err_excel_unreadable'))
    })
    if (!sheets) throw new Error(t('export.err_excel_too_many_rows', { max: MAX_ROWS }))
    return sheets
  } finally {
    await worker.terminate()
  }
}

/** null when there is more than an import takes. */
async function collectSheets(worker: Worker): Promise<ImportedSheet[] | null> {
  const sheets: ImportedSheet[] = []
  const messages = on(worker, 'message', { signal: AbortSignal.timeout(TIME_LIMIT_MS), close: ['exit'] })
  for await (const [message] of messages as AsyncIterable<[ReaderMessage]>) {
    if (message.kind === 'done') return sheets
    if (message.kind === 'tooMuchData') return null
    if (message.kind === 'sheet') sheets.push({ name: message.name, rows: [], rowNumbers: [], percentColumns: [] })
    else {
      const sheet = sheets.at(-1)!
      sheet.rows.push(...message.rows)
      sheet.rowNumbers.push(...message.rowNumbers)
      sheet.percentColumns.push(...message.percentColumns)
    }
  }
  throw new Error('The reader stopped before the end.')
}

function startReader(file: string, choice: SheetChoice): Worker {
  const script = new URL('./readerWorker.js', import.meta.url)
  const options = {
    workerData: { file, choice },
    resourceLimits: { maxOldGenerationSizeMb: MEMORY_LIMIT_MB },
  }
  if (!import.meta.url.endsWith('.ts')) return new Worker(script, options)
  // A run from the sources: a new thread does not know by itself how to load TypeScript.
  const source = JSON.stringify(script.href.replace(/js$/, 'ts'))
  const load = `import('tsx/esm/api').then(({ tsImport }) => tsImport(${source}, ${source}))`
  return new Worker(load, { ...options, eval: true })
}
