import { beforeEach, expect, test } from 'vitest'
import { setLanguage } from '../../i18n'
import { useTestDatabase } from '../../testing/testDatabase'
import { page } from '../../wholeBooks/page'
import { readWorkbook } from '../workbook/xlsxHelpers'

useTestDatabase()
beforeEach(async () => {
  setLanguage('en')
  const { create, update } = page.stok.products
  const level = { unit: 'koli', critical_stock_milliunit: 5_000 }
  await create({ name: 'Gone', unit: 'tray' })
  await create({ name: 'At level', ...level, opening_stock_milliunit: 5_000, category: 'Food' })
  await create({ name: 'Above', ...level, opening_stock_milliunit: 5_001, sku: 'A-1', sale_price_kurus: 12_50 })
  await update((await create({ name: 'Passive', unit: 'kg' })).id, { is_active: false })
})

test('active products get their state, and the critical ones are those at or below their level', async () => {
  expect((await page.rapor.stockStatus({})).map(({ name, status }) => [name, status])).toEqual([
    ['Above', 'Normal'],
    ['At level', 'Low stock'],
    ['Gone', 'Out of stock'],
  ])
  const critical = async (filters: object) => (await page.rapor.criticalStock(filters)).map(({ name }) => name)
  expect(await critical({})).toEqual(['At level', 'Gone'])
  expect(await critical({ category: 'Food' })).toEqual(['At level'])
})

test('the workbooks follow the search, and hold quantities in units', async () => {
  const lastRow = async (type: 'stockStatus' | 'criticalStock', search: string) =>
    (await readWorkbook((await page.rapor.exportExcel(type, { search })).filePath))[0]!.rows.at(-1)!.join('|')
  expect(await lastRow('stockStatus', 'a-1')).toBe('Above|A-1||5.001|box|5|12.5|Normal')
  expect(await lastRow('criticalStock', 'level')).toBe('At level|5|5|box|Food')
})
