import path from 'node:path'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { desktop } from '../../../desktop'
import { dataFolder } from '../../../desktop/paths'
import type { MovementType } from '../../../shared/api/stok'
import { getDatabase } from '../../database/db'
import { setLanguage } from '../../i18n'
import { createToken } from '../../ipc/importTokenStore'
import { fileToImport } from '../../testing/fileToImport'
import { useTestDatabase } from '../../testing/testDatabase'
import { setCompany } from '../settings/companySettings'
import { readWorkbook, type SheetCell } from '../workbook/xlsxHelpers'
import {
  commitStokImport,
  downloadStokTemplate,
  exportStockMovementsToExcel,
  exportStokListToExcel,
  previewStokImport,
  selectImportFile,
} from './stokExportService'
import { cancelStockMovement, createProduct, createStockMovement, listProducts, updateProduct } from './stokService'

useTestDatabase()
beforeEach(() => setLanguage('en'))

const HEADER = ['Product Name', 'Stock Code', 'Barcode', 'Unit', 'Opening Stock', 'Critical Stock', 'Purchase Price']

async function importRows(rows: SheetCell[][]) {
  const result = await commitStokImport(await fileToImport(rows))
  return { ...result, products: listProducts().reverse() }
}

describe('import', () => {
  it('gives each row one outcome, and lets only a valid row take its name and codes', async () => {
    updateProduct(createProduct({ name: 'İncir ', unit: 'kg', sku: 'İN-1', barcode: '111' }).id, { is_active: false })
    const token = await fileToImport([
      ['Price list of May'],
      [],
      HEADER,
      ['INCIR', 'in-1', '', '', 'abc'],
      ['Fig', 'in-1'],
      ['Fig', '', 111],
      [' ', 'F-1'],
      ['Fig', 'F-1', '222', '', 'abc'],
      ['Fig', 'F-1', '222'],
      ['FIG'],
      ['Date', 'f-1'],
      ['Date', '', ' 222 '],
      ['Walnut', '', '', '', '', '', '', 'Sample row - not imported'],
    ])
    const errors = [
      { row: 7, message: 'Product Name cannot be empty.' },
      { row: 8, message: 'Invalid Opening Stock: "abc"' },
    ]
    const duplicates = [
      { row: 4, name: 'INCIR', reason: 'A product with the same name already exists' },
      { row: 5, name: 'Fig', reason: 'The same stock code already exists: "in-1"' },
      { row: 6, name: 'Fig', reason: 'The same barcode already exists: "111"' },
      { row: 10, name: 'FIG', reason: 'A product with the same name already exists' },
      { row: 11, name: 'Date', reason: 'The same stock code already exists: "f-1"' },
      { row: 12, name: 'Date', reason: 'The same barcode already exists: "222"' },
    ]
    expect(await previewStokImport(token)).toMatchObject({ totalRows: 10, validCount: 1, errors, duplicates })
    expect(listProducts()).toHaveLength(1)

    const result = await commitStokImport(token)
    expect(result).toEqual({ success: true, created: 1, skipped: 6, errorCount: 2, errors, duplicates })
    expect(listProducts()[0]).toMatchObject({ name: 'Fig', sku: 'F-1', barcode: '222', notes: null, is_active: 1 })
    await expect(commitStokImport(token)).rejects.toThrow('import token')
  })

  it('takes in an oil called "Total", but not what the list adds up', async () => {
    const tea = ['Tea', '', '', 'kg', 2]
    const namesOf = async (...rows: SheetCell[][]) =>
      (await importRows([HEADER, ...rows])).products.map(({ name }) => name)
    expect(await namesOf(tea, ['Total', '', '', 'pcs', 2])).toEqual(['Tea'])
    expect(await namesOf(tea, ['Total', '', '', 'litre', 5])).toEqual(['Tea', 'Total'])
  })

  it.each([
    ['en', [2.5, '0.0005', 0.125], [2500, 1, 13]],
    ['en', ['', '', 1.005], [0, 0, 100]],
    ['en', [0, 0, '1.500'], [0, 0, 150]],
    ['tr', ['1,5', '', '1.500'], [1500, 0, 150_000]],
    ['en', ['', '', 0], [0, 0, 0]],
    ['en', [], [0, 0, null]],
  ] as const)('reads the numbers, in %s, of %j', async (language, cells, stored) => {
    setLanguage(language)
    const [tea] = (await importRows([HEADER, ['Tea', '', '', '', ...cells]])).products
    expect([tea!.current_stock_milliunit, tea!.critical_stock_milliunit, tea!.purchase_price_kurus]).toEqual(stored)
  })

  it.each([
    [[-0.0001, 'x'], 'Invalid Opening Stock: "-0.0001"'],
    [[8690000000012], 'Invalid Opening Stock: "8690000000012"'],
    [[1, ' '], 'Invalid Critical Stock: " "'],
    [[1, 1, 1e20], 'Invalid Purchase Price: "100000000000000000000"'],
  ])('refuses the numbers %j', async (cells, message) => {
    const result = await importRows([HEADER, ['Tea', '', '', '', ...cells]])
    expect(result).toMatchObject({ errors: [{ row: 2, message }], products: [] })
  })

  it('knows units in either language and any case, and keeps others', async () => {
    const units = { KG: 'kg', Pieces: 'adet', LİTRE: 'litre', KOLİ: 'koli', box: 'koli', ŞİŞE: 'şişe', '': 'adet' }
    const { products } = await importRows([HEADER, ...Object.keys(units).map((unit, i) => [`P${i}`, '', '', unit])])
    expect(products.map(product => product.unit)).toEqual(Object.values(units))
  })

  it.each([
    [['Product Name', 'Unit Price'], 'adet'],
    [['Ürün Adı', 'BİRİM FİYAT', 'Birimi'], 'kg'],
    [['Product Name', 'Unit Cost', 'Units'], 'kg'],
    [['Ürün Adı', 'BİRİM MALİYETİ'], 'adet'],
    [['Product Name', 'Unit Weight'], 'adet'],
  ])('takes no price, cost or other number for the unit under %j', async (header, unit) => {
    expect((await importRows([header, ['Tea', 12.5, 'kg']])).products).toMatchObject([{ unit }])
  })

  it('refuses a file without the name column', async () => {
    await expect(importRows([['Name', 'Unit'], ['Tea']])).rejects.toThrow('"Product Name" column was not found')
  })

  it('creates nothing when one card is refused, and keeps the token', async () => {
    const { id } = createProduct({ name: 'Soup', unit: 'adet', barcode: '333' })
    getDatabase().prepare('UPDATE products SET is_service = 1 WHERE id = ?').run(id)
    const token = await fileToImport([HEADER, ['Tea', '', '', '', 5], ['Fig', '', '333']])
    await expect(commitStokImport(token)).rejects.toThrow('already assigned to the product "Soup"')
    expect(listProducts()).toEqual([])
    expect((await previewStokImport(token)).validCount).toBe(2)
  })

  it('creates each card once when a token is committed twice at the same time', async () => {
    const token = await fileToImport([HEADER, ['Tea', '', '', '', 5], ['Fig']])
    await Promise.all([commitStokImport(token), commitStokImport(token)])
    expect(listProducts().map(product => product.name)).toEqual(['Fig', 'Tea'])
  })

  it('starts the choice of a file where the template lies, whose sample is not imported', async () => {
    const dialog = vi.spyOn(desktop.dialogs, 'showOpenDialog').mockResolvedValue(null)
    const { filePath } = await downloadStokTemplate()
    expect(filePath).toBe(path.join(dataFolder(), 'exports', 'stok-sablonu.xlsx'))
    await selectImportFile()
    expect(dialog).toHaveBeenCalledWith(expect.objectContaining({ startFolder: path.dirname(filePath) }))
    const preview = await previewStokImport(createToken(filePath))
    expect(preview).toMatchObject({ totalRows: 1, validCount: 0, errors: [], duplicates: [], leftOut: { columns: [] } })
  })
})

describe('workbooks', () => {
  it.each([
    ['tr', 'en'],
    ['en', 'tr'],
  ])('a list exported in %s comes back unchanged in %s', async (exportLanguage, importLanguage) => {
    const cards = [
      { name: 'Çay', unit: 'paket', sku: '007', barcode: '0012345678905', sale_price_kurus: 1999, notes: 'a\nb' },
      { name: 'Su', unit: 'şişe', sku: null, purchase_price_kurus: 0, sale_price_kurus: null },
      { name: 'Un', unit: 'adet', purchase_price_kurus: 123_456_789, critical_stock_milliunit: 1001 },
    ]
    for (const card of cards) createProduct({ ...card, opening_stock_milliunit: 1_234_567 })
    updateProduct(createProduct({ name: 'Filtered out', unit: 'kg' }).id, { is_active: false })
    setCompany({ name: 'Ay Gıda' })
    setLanguage(exportLanguage)
    const { filePath } = await exportStokListToExcel({ is_active: true })

    getDatabase().exec('DELETE FROM stock_movements; DELETE FROM products')
    setLanguage(importLanguage)
    const token = createToken(filePath)
    expect((await previewStokImport(token)).leftOut.columns).toEqual([])
    await commitStokImport(token)
    expect(listProducts()).toMatchObject(cards.map(card => ({ ...card, current_stock_milliunit: 1_234_567 })))
  })

  it('lists the live movements of the period, oldest first', async () => {
    const { id } = createProduct({ name: 'Tea', unit: 'kg' })
    const post = (movement_date: string, movement_type: MovementType, quantity_milliunit: number) =>
      createStockMovement({ product_id: id, movement_date, movement_type, quantity_milliunit })
    post('2024-04-30', 'in', 9000)
    post('2024-05-31T18:00:00', 'adjustment', -1500)
    post('2024-05-01', 'fire', 250)
    post('2024-05-01', 'out', 2000)
    cancelStockMovement(post('2024-05-10', 'in', 1000).id)
    post('2024-06-01', 'in', 1000)

    const { filePath } = await exportStockMovementsToExcel({ date_from: '2024-05-01', date_to: '2024-05-31' })
    const [sheet] = await readWorkbook(filePath)
    expect(sheet!.rows.slice(2)).toEqual([
      ['Filter: 2024-05-01 - 2024-05-31'],
      ['Date', 'Product Name', 'Transaction Type', 'Quantity', 'Description'],
      ['05/01/2024', 'Tea', 'Loss / Waste', 0.25],
      ['05/01/2024', 'Tea', 'Stock Out', 2],
      ['05/31/2024', 'Tea', 'Adjustment', -1.5],
    ])
  })
})
