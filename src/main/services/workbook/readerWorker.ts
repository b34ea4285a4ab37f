import fs from 'node:fs'
import { parentPort, workerData } from 'node:worker_threads'
import { readXlsx, streamXlsxRows } from 'hucre/xlsx'
import type { ReaderMessage, SheetValue } from './readWorkbook'

/**
 * Reads a stranger's workbook beside the program's thread, where it can be stopped. Only stored values are taken:
 * no formula is worked out and no link is followed.
 */
const MAX_UNPACKED_BYTES = 256 * 1024 * 1024
/** Sheets pack to a tenth of their size, hardly ever to a fiftieth; only files made to choke a reader go beyond. */
const MAX_PACKING_RATIO = 100
const SMALL_BYTES = 1024 * 1024
const MAX_COLUMNS = 256
const ROWS_PER_MESSAGE = 500

const END_OF_DIRECTORY = Buffer.from('504b0506', 'hex')
const CENTRAL_HEADER = 0x02014b50
const FIRST_MOMENT_BEYOND_DATES = Date.UTC(10_000, 0)
const ERROR_VALUE = /^#(?:N\/A|REF!|VALUE!|DIV\/0!|NAME\?|NUM!|NULL!|SPILL!|CALC!|GETTING_DATA)$/

const { file, maxRows } = workerData as { file: string; maxRows: number }
const answer = (message: ReaderMessage) => parentPort!.postMessage(message)

await readSheets(fs.readFileSync(file))

async function readSheets(workbook: Buffer): Promise<void> {
  assertHarmlessSize(workbook)
  let rowsLeft = maxRows
  for (const [sheet, name] of (await listSheets(workbook)).entries()) {
    answer({ kind: 'sheet', name })
    let rows: SheetValue[][] = []
    let rowNumbers: number[] = []
    for await (const { index, values } of streamXlsxRows(workbook, { sheet })) {
      if (rowsLeft-- === 0) return answer({ kind: 'tooManyRows' })
      const cells = values.slice(0, MAX_COLUMNS).map(toPlainValue)
      while (cells.at(-1) === '') cells.pop()
      if (cells.length === 0) continue
      rows.push(cells)
      rowNumbers.push(index + 1)
      if (rows.length === ROWS_PER_MESSAGE) {
        answer({ kind: 'rows', rows, rowNumbers })
        rows = []
        rowNumbers = []
      }
    }
    answer({ kind: 'rows', rows, rowNumbers })
  }
  answer({ kind: 'done' })
}

async function listSheets(workbook: Buffer): Promise<string[]> {
  const names: string[] = []
  // Declining every sheet keeps their contents unread.
  const noteName = ({ name }: { name: string }) => {
    names.push(name)
    return false
  }
  await readXlsx(workbook, { sheets: noteName })
  return names
}

function toPlainValue(value: unknown): SheetValue {
  if (value === null || value === undefined) return ''
  if (typeof value === 'number') return value
  if (value instanceof Date) return dayOf(value)
  const text = String(value)
  return ERROR_VALUE.test(text) ? '' : text
}

/**
 * Dates have no time zone here; their UTC day is the day that the sheet shows. A number too large for a date, like a
 * phone number in a column formatted for dates, shows as "####" there and counts as empty.
 */
function dayOf(date: Date): string {
  return date.getTime() < FIRST_MOMENT_BEYOND_DATES ? date.toISOString().slice(0, 10) : ''
}

/** Goes by what the archive's directory declares; the library holds every part to its declared size. */
function assertHarmlessSize(archive: Buffer): void {
  const end = archive.lastIndexOf(END_OF_DIRECTORY)
  if (end < 0) throw new Error('No archive')
  let unpackedBytes = 0
  let position = archive.readUInt32LE(end + 16)
  for (let entriesLeft = archive.readUInt16LE(end + 10); entriesLeft > 0; entriesLeft--) {
    if (archive.readUInt32LE(position) !== CENTRAL_HEADER) throw new Error('Damaged archive')
    const packedBytes = archive.readUInt32LE(position + 20)
    const bytes = archive.readUInt32LE(position + 24)
    if (bytes === 0 && packedBytes > 2) throw new Error('A part without its size')
    unpackedBytes += bytes
    const [name, extra, comment] = [28, 30, 32].map(field => archive.readUInt16LE(position + field))
    position += 46 + name! + extra! + comment!
  }
  const isBomb = unpackedBytes > SMALL_BYTES && unpackedBytes > archive.length * MAX_PACKING_RATIO
  if (isBomb || unpackedBytes > MAX_UNPACKED_BYTES) throw new Error(`Unpacks to ${unpackedBytes} bytes`)
}
