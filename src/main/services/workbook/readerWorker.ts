/*
 * Reads a workbook on a worker thread and posts its sheets to the parent one after another: the
 * name, then the rows in batches, and at the end a closing message.
 */
import fs from 'node:fs'
import { parentPort, workerData } from 'node:worker_threads'
import { TooMuchData } from './reader/limits'
import { readSheets } from './reader/sheets'
import type { ReaderMessage, SheetChoice } from './reader/types'

/** Reads a stranger's workbook beside the program's thread, where it can be stopped. */
const ROWS_PER_MESSAGE = 500

const { file, choice } = workerData as { file: string; choice: SheetChoice }
const answer = (message: ReaderMessage) => parentPort!.postMessage(message)

try {
  for (const { name, rows, rowNumbers, percentColumns } of await readSheets(fs.readFileSync(file), choice)) {
    answer({ kind: 'sheet', name })
    for (let from = 0; from < rows.length; from += ROWS_PER_MESSAGE) {
      const to = from + ROWS_PER_MESSAGE
      answer({
        kind: 'rows',
        rows: rows.slice(from, to),
        rowNumbers: rowNumbers.slice(from, to),
        percentColumns: percentColumns.slice(from, to),
      })
    }
  }
  answer({ kind: 'done' })
} catch (error) {
  // Too much data is answered with a message; other errors are thrown again and reach the parent
  // as the worker's error event.
  if (!(error instanceof TooMuchData)) throw error
  answer({ kind: 'tooMuchData' })
}
