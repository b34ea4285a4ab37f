import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { fileURLToPath } from 'node:url'
import { afterAll, expect, test } from 'vitest'
import { setLogFolder } from '../../../desktop/paths'
import { t } from '../../i18n'
import { createToken } from '../../ipc/importTokenStore'
import { type Content, partsOf, repeat, sheet, within, writeStrangeWorkbook, zip64 } from './fixtures/strangeWorkbooks'
import { readImportSheet, readImportSheets } from './importFile'
import { readWorkbook, type SheetValue } from './readWorkbook'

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
      percentColumns: [[], [], []],
    },
    { name: 'Boş', rows: [], rowNumbers: [], percentColumns: [] },
  ])
})

const FILE = path.join(folder, 'stranger.xlsx')
const UNREADABLE = t('export.err_excel_unreadable')
const TOO_MUCH = t('export.err_excel_too_many_rows', { max: 100_000 })
const ONE = '<row><c><v>1</v></c></row>'
const sharedCell = (index: number) => `<row><c t="s"><v>${index}</v></c></row>`
const sharedText = (text: string) => `<si><t>${text}</t></si>`

/** What an import gets of a file: the rows of its first sheet, or the refusal. */
function answerTo(file: string): Promise<SheetValue[][] | string> {
  return readImportSheet(createToken(file)).then(
    ({ rows }) => rows,
    error => error.message,
  )
}

test('every way to write a cell gives what the sheet shows', async () => {
  const cells: [xml: string, value: SheetValue][] = [
    ['<c s="1"><v>46088.99</v></c>', '2026-03-07'],
    ['<c s="2"><v>46088</v></c>', '2026-03-07'],
    ['<c t="d"><v>2026-03-07T10:00:00Z</v></c>', '2026-03-07'],
    ['<c s="3"><v>46088</v></c>', 46_088],
    ['<c s="1"><v>5321234567</v></c>', ''],
    ['<c s="1"/>', ''],
    ['<c t="e"><f>1/0</f><v>#DIV/0!</v></c>', ''],
    ['<c t="b"><v>0</v></c>', 'false'],
    ['<c t="str"><f>"0"&amp;7</f><v>007</v></c>', '007'],
    ["<x:c t='s'>\n <x:v>1</x:v>\n</x:c>", 'Öz Işık'],
    ['<c t="s"><v>9</v></c>', ''],
    ['<c t="inlineStr"><is><t>&lt;&#350;&#x15F;_x000A__x005F_x0041_ &amp;lt;</t></is></c>', '<Şş\n_x0041_ &lt;'],
    ['<c t="inlineStr"><is><t>a<!-- <c> --><![CDATA[<b>&amp;]]></t></is></c>', 'a<b>&amp;'],
    ['<c><v>-1.5E-3</v></c>', -0.0015],
  ]
  await writeStrangeWorkbook(FILE, {
    tabs: [sheet(['<row>', ...cells.map(([xml]) => xml), '</row>'])],
    sharedTexts: ['<si/><si><r><rPr><b/></rPr><t>Öz </t></r> <r><t>Işık</t></r><rPh><t>öz</t></rPh></si>'],
  })
  expect(await answerTo(FILE)).toEqual([cells.map(([, value]) => value)])
})

test('a long sheet arrives whole, wherever its pieces end', async () => {
  const rows = Array.from({ length: 20_000 }, (_, i) => [`Şişli & ${'ğ'.repeat(i % 17)}`, i])
  const xml = rows.map(
    ([text, i]) => `<row><c t="str"><v>${String(text).replace('&', '&amp;')}</v></c><c><v>${i}</v></c></row>`,
  )
  expect(await answerTo(await writeStrangeWorkbook(FILE, { tabs: [sheet([xml.join('')])] }))).toEqual(rows)
})

test.each<[string, Content, SheetValue[][]]>([
  ['a chart on a tab of its own', { tabs: [{ type: 'chartsheet', xml: ['<chartsheet/>'] }, sheet([ONE])] }, [[1]]],
  [
    'four rows above 120,000 that only have a border',
    { tabs: [sheet(repeat(ONE, 4), repeat('<row><c s="3"/><c s="3"/></row>', 120_000))] },
    [[1], [1], [1], [1]],
  ],
  [
    'a small first sheet beside a large second one',
    {
      tabs: [sheet([sharedCell(0)]), sheet(repeat(sharedCell(1), 150_000))],
      sharedTexts: repeat(sharedText('Ad'), 150_000),
    },
    [['Ad']],
  ],
  [
    'days counted from 1904',
    { tabs: [sheet(['<row><c s="1"><v>44626</v></c></row>'])], settings: '<workbookPr date1904="1"/>' },
    [['2026-03-07']],
  ],
])('an honest workbook is read: %s', async (_, content, rows) => {
  expect(await answerTo(await writeStrangeWorkbook(FILE, content))).toEqual(rows)
})

test('a small file in ZIP64 form is read, unless a byte of it is damaged', async () => {
  const bytes = zip64(partsOf({ tabs: [sheet([ONE])] }))
  fs.writeFileSync(FILE, bytes)
  expect(await answerTo(FILE)).toEqual([[1]])

  bytes.write('<v>7', bytes.indexOf('<v>1'))
  fs.writeFileSync(FILE, bytes)
  expect(await answerTo(FILE)).toBe(UNREADABLE)
})

test('sheets are found by their name in either language, and no other is read', async () => {
  await writeStrangeWorkbook(FILE, {
    tabs: [
      { ...sheet(repeat(ONE, 100_001)), name: 'Notlar' },
      { ...sheet([ONE]), name: 'GİDERLER' },
      { ...sheet([ONE, ONE]), name: 'Expenses' },
      { ...sheet(), name: 'ingredients' },
    ],
  })
  const sheets = await readImportSheets(createToken(FILE), {
    ingredients: 'export.maliyet_sheet_ingredients',
    recipes: 'export.maliyet_sheet_recipes',
    expenses: 'export.maliyet_sheet_expenses',
  })
  expect(sheets).toEqual({
    ingredients: { name: 'ingredients', rows: [], rowNumbers: [], percentColumns: [] },
    expenses: { name: 'GİDERLER', rows: [[1]], rowNumbers: [1], percentColumns: [[]] },
  })
})

test.each<[string, Content, SheetValue[][] | string]>([
  [
    'one text of 750,000 characters in 6,000 cells',
    { tabs: [sheet(repeat(sharedCell(0), 6_000))], sharedTexts: [sharedText('x'.repeat(750_000))] },
    UNREADABLE,
  ],
  [
    'a text that just fits a cell in 90,000 cells',
    { tabs: [sheet(repeat(sharedCell(0), 90_000))], sharedTexts: [sharedText('x'.repeat(32_767))] },
    TOO_MUCH,
  ],
  [
    'literal sections full of ampersands',
    { tabs: [sheet(repeat(`<![CDATA[${'&'.repeat(200_000)}]]>`, 20))] },
    TOO_MUCH,
  ],
  [
    'a cell in the last column of 90,000 rows',
    { tabs: [sheet([ONE], repeat('<row><c r="XFD1"><v>1</v></c></row>', 90_000))] },
    [[1]],
  ],
  [
    'a cell in the last column that is read, in 90,000 rows',
    { tabs: [sheet(repeat('<row><c r="IV1"><v>1</v></c></row>', 90_000))] },
    TOO_MUCH,
  ],
  ['100,001 rows', { tabs: [sheet(repeat(ONE, 100_001))] }, TOO_MUCH],
  ['15,000 tabs', { tabs: [sheet([ONE])], furtherTabs: 15_000 }, [[1]]],
  ['240 MB of blanks', { tabs: [sheet(repeat(`${' '.repeat(997)}<a/>`, 240_000))] }, TOO_MUCH],
  [
    '10 million shared texts',
    { tabs: [sheet([sharedCell(9_999_999)])], sharedTexts: repeat(sharedText('x'), 10_000_000) },
    TOO_MUCH,
  ],
  ['one cell of 100 MB', { tabs: [sheet(within('row', within('c', within('v', repeat('x', 1e8)))))] }, UNREADABLE],
  [
    'huge areas and entities that multiply',
    {
      tabs: [
        {
          xml: [
            '<!DOCTYPE x [<!ENTITY a "aaaaaaaaaa"><!ENTITY b "&a;&a;&a;&a;&a;&a;">]>',
            '<worksheet><sheetData><row><c t="inlineStr"><is><t>&b;</t></is></c></row></sheetData>',
            '<mergeCells><mergeCell ref="A1:XFD1048576"/></mergeCells></worksheet>',
          ],
        },
      ],
    },
    [['&b;']],
  ],
])('a hostile workbook is answered at once: %s', async (_, content, answer) => {
  await writeStrangeWorkbook(FILE, content)
  const before = process.cpuUsage()
  expect(await answerTo(FILE)).toEqual(answer)
  // The processor's time, which a busy computer hardly changes.
  expect(process.cpuUsage(before).user / 1e6).toBeLessThan(4)
})

test('a bomb that lies about its size is refused', async () => {
  const bytes = fs.readFileSync(await writeStrangeWorkbook(FILE, { tabs: [sheet([ONE], repeat('<a/>', 1e6))] }))
  const declaredSize = bytes.lastIndexOf('xl/tab0.xml') - 46 + 24
  expect(bytes.readUInt32LE(declaredSize)).toBeGreaterThan(4e6)
  bytes.writeUInt32LE(5_000, declaredSize)
  fs.writeFileSync(FILE, bytes)
  expect(await answerTo(FILE)).toBe(UNREADABLE)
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
