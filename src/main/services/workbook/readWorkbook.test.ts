import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { fileURLToPath } from 'node:url'
import { afterAll, expect, test } from 'vitest'
import { setLogFolder } from '../../../desktop/paths'
import { t } from '../../i18n'
import { readWorkbook } from './readWorkbook'
import { writeZip } from './zipFile'

const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'velmo-read-'))
setLogFolder(folder)
afterAll(() => fs.rmSync(folder, { recursive: true, force: true }))

test('a workbook from a spreadsheet program: days, results of formulas, plain texts and true row numbers', async () => {
  const file = fileURLToPath(new URL('./fixtures/libreoffice.xlsx', import.meta.url))
  expect(await readWorkbook(file)).toEqual([
    {
      name: 'Kasa',
      rows: [
        ['Tarih', 'Tutar', 'Açıklama'],
        ['2026-03-07', 42.5, 'Kira Şubat'],
        [1, '', 'Bağlantı'],
      ],
      rowNumbers: [1, 4, 5],
    },
    { name: 'Boş', rows: [], rowNumbers: [] },
  ])
})

const OFFICE = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'
const relationships = (targets: Record<string, string>) => {
  const entries = Object.entries(targets).map(
    ([type, target]) => `<Relationship Id="${type}" Type="${OFFICE}/${type}" Target="${target}"/>`,
  )
  return `<Relationships>${entries.join('')}</Relationships>`
}

/** A workbook whose one sheet is exactly this text; its second style is a date. */
async function workbookWith(sheet: Iterable<string>): Promise<string> {
  const file = path.join(folder, 'stranger.xlsx')
  const handle = await fs.promises.open(file, 'w')
  await writeZip(handle, {
    '[Content_Types].xml': ['<Types/>'],
    '_rels/.rels': [relationships({ officeDocument: 'xl/workbook.xml' })],
    'xl/workbook.xml': ['<workbook><sheets><sheet name="A" sheetId="1" r:id="worksheet"/></sheets></workbook>'],
    'xl/_rels/workbook.xml.rels': [relationships({ worksheet: 'worksheets/sheet1.xml', styles: 'styles.xml' })],
    'xl/styles.xml': ['<styleSheet><cellXfs><xf numFmtId="0"/><xf numFmtId="14"/></cellXfs></styleSheet>'],
    'xl/worksheets/sheet1.xml': sheet,
  })
  await handle.close()
  return file
}

const CELL = '<c r="A1" t="inlineStr"><is><t>&b;</t></is></c>'
const FAR_CELL = '<row r="1048576"><c r="XFD1048576"><v>1</v></c></row>'

test('huge areas and entities that multiply cost nothing', async () => {
  const file = await workbookWith([
    '<!DOCTYPE x [<!ENTITY a "aaaaaaaaaa"><!ENTITY b "&a;&a;&a;&a;&a;&a;">]>',
    `<worksheet><sheetData><row r="1">${CELL}</row>${FAR_CELL}</sheetData>`,
    '<mergeCells><mergeCell ref="A1:XFD1048576"/></mergeCells></worksheet>',
  ])
  expect(await readWorkbook(file)).toEqual([{ name: 'A', rows: [['&b;']], rowNumbers: [1] }])
})

test('a number that is no date costs its cell, not the whole file', async () => {
  const cells = [5_321_234_567, 20_261_231, 46_088].map(value => `<c s="1"><v>${value}</v></c>`)
  const file = await workbookWith([`<worksheet><sheetData><row>${cells.join('')}</row></sheetData></worksheet>`])
  expect((await readWorkbook(file))[0]!.rows).toEqual([['', '', '2026-03-07']])
})

test('a bomb is refused, also when it lies about its size', async () => {
  const file = await workbookWith(Array(40).fill(' '.repeat(1_000_000)))
  await expect(readWorkbook(file)).rejects.toThrow(t('export.err_excel_unreadable'))

  const bytes = fs.readFileSync(file)
  const sheetEntry = bytes.lastIndexOf('xl/worksheets/sheet1.xml') - 46
  expect(bytes.readUInt32LE(sheetEntry + 24)).toBe(40_000_000)
  bytes.writeUInt32LE(5_000, sheetEntry + 24)
  fs.writeFileSync(file, bytes)
  await expect(readWorkbook(file)).rejects.toThrow(t('export.err_excel_unreadable'))
})

test('more rows than an import takes are refused by their number', async () => {
  const rows = Array.from({ length: 100_001 }, (_, i) => `<row><c><v>${Math.sin(i)}</v></c></row>`)
  const file = await workbookWith([`<worksheet><sheetData>${rows.join('')}</sheetData></worksheet>`])
  await expect(readWorkbook(file)).rejects.toThrow('100000')
})

test.each([
  ['text', 'Ad;Tutar\n', 'export.err_excel_unreadable'],
  ['nothing', '', 'export.err_excel_unreadable'],
  ['26 MB', Buffer.alloc(26 * 1024 * 1024), 'errSystem.import_file_too_large'],
  ['no file', null, 'export.err_file_not_found'],
] as const)('%s is no workbook', async (name, content, message) => {
  const file = path.join(folder, `${name}.xlsx`)
  if (content !== null) fs.writeFileSync(file, content)
  await expect(readWorkbook(file)).rejects.toThrow(t(message, { max: 25 }))
})
