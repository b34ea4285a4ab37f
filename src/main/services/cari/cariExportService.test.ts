import path from 'node:path'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { desktop } from '../../../desktop'
import { dataFolder } from '../../../desktop/paths'
import { getDatabase } from '../../database/db'
import { setLanguage, t } from '../../i18n'
import { createToken } from '../../ipc/importTokenStore'
import { fileToImport } from '../../testing/fileToImport'
import { useTestDatabase } from '../../testing/testDatabase'
import { setCompany } from '../settings/companySettings'
import { setCurrency } from '../settings/currencySettings'
import { readWorkbook, type SheetValue } from '../workbook/xlsxHelpers'
import {
  commitCariImport,
  downloadCariTemplate,
  exportCariListToExcel,
  exportCariTransactionsToExcel,
  previewCariImport,
  selectImportFile,
} from './cariExportService'
import { cancelCariTransaction, createCariAccount, createCariTransaction, listCariAccounts } from './cariService'

useTestDatabase()
beforeEach(() => setLanguage('tr'))

describe('import', () => {
  it('creates valid rows, names the faulty ones by their row, and leaves known names alone', async () => {
    createCariAccount({ name: 'İstanbul Gıda' })
    const token = await fileToImport([
      ['any note'],
      [],
      ['Cari Adı', 'Cari Türü', 'Telefon', 'Açılış Bakiyesi', 'Notlar'],
      ['ISTANBUL GIDA', 'yok'],
      ['', 'Müşteri'],
      ['Ay', 'arkadaş'],
      ['Ay', 'TEDARİKÇİ', '0532', -1250.125, 'not'],
      ['ay'],
      ['Kart', '', '', 4111111111111111],
      ['Harf', '', '', '12abc34'],
      ['Gün\u00a0\nGıda', 'both', '', '1.500,25'],
    ])
    const expected = {
      errors: [
        { row: 5, message: t('export.err_cari_name_empty') },
        { row: 6, message: t('export.err_cari_type_invalid', { value: 'arkadaş' }) },
        { row: 9, message: t('export.err_cari_balance_invalid', { value: 4111111111111111 }) },
        { row: 10, message: t('export.err_cari_balance_invalid', { value: '12abc34' }) },
      ],
      duplicates: [
        { row: 4, name: 'ISTANBUL GIDA' },
        { row: 8, name: 'ay' },
      ],
    }
    expect(await previewCariImport(token)).toMatchObject({ totalRows: 8, validCount: 2, ...expected })
    expect(await commitCariImport(token)).toEqual({
      success: true,
      created: 2,
      skipped: 2,
      errorCount: 4,
      ...expected,
    })
    expect(listCariAccounts()).toMatchObject([
      { name: 'Gün Gıda', account_type: 'both', balance: { netKurus: 150_025 } },
      { name: 'Ay', account_type: 'supplier', phone: '0532', notes: 'not', balance: { netKurus: -125_013 } },
      { name: 'İstanbul Gıda' },
    ])
    await expect(commitCariImport(token)).rejects.toThrow(t('errSystem.import_token_invalid'))
  })

  it('takes in a supplier called "Total" with his debt, but never what a list adds up', async () => {
    const header = ['Account Name', 'Account Type', 'Opening Balance', 'Notes', 'Dr/Cr']
    const records = [
      ['Ay', '', 0.1],
      ['Total', 'Supplier', -5],
      ['Su', '', 0.2],
    ]
    const totalsIn = async (...rows: SheetValue[][]) =>
      (await previewCariImport(await fileToImport([header, ...rows]))).leftOut.rows.totals
    expect(await totalsIn(...records, ['Total', '', -4.7, 'Balance due'], ['Total', '', 9, 'USD'])).toEqual([5, 6])
    expect(await totalsIn(...records, ['Total', '', 9, '3 accounts', 'Dr'])).toEqual([5])
    expect(await totalsIn(['Ay'], ['Total', 'Supplier'])).toEqual([])
    const byType = [
      ['Customer', 4],
      ['Supplier', -3],
    ]
    expect(await totalsIn(...['Ay', 'Total'].flatMap(name => byType.map(sum => [name, ...sum])))).toEqual([4, 5])
  })

  it.each(['tr', 'en'] as const)(
    'reads what it wrote itself (%s): samples are skipped, accounts are known',
    async language => {
      setLanguage(language)
      setCurrency({ symbol: '€', code: 'EUR' })
      setCompany({ name: 'Yıldız' })
      const template = createToken((await downloadCariTemplate()).filePath)
      createCariAccount({ name: 'Ay', opening_balance_kurus: 500, opening_balance_type: 'credit' })
      const list = createToken((await exportCariListToExcel()).filePath)
      setLanguage('tr')
      expect(await previewCariImport(template)).toEqual({
        totalRows: 2,
        validCount: 0,
        errors: [],
        duplicates: [],
        leftOut: { rows: { samples: [4, 5], totals: [], blank: [] }, columns: [] },
      })
      expect(await previewCariImport(list)).toMatchObject({
        validCount: 0,
        errors: [],
        duplicates: [{ name: 'Ay' }],
        // In a new firm it would be missed: the opening balance alone comes in.
        leftOut: { columns: [expect.stringMatching(/^(Güncel Bakiye|Current Balance)/)] },
      })
    },
  )

  it('creates nothing when it fails halfway', async () => {
    getDatabase().exec(`
      CREATE TEMP TRIGGER failing BEFORE INSERT ON cari_accounts WHEN NEW.name = 'Gün'
      BEGIN SELECT RAISE(ABORT, 'disk full'); END`)
    await expect(commitCariImport(await fileToImport([['Cari Adı'], ['Ay'], ['Gün']]))).rejects.toThrow('disk full')
    expect(listCariAccounts()).toEqual([])
  })

  it('refuses a workbook without rows or without the name column', async () => {
    await expect(previewCariImport(await fileToImport([]))).rejects.toThrow(t('export.err_excel_empty'))
    await expect(previewCariImport(await fileToImport([['Ad']]))).rejects.toThrow(t('export.err_cari_col_missing'))
  })

  it('hands the page a token, never the path', async () => {
    const dialog = vi.spyOn(desktop.dialogs, 'showOpenDialog')
    dialog.mockResolvedValueOnce(null)
    expect(await selectImportFile()).toEqual({ success: false })
    dialog.mockResolvedValueOnce(['/home/user/accounts.xlsx'])
    expect(await selectImportFile()).toEqual({ success: true, token: expect.stringMatching(/^[0-9a-f]{64}$/) })
  })
})

it('writes an opening balance that the account is owed below zero, in the list and among the movements', async () => {
  const { id } = createCariAccount({ name: 'Ay', opening_balance_kurus: 500, opening_balance_type: 'credit' })
  const amountsIn = async ({ filePath }: { filePath: string }) => {
    const [sheet] = await readWorkbook(filePath)
    return sheet!.rows.find(row => row.includes('Ay'))!.filter(cell => typeof cell === 'number')
  }
  expect(await amountsIn(await exportCariListToExcel())).toEqual([-5, -5])
  expect(await amountsIn(await exportCariTransactionsToExcel(id, {}))).toEqual([0, 5, -5])
})

describe('workbook of the movements', () => {
  it('lists the live movements of the period with what each does to the balance', async () => {
    const { id } = createCariAccount({ name: 'Ay' })
    const post = (
      transaction_type: 'debt' | 'collection' | 'payment',
      amount_kurus: number,
      transaction_date: string,
    ) => createCariTransaction({ cari_account_id: id, transaction_type, amount_kurus, transaction_date }).id
    post('debt', 1, '2026-05-10')
    post('payment', 12_345, '2026-05-09T10:00')
    post('collection', 500, '2026-05-01')
    cancelCariTransaction(post('debt', 700, '2026-05-02'))
    const { filePath } = await exportCariTransactionsToExcel(id, { date_from: '', date_to: '2026-05-09' })
    expect(path.relative(dataFolder(), filePath)).toMatch(/^exports.cari.cari-hareketleri-.*\.xlsx$/)
    const [sheet] = await readWorkbook(filePath)
    expect(sheet!.rows[2]).toEqual(['Filtre:  - 2026-05-09'])
    expect(sheet!.rows.slice(4)).toEqual([
      ['09.05.2026', 'Ay', 'Ödeme', '', 123.45, 0, 123.45],
      ['01.05.2026', 'Ay', 'Tahsilat', '', 0, 5, -5],
    ])
  })
})
