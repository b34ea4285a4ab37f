import fs from 'node:fs'
import { parentPort, workerData } from 'node:worker_threads'
import { readXlsx, streamXlsxRows } from 'hucre/xlsx'
import type { ReaderMessage, SheetValue } from './readWorkbook'

/**
 * Reads a stranger's workbook beside the program's thread, where it can be stopped. Only stored values are taken:
 * no formula is worked out and no link is followed.
 */
const MAX_UNPACKED_BYTES = 256 * 1024 * 1024
const MAX_ROWS = 100_000
const MAX_COLUMNS = 256
const ROWS_PER_MESSAGE = 1_000

const END_OF_DIRECTORY = 0x06054b50
const CENTRAL_HEADER = 0x02014b50
const ERROR_VALUE = /^#(?:N\/A|REF!|VALUE!|DIV\/0!|NAME\?|NUM!|NULL!|SPILL!|CALC!|GETTING_DATA)$/

const answer = (message: ReaderMessage) => parentPort!.postMessage(message)

async function read(file: Buffer): Promise<void> {
  if (unpackedSize(file) > MAX_UNPACKED_BYTES) return answer({ kind: 'tooLarge', maxRows: MAX_ROWS })
  let rowCount = 0
  for (const [index, name] of (await listSheets(file)).entries()) {
    answer({ kind: 'sheet', name })
    let rows: SheetValue[][] = []
    let rowNumbers: number[] = []
    const flush = () => {
      answer({ kind: 'rows', rows, rowNumbers })
      rows = []
      rowNumbers = []
    }
    for await (const row of streamXlsxRows(file, { sheet: index, maxRows: MAX_ROWS + 1 })) {
      const values = row.values.slice(0, MAX_COLUMNS).map(toPlainValue)
      while (values.at(-1) === '') values.pop()
      rowCount += 1
      if (rowCount > MAX_ROWS) return answer({ kind: 'tooLarge', maxRows: MAX_ROWS })
      if (values.length === 0) continue
      rows.push(values)
      rowNumbers.push(row.index + 1)
      if (rows.length === ROWS_PER_MESSAGE) flush()
    }
    flush()
  }
  answer({ kind: 'done' })
}

async function listSheets(file: Buffer): Promise<string[]> {
  const names: string[] = []
  const noteName = ({ name }: { name: string }) => {
    names.push(name)
    return false
  }
  await readXlsx(file, { sheets: noteName })
  return names
}

function toPlainValue(value: unknown): SheetValue {
  if (value === null || value === undefined) return ''
  if (typeof value === 'number') return value
  // Dates carry no time zone here; their UTC day is the day that the sheet shows.
  if (value instanceof Date) return value.toISOString().slice(0, 10)
  const text = String(value)
  return ERROR_VALUE.test(text) ? '' : text
}

/** What the archive's directory declares; the reader holds every part to its declared size. */
function unpackedSize(file: Buffer): number {
  const end = file.lastIndexOf(Buffer.from(Uint32Array.of(END_OF_DIRECTORY).buffer))
  if (end < 0) throw new Error('No archive')
  let total = 0
  let position = file.readUInt32LE(end + 16)
  for (let left = file.readUInt16LE(end + 10); left > 0; left--) {
    if (file.readUInt32LE(position) !== CENTRAL_HEADER) throw new Error('Damaged archive')
    const packedSize = file.readUInt32LE(position + 20)
    const size = file.readUInt32LE(position + 24)
    if (size === 0 && packedSize > 2) throw new Error('A part without its size')
    total += size
    position +=
      46 + file.readUInt16LE(position + 28) + file.readUInt16LE(position + 30) + file.readUInt16LE(position + 32)
  }
  return total
}

await read(fs.readFileSync(workerData as string))
