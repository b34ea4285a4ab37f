/*
 * Takes the menu's and the costing's workbooks through export, template, preview and commit, and
 * compares the messages and the stored rows. Sheets written as arrays become a file with a token;
 * errorsOf previews it for its messages, while importSheets previews it, commits it and checks
 * that the two agree. fillRestaurant imports the starting data that many tests build on, so its
 * names, order and amounts decide ids and expected values further down. Some tests go round these
 * helpers, with cells written as raw XML or with a workbook kind made up on the spot.
 */
import fs from 'node:fs'
import path from 'node:path'
import { describe, expect, test } from 'vitest'
import { dataFolder } from '../../../../desktop/paths'
import { OWN_TABLES } from '../../../database/ownTables'
import { setLanguage, t } from '../../../i18n'
import { createToken } from '../../../ipc/importTokenStore'
import { expectRefusal, rows } from '../../../testing/checks'
import { sheetsToImport } from '../../../testing/fileToImport'
import { menu, page, useRestaurant } from '../../../testing/restaurant'
import { sheet, writeStrangeWorkbook } from '../../workbook/fixtures/strangeWorkbooks'
import { readWorkbook, type SheetCell } from '../../workbook/xlsxHelpers'
import { createExpense, listExpenses } from '../maliyetService'
import { type CostRows, EXPENSES_SHEET } from './costSheets'
import { previewWorkbook } from './importing'

useRestaurant()

const { workbooks, maliyet } = page.restoran
/**
 * Cells are matched to these headings by position, so a test can drop trailing columns by slicing
 * the list, or leave out trailing cells of a row.
 */
const ITEMS = ['Category', 'Item name', 'Price', 'VAT rate', 'Stock product', 'Active']
const INGREDIENTS = ['Name', 'Unit', 'Price', 'Waste %']
const RECIPES = ['Product', 'Ingredient', 'Quantity', 'Unit', 'Sale price']
const EXPENSES = ['Name', 'Amount', 'Divisor', 'Active']

type Sheets = Record<string, SheetCell[][]>
/**
 * Reads the listed tables whole, so comparing two readings finds a stray write in any of them, not
 * just in those that the workbook is about.
 */
const everyTable = () => OWN_TABLES.map(table => rows(`SELECT * FROM ${table}`))
const counts = (create: number, update: number, unchanged: number) => ({ create, update, unchanged })

/**
 * Row numbers are those of the sheet, counted from 1 with the heading included: with the headings
 * on top, the first data row is row 2.
 */
async function errorsOf(workbook: keyof typeof workbooks, sheets: Sheets): Promise<string[]> {
  const { errors } = await workbooks[workbook].previewImport(await sheetsToImport(sheets))
  return errors.map(({ sheet, row, message }) => `${sheet} ${row}: ${message}`)
}

/** Checks on the way that the preview writes nothing, and tells what the commit then does. */
async function importSheets(workbook: keyof typeof workbooks, sheets: Sheets) {
  // One token serves both steps. A preview leaves it usable and a successful commit uses it up,
  // which is why the second commit at the end must be refused.
  const token = await sheetsToImport(sheets)
  const before = everyTable()
  const preview = await workbooks[workbook].previewImport(token)
  expect(preview.errors).toEqual([])
  expect(everyTable()).toEqual(before)
  const result = await workbooks[workbook].commitImport(token)
  // The preview's totals come from really applying the rows and taking them back, so they have to
  // equal those of the commit.
  expect(result.totals).toEqual(preview.totals)
  await expectRefusal(workbooks[workbook].commitImport(token), 'errSystem.import_token_invalid')
  return result
}

/**
 * The order matters: the menu row of Cola refers to a stock product, and the recipe of TOAST links
 * to a menu item, so products come first and the costing last.
 */
async function fillRestaurant() {
  // Both products are called Cola and differ only in their code, so the name alone cannot pick
  // one. The menu row finds the second by 'c2', in whatever case.
  for (const sku of ['C1', 'C2']) await page.stok.products.create({ name: 'Cola', sku, unit: 'adet' })
  // Covers what a hand-made sheet may hold: a title above the headings, a blank row between data,
  // numbers as text, a percent sign in front. 85.555 is stored as 85.56, and DRINKS joins the
  // category Drinks instead of making a new one.
  await importSheets('menu', {
    'MENÜ ÜRÜNLERİ': [
      ['Our menu'],
      ITEMS,
      [null, 'Water', 0],
      ['Drinks', 'Cola', '40.50', '%8.5', 'c2', 'kapalı'],
      ['Food', 'Toast', 85.555],
      [' '],
      ['DRINKS', 'Tea', 15, 0],
    ],
  })
  // The tabs are named in different ways and languages, and units are spelled freely. Box and box
  // are lines of one recipe, whose sale price stands on its second line only.
  await importSheets('maliyet', {
    ingredients: [INGREDIENTS, ['Meat', 'KG.', 540, 20], ['Bread', 'pcs', 1.005]],
    Reçeteler: [
      RECIPES,
      ['TOAST', 'bread', 2, 'adet', 1],
      ['Box', 'Meat', 200, 'gr'],
      ['box', 'Bread', 1.5, 'ad', 300],
    ],
    Expenses: [EXPENSES, ['Rent', 30_000, 3000], ['Staff', 5, null, 0]],
  })
}

describe.each(['menu', 'maliyet'] as const)('the %s workbook', name => {
  const workbook = workbooks[name]
  // row(n) fills the required fields and takes its name from n, so two different numbers give two
  // records and the same number twice gives a duplicate.
  const [sheet, header, row] =
    name === 'menu'
      ? ['Menu Items', ITEMS, (n: number) => ['New', `Dish ${n}`, 1]]
      : ['Ingredients', INGREDIENTS, (n: number) => [`Spice ${n}`, 'kg', 1]]

  test('comes back unchanged, also in the other language', async () => {
    await fillRestaurant()
    const { filePath } = await workbook.export()
    expect(path.basename(path.dirname(filePath))).toBe(name)
    // The file was written in the former language, so its sheets and headings must still be
    // recognised after the switch; leftOut would name a column that was not.
    setLanguage('tr')
    const before = everyTable()
    const { leftOut } = await workbook.previewImport(createToken(filePath))
    expect(leftOut.flatMap(sheet => sheet.columns)).toEqual([])
    expect(await workbook.commitImport(createToken(filePath))).toMatchObject({ created: 0, updated: 0 })
    expect(everyTable()).toEqual(before)
  })

  test('with one bad row writes nothing and keeps its token', async () => {
    // The second row repeats the first one's name, so the fault is on row 3. The good row 2 must
    // not be written either.
    const token = await sheetsToImport({ [sheet]: [header, row(1), row(1)] })
    const before = everyTable()
    await expectRefusal(workbook.commitImport(token), `export.${name}_err_has_errors`)
    expect(everyTable()).toEqual(before)
    // Unlike a successful commit, a refused one leaves the token valid, so the same file can be
    // previewed again.
    expect(await workbook.previewImport(token)).toMatchObject({ valid: false, totalRows: 2, errors: [{ row: 3 }] })
  })

  test('says what is wrong with a file as a whole', async () => {
    // The rows of a template carry the sample note and are skipped by an import, so a template
    // that nobody has filled in counts as empty.
    const { filePath, fileName } = await workbook.downloadTemplate()
    expect(fileName).toBe(`${name}-sablonu.xlsx`)
    await expectRefusal(workbook.previewImport(createToken(filePath)), 'export.err_excel_empty')
    await expectRefusal(errorsOf(name, { Menu: [header, row(1)] }), `export.${name}_err_sheets_missing`)
    const text = path.join(dataFolder(), 'text.xlsx')
    fs.writeFileSync(text, 'no workbook')
    await expectRefusal(workbook.previewImport(createToken(text)), 'export.err_excel_unreadable')

    // The added (TL) makes each heading unknown, and the message lists just the required ones. It
    // points to row 2, where the headings stand below an empty first row.
    const columns = name === 'menu' ? 'Item name' : 'Name, Unit, Price'
    expect(await errorsOf(name, { [sheet]: [[], header.map(text => `${text} (TL)`), row(1)] })).toEqual([
      `${sheet} 2: Required columns not found: ${columns}`,
    ])
    // The headings are on row 1 and a blank row on 2, so the 2001 data rows fill rows 3 to 2003.
    // The error on 2003 shows that the blank row is not counted towards the 2000.
    const many = Array.from({ length: 2001 }, (_, n) => row(n))
    expect(await errorsOf(name, { [sheet]: [header, [' '], ...many] })).toEqual([
      `${sheet} 2003: A sheet can have at most 2000 data rows.`,
    ])
  })
})

test('a cell in percent format counts in percent where percents are meant, and as it is elsewhere', async () => {
  // Writes the cells as raw XML, because the test depends on the style number of a cell and not
  // just on its value.
  const importCells = async (workbook: keyof typeof workbooks, name: string, headings: string[], cells: string[]) => {
    const header = headings.map(text => `<c t="str"><v>${text}</v></c>`)
    const tab = { ...sheet(['<row>', ...header, '</row>'], ['<row>', ...cells, '</row>']), name }
    const file = await writeStrangeWorkbook(path.join(dataFolder(), 'percents.xlsx'), { tabs: [tab] })
    await workbooks[workbook].commitImport(createToken(file))
  }
  const text = (value: string) => `<c t="str"><v>${value}</v></c>`
  const number = (value: number, style: number) => `<c s="${style}"><v>${value}</v></c>`
  // A percent format stores 7% as 0.07, which must be read as 7, and 0.085 as 8.5. A sign that is
  // merely shown beside the number leaves 10 as 10, and a plain 0.1 stays 0.1.
  for (const [name, cell] of Object.entries({
    '7%': number(0.07, 4),
    '8.5% in a format of its own': number(0.085, 5),
    '10, with a sign beside it': number(10, 6),
    'a plain 0.1': number(0.1, 0),
  })) {
    // The price has the percent style too, but is no percent field: 1.1 stays 1.10 and is stored
    // as 110.
    await importCells('menu', 'Menu Items', ['Item name', 'Price', 'VAT rate'], [text(name), number(1.1, 4), cell])
  }
  expect(rows('SELECT price_kurus, vat_rate FROM menu_items ORDER BY id').join(' ')).toBe(
    '110,7 110,8.5 110,10 110,0.1',
  )
  // 0.25 in percent format is a waste of 25%, stored in hundredths of a percent as 2500.
  await importCells('maliyet', 'Ingredients', INGREDIENTS, [text('Fish'), text('kg'), number(5, 0), number(0.25, 4)])
  expect(rows('SELECT waste_bp FROM cost_ingredients').join()).toBe('2500')
})

test('a row that is refused halfway leaves nothing for later rows to see', async () => {
  // A made-up kind whose apply fails after createExpense has already written, so there is
  // something to take back. With a refusal before the write the test would prove nothing.
  const { totals } = await previewWorkbook<Pick<CostRows, 'expenses'>, string[]>(
    {
      area: 'maliyet',
      sheets: { expenses: EXPENSES_SHEET },
      apply({ expenses }, run) {
        for (const expense of expenses) {
          run.attempt(expense.place, () => {
            createExpense(expense)
            if (expense.name === 'Rent') throw new Error('Refused.')
          })
        }
        // Has to be read inside apply, since the preview takes back the good rows as well once
        // apply has returned.
        return listExpenses().map(({ name }) => name)
      },
      countRecords: () => ({ created: 0, updated: 0 }),
    },
    await sheetsToImport({ Expenses: [EXPENSES, ['Gas', 1], ['Rent', 1], ['Staff', 1]] }),
  )
  expect(totals).toEqual(['Gas', 'Staff'])
})

describe('the menu', () => {
  test('is exported by category, with the code of a product whose name is shared', async () => {
    await fillRestaurant()
    // The first sheet holds the instructions and is passed over; slice(1) then drops the headings.
    const [, items] = await readWorkbook((await workbooks.menu.export()).filePath)
    expect(items!.rows.slice(1)).toEqual([
      ['Drinks', 'Cola', 40.5, 8.5, 'C2', 'No'],
      ['Drinks', 'Tea', 15, 0, '', 'Yes'],
      ['Food', 'Toast', 85.56, '', '', 'Yes'],
      ['', 'Water', 0, '', '', 'Yes'],
    ])
  })

  test('changes only by the cells that are filled', async () => {
    await fillRestaurant()
    // An empty cell keeps the stored value, while 'yok' or '-' removes the stock link. Cola loses
    // its link and Toast gets a new price and category, so two are updated; Tea had no link to
    // lose and counts as unchanged.
    const sheet = [ITEMS, [null, 'COLA', null, null, 'yok'], [null, 'Tea', null, null, '-'], ['Hot', 'toast', 90]]
    expect(await importSheets('menu', { 'Menu Items': sheet })).toMatchObject({
      totals: { items: counts(0, 2, 1), categories: { create: 1 } },
    })
    expect(await menu.items.list({})).toMatchObject([
      { name: 'Water' },
      { name: 'Cola', price_kurus: 40_50, vat_rate: 8.5, is_active: 0, stock_linked: false, category_id: 1 },
      { name: 'Toast', price_kurus: 90_00, category_id: 3 },
      { name: 'Tea', vat_rate: 0 },
    ])
  })

  test('tells the first fault of each row', async () => {
    await fillRestaurant()
    // Differs from the stored Tea only in case, so a row named Tea could mean either item and is
    // refused.
    await menu.items.create({ name: 'TEA', price_kurus: 1 })
    // Where a row has several faults, the one checked first is told: the row with 81 letters and a
    // price of -1 complains about the name. Toast is refused as a stock product because it exists
    // only as a menu item.
    const faults: [SheetCell[], string][] = [
      [['Food'], t('export.menu_err_name_required')],
      [[null, 'x'.repeat(81), -1], t('restoran.err_menu_name_too_long')],
      [[null, 'A', 1_000_000_001], 'Invalid price: 1000000001'],
      [[null, 'A', 1, '101%'], 'Invalid VAT rate (must be 0-100): 101%'],
      [[null, 'A', 1, '%'], 'Invalid VAT rate (must be 0-100): %'],
      [[null, 'A', 1, 1, null, 'maybe'], 'Active must be Yes or No: maybe'],
      [[null, 'A', 1, 1, 'Toast'], 'Stock product not found: Toast'],
      [[null, 'B', 1, 1, 'cola'], 'Matches several stock products: cola (use the stock code)'],
      [[null, 'C'], 'Price is required for a new item: C'],
      [['x'.repeat(81), 'D', 1], t('restoran.err_menu_name_too_long')],
      [[null, 'Tea'], t('export.menu_err_name_ambiguous', { name: 'Tea' })],
    ]
    expect(await errorsOf('menu', { 'Menu Items': [ITEMS, ...faults.map(([row]) => row)] })).toEqual(
      faults.map(([, message], i) => `Menu Items ${i + 2}: ${message}`),
    )
  })
})

describe('the costing', () => {
  test("links a menu item's recipe, and replaces only the lines of one's own product", async () => {
    await fillRestaurant()
    // Box: 200 g of Meat at 540 a kg is 108, and with 20% waste 108 / 0.8 = 135; 1.5 Bread at 1.00
    // adds 1.50, giving 136.50. The expense is 30,000 / 3000 = 10, as Staff is inactive. Toast
    // takes its price of 85.56 from the menu, not the 1 in its recipe row.
    expect(await maliyet.recipes.list()).toMatchObject([
      { name: 'Box', price_kurus: 300_00, material_kurus: 136_50, expense_kurus: 10_00 },
      { name: 'Toast', linked: true, price_kurus: 85_56, material_kurus: 2_00 },
    ])
    // The same lines in another order are no change. The sale price of 5 is not taken over either,
    // because Box exists already and keeps its 300.
    const reordered = { Recipes: [RECIPES, ['Box', 'Bread', 1.5, 'adet', 5], ['Box', 'Meat', 200, 'g']] }
    expect((await importSheets('maliyet', reordered)).totals).toMatchObject({ recipes: counts(0, 0, 1) })
    // The lines given replace the stored ones as a set, so the Bread line, which is missing here,
    // goes away.
    await importSheets('maliyet', { Recipes: [RECIPES, ['BOX', 'Meat', 0.2, 'kg', 5]] })
    expect((await maliyet.recipes.list())[0]).toMatchObject({ name: 'Box', price_kurus: 300_00, line_count: 1 })
  })

  test('keeps waste and divisor without their columns, and resets them by an empty cell', async () => {
    await fillRestaurant()
    const stored = () => [
      ...rows("SELECT price_kurus, waste_bp FROM cost_ingredients WHERE name = 'Meat'"),
      ...rows('SELECT divisor, is_active FROM cost_expenses'),
    ]
    // With 3, the sheets lack waste and divisor; with 4, both columns are there but their cells
    // are empty. Active is missing both times, so Staff stays inactive throughout.
    const sheets = (columns: number) => ({
      Ingredients: [INGREDIENTS.slice(0, columns), ['meat', 'kg', 600]],
      Expenses: [EXPENSES.slice(0, columns - 1), ['Rent', 31_000], ['Staff', 6]],
    })
    await importSheets('maliyet', sheets(3))
    expect(stored().join(' ')).toBe('60000,2000 3000,1 1,0')
    await importSheets('maliyet', sheets(4))
    expect(stored().join(' ')).toBe('60000,0 1,1 1,0')
  })

  test('does not melt two recipes of one name into one', async () => {
    await fillRestaurant()
    // A product of one's own beside the linked Toast, with the same name but for the case. The
    // export writes both, and on import their rows could no longer be told apart.
    await maliyet.recipes.save({ name: 'toast', lines: [{ ingredient_id: 1, quantity_milli: 1000, unit: 'g' }] })
    const { errors } = await workbooks.maliyet.previewImport(createToken((await workbooks.maliyet.export()).filePath))
    const message = t('export.maliyet_err_recipe_ambiguous', { name: 'Toast' })
    // Box takes rows 2 and 3, so row 4 is the first line of Toast; the clash is reported once, not
    // for each of its lines.
    expect(errors).toEqual([{ sheet: 'Recipes', row: 4, message }])
  })

  test("changes an ingredient's unit only together with its recipes", async () => {
    await fillRestaurant()
    // The stored line of Box measures Meat in grams, which cannot be converted to litres, so the
    // new unit is refused as long as that recipe stays as it is.
    const Ingredients = [INGREDIENTS, ['Meat', 'litre', 540]]
    expect(await errorsOf('maliyet', { Ingredients })).toEqual([
      `Ingredients 2: Box / Meat: ${t('restoran.err_maliyet_unit_in_use')}`,
    ])
    // The refused recipe is the fault, not the ingredient that its old lines no longer fit.
    expect(await errorsOf('maliyet', { Ingredients, Recipes: [RECIPES, ['Box', 'Meat', 200, 'pcs']] })).toEqual([
      `Recipes 2: ${t('restoran.err_maliyet_unit_mismatch')}`,
    ])
    // Millilitres fit the new litre, so both changes pass together: one ingredient and one recipe
    // make the two updates.
    const Recipes = [RECIPES, ['Box', 'Meat', 200, 'ml']]
    expect(await importSheets('maliyet', { Ingredients, Recipes })).toMatchObject({ created: 0, updated: 2 })
  })

  test('tells the first fault of each row, by sheet and row', async () => {
    // Errors come sorted by sheet and row, not in the order in which the sheets are given here. A
    // refused row does not take its name: the last Salt is good despite those above it, so the
    // recipes find it. A quantity of 0.0004 rounds to zero thousandths and is refused; 0.0005
    // rounds to one and fails only by its unit.
    expect(
      await errorsOf('maliyet', {
        Recipes: [
          RECIPES,
          ['A', 'Salt', 1, 'g'],
          ['A', 'x'.repeat(61), 1, 'g'],
          ['B', 'Salt', 0.0004, 'g'],
          ['B', 'Salt', 1, 'g', 'free'],
          ['B', 'Salt', 0.0005, 'ml'],
          ['b', 'SALT', 1, 'g'],
        ],
        Ingredients: [
          INGREDIENTS,
          ['x'.repeat(61), 'kg', 1],
          ['Salt', 'g', 1],
          ['Salt', 'kg'],
          ['Salt', 'kg', 1, '5%'],
          ['Salt', 'kg', 1, 99],
        ],
        Expenses: [EXPENSES, ['Rent', 1, 2.5], ['Rent', 1, 1_000_001]],
      }),
    ).toEqual([
      'Expenses 2: Divisor must be a whole number of 1 or more: 2.5',
      `Expenses 3: ${t('restoran.err_maliyet_divisor_invalid')}`,
      'Ingredients 2: Name can be at most 60 characters.',
      'Ingredients 3: Invalid unit: g',
      'Ingredients 4: Invalid price/amount: ',
      'Ingredients 5: Invalid waste (must be 0-99): 5%',
      `Recipes 3: ${t('export.maliyet_err_ingredient_unknown', { name: 'x'.repeat(61) })}`,
      'Recipes 4: Invalid quantity (must be greater than zero): 0.0004',
      'Recipes 5: Invalid sale price: free',
      `Recipes 6: ${t('restoran.err_maliyet_unit_mismatch')}`,
      'Recipes 7: The same ingredient is listed more than once for the product: b / SALT',
    ])
  })
})
