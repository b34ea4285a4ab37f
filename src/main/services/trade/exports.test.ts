import fs from 'node:fs'
import path from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { desktop } from '../../../desktop'
import { getDatabase } from '../../database/db'
import { setLanguage } from '../../i18n'
import { useTestDatabase } from '../../testing/testDatabase'
import { setVatEnabled } from '../settings/vatSettings'
import { createProduct } from '../stok/stokService'
import { getExportFolderPath } from '../workbook/exportFolder'
import { readWorkbook } from '../workbook/xlsxHelpers'
import { exportAlisListToExcel } from './alisExportService'
import { createPurchase, updatePurchase } from './alisService'
import { exportSatisFisiToPdf, exportSatisListToExcel } from './satisExportService'
import { cancelSale, createSale, type SaleOptions } from './satisService'

useTestDatabase()

let items: { product_id: number; quantity_milliunit: number; unit_price_kurus: number; vat_rate: number }[]

beforeEach(() => {
  setLanguage('en')
  const product = (name: string, unit: string) => createProduct({ name, unit, opening_stock_milliunit: 9_000 }).id
  items = [
    {
      product_id: product('<b>Tea</b>::1::;;', 'kg'),
      quantity_milliunit: 2_500,
      unit_price_kurus: 550_00,
      vat_rate: 10,
    },
    { product_id: product('Cup', 'adet'), quantity_milliunit: 3_000, unit_price_kurus: 0, vat_rate: 0 },
  ]
})

const sell = (options?: SaleOptions) => createSale({ sale_date: '2026-03-07', payment_type: 'card', items }, options).id
const rowsOf = async (written: Promise<{ filePath: string }>) => (await readWorkbook((await written).filePath))[0]!.rows

test('the list workbooks hold what the list holds, with a VAT column while VAT is tracked', async () => {
  cancelSale(sell())
  setVatEnabled(true)
  const sales = await rowsOf(exportSatisListToExcel({ date_from: '2026-01-01' }))
  expect(sales[2]).toEqual(['Filter: 2026-01-01 - '])
  expect(sales[3]!.slice(4, 7)).toEqual(['Payment Type', 'VAT ($)', 'Total Amount'])
  expect(sales.slice(4)).toEqual([
    [
      '03/07/2026',
      'SAT-000001',
      '-',
      '<b>Tea</b>::1::;; ×2.5 kg; Cup ×3 pcs',
      'Credit Card',
      137.5,
      1512.5,
      'Cancelled',
    ],
  ])
  expect(await rowsOf(exportSatisListToExcel({ status: 'active' }))).toHaveLength(4)

  const purchase = { purchase_date: '2026-03-07', payment_type: 'cash', description: 'Not' } as const
  updatePurchase(createPurchase({ ...purchase, items }).id, { ...purchase, items: items.slice(0, 1) })
  setVatEnabled(false)
  setLanguage('tr')
  expect((await rowsOf(exportAlisListToExcel())).slice(4)).toEqual([
    ['07.03.2026', 'ALS-000001', '-', '<b>Tea</b>::1::;; ×2.5 kg', 'Nakit', 1512.5, 'Aktif', 'Not'],
  ])
})

async function receiptOf(id: number): Promise<string> {
  const print = vi.spyOn(desktop, 'printToPdf').mockResolvedValue(Buffer.from('%PDF'))
  vi.spyOn(desktop, 'openPath').mockResolvedValue('')
  await exportSatisFisiToPdf(id)
  return print.mock.lastCall![0].replace(/<head>.*<\/head>|<[^>]+>/gs, '').replace(/\s+/g, ' ')
}

test('a receipt adds VAT to its total only, unless the prices included it', async () => {
  const plain = await receiptOf(sell())
  expect(plain).toContain('SALE RECEIPT SAT-000001 | 03/07/2026 Customer/Supplier: - Payment Type: Credit Card Product')
  expect(plain).toContain('&lt;b&gt;Tea&lt;/b&gt;::1::;; 2.5 kg $550.00 $1,375.00')
  expect(plain).toContain('Grand Total: $1,512.50 Velmo')

  const id = sell({ vatInclusive: true })
  cancelSale(id)
  setLanguage('tr')
  const ofTab = await receiptOf(id)
  expect(ofTab).toContain('SATIŞ FİŞİ — İPTAL EDİLDİ')
  expect(ofTab).toContain('2.5 kg 550,00 TL 1.375,00 TL')
  expect(ofTab).toContain('Genel Toplam: 1.375,00 TL KDV dahil: 125,00 TL')
})

test('a receipt is named by its id whatever number is stored, and a failure leaves no file', async () => {
  const id = sell()
  getDatabase().exec(`UPDATE sales SET sale_no = '../../../elsewhere'`)
  await receiptOf(id)
  const files = fs.readdirSync(getExportFolderPath())
  expect(files).toEqual([expect.stringMatching(/^satis-fisi-SAT-000001-[\d_-]+\.pdf$/)])

  fs.rmSync(path.join(getExportFolderPath(), files[0]!))
  vi.spyOn(desktop, 'printToPdf').mockResolvedValue(undefined as never)
  await expect(exportSatisFisiToPdf(id)).rejects.toThrow()
  await expect(exportSatisFisiToPdf(99)).rejects.toThrow('Sale record not found.')
  expect(fs.readdirSync(getExportFolderPath())).toEqual([])
})
