import { describe, expect, it } from 'vitest'
import { setLanguage, t } from '../../i18n'
import { createToken } from '../../ipc/importTokenStore'
import { fileToImport } from '../../testing/fileToImport'
import { useTestDatabase } from '../../testing/testDatabase'
import { readWorkbook, type SheetCell } from '../workbook/xlsxHelpers'
import { createCashAccount } from './cashAccountService'
import { cancelCashTransaction, createCashTransaction, getCashBalance, listCashTransactions } from './cashService'
import {
  commitKasaImport,
  downloadKasaTemplate,
  exportCashTransactionsToExcel,
  previewKasaImport,
} from './kasaExportService'

useTestDatabase()

const HEADER = ['Date', 'Transaction Type', 'Category', 'Description', 'Amount', 'Payment Type']

const fileOf = (rows: SheetCell[][], header: SheetCell[] = HEADER) =>
  fileToImport([['A note of our own'], [], header, ...rows])

const stored = () =>
  listCashTransactions()
    .sort((a, b) => a.id - b.id)
    .map(row => [row.transaction_date, row.transaction_type, row.amount_kurus, row.category, row.payment_type])

describe('an import', () => {
  it('reads either language and books each row where its money goes', async () => {
    setLanguage('tr')
    const terminal = createCashAccount({ name: 'POS', account_type: 'pos' }).id
    const token = await fileOf(
      [
        ['15.01.2026', 'GELİR', 'Satış', 'Gün sonu', '1.250,50', 'Kredi Kartı'],
        ['15/1/2026', 'expense', 'Çiçek', '', 80.1, 'Havale/EFT'],
        ['2026-1-16 09:30', 'Income', 'Visa Process', 'Vize', '₺1.500', ''],
      ],
      ['Tarih', 'İşlem Türü', 'Kategori', 'Açıklama', 'Tutar', 'Ödeme Türü'],
    )
    expect(await commitKasaImport(token)).toMatchObject({ created: 3, skipped: 0, errorCount: 0 })
    expect(stored()).toEqual([
      ['2026-01-15', 'income', 125_050, 'sale', 'card'],
      ['2026-01-15', 'expense', 8_010, 'Çiçek', 'transfer'],
      ['2026-01-16', 'income', 150_000, 'visa', null],
    ])
    expect(getCashBalance(terminal).balanceKurus).toBe(125_050)
    expect(getCashBalance().balanceKurus).toBe(125_050 - 8_010 + 150_000)
    await expect(previewKasaImport(token)).rejects.toThrow(t('errSystem.import_token_invalid'))
  })

  it('knows the rows of an earlier import again, in the other language and after a correction', async () => {
    const rows = [
      ['15.01.2026', 'Income', 'Sales', 'Till', 100, 'Cash'],
      ['15.01.2026', 'Income', 'Sales', '', 100, 'Cash'],
    ]
    setLanguage('en')
    const [first, second] = [await fileOf(rows), await fileOf(rows.map(row => row.with(2, 'Rent')))]
    // Both requests are under way before either has written.
    const commits = await Promise.all([commitKasaImport(first), commitKasaImport(first)])
    expect(commits.map(({ created }) => created).sort()).toEqual([0, 2])
    setLanguage('tr')
    expect(await previewKasaImport(second)).toMatchObject({
      validCount: 0,
      duplicates: [
        { row: 4, name: 'Till (Excel içe aktarma)' },
        { row: 5, name: 'Excel içe aktarma' },
      ],
    })
    for (const { id } of listCashTransactions()) cancelCashTransaction(id)
    expect(await previewKasaImport(second)).toMatchObject({ validCount: 2, duplicates: [] })
  })

  it('knows a row again whose blanks were tidied up in the file', async () => {
    const [asTyped, tidied] = ['Water  bill\nMay', 'Water bill May'].map(text => ['15.01.2026', 'Gider', '', text, 100])
    await commitKasaImport(await fileOf([asTyped!]))
    expect(await previewKasaImport(await fileOf([tidied!]))).toMatchObject({ validCount: 0, duplicates: [{ row: 4 }] })
  })

  it('asks about rows that the file itself repeats', async () => {
    setLanguage('en')
    const tea = ['15.01.2026', 'Expense', '', 'Tea', 20, 'Cash']
    const file = () => fileOf([tea, tea, tea.with(5, 'Other')])
    const token = await file()
    expect(await previewKasaImport(token)).toMatchObject({
      totalRows: 3,
      validCount: 2,
      fileDuplicateCount: 1,
      fileDuplicateRows: [5],
    })
    expect(await commitKasaImport(token)).toMatchObject({ created: 2, skipped: 1, skippedFileRepeated: 1 })
    for (const { id } of listCashTransactions()) cancelCashTransaction(id)
    expect(await commitKasaImport(await file(), { includeFileRepeated: true })).toMatchObject({
      created: 3,
      skipped: 0,
    })
  })

  it('says what is wrong with each row and imports the others', async () => {
    setLanguage('en')
    const good = ['15.01.2026', 'Income', '', 'Good', 10, '']
    const wrong: [column: number, value: SheetCell, message: string][] = [
      [0, '31.02.2026', t('export.err_kasa_date_invalid', { value: '31.02.2026' })],
      [0, 46_037, t('export.err_kasa_date_invalid', { value: 46_037 })],
      [1, 'Gift', t('export.err_kasa_type_invalid', { value: 'Gift' })],
      [4, 'ten', t('export.err_kasa_amount_invalid', { value: 'ten' })],
      [4, 0, t('export.err_kasa_amount_invalid', { value: 0 })],
      [4, 1e15, t('export.err_kasa_amount_invalid', { value: 1e15 })],
      [4, -50, t('export.err_kasa_amount_negative', { value: -50 })],
      [2, 'EMLAK_KIRA', t('export.err_kasa_category_emlak', { value: 'EMLAK_KIRA' })],
      [5, 'Barter', t('export.err_kasa_payment_invalid', { value: 'Barter' })],
      [5, 'Çek', t('export.err_kasa_cheque_unsupported')],
    ]
    const token = await fileOf([...wrong.map(([column, value]) => good.with(column, value as string)), good])
    const result = await commitKasaImport(token)
    expect(result.errors).toEqual(wrong.map(([, , message], i) => ({ row: i + 4, message })))
    expect(result).toMatchObject({ created: 1, errorCount: wrong.length })
  })

  it('writes nothing when one row cannot be booked', async () => {
    const token = await fileOf([
      ['15.01.2026', 'Income', '', 'Good', 10, ''],
      ['15.01.2026', 'Income', '', 'Less than a kuruş', 0.001, ''],
    ])
    await expect(commitKasaImport(token)).rejects.toThrow(t('errCore.kasa_amount_number'))
    expect(stored()).toEqual([])
    expect(await previewKasaImport(token)).toMatchObject({ validCount: 2 })
  })

  it.each(['tr', 'en'])('takes nothing from the template as it is (%s)', async language => {
    setLanguage(language)
    const { filePath } = await downloadKasaTemplate()
    expect(await previewKasaImport(createToken(filePath))).toMatchObject({
      totalRows: 1,
      validCount: 0,
      errors: [],
      duplicates: [],
      fileDuplicateCount: 0,
      fileDuplicateRows: [],
      leftOut: { rows: { samples: [4] }, columns: [] },
    })
  })
})

it('exports the live entries of a filter, which are no import file', async () => {
  setLanguage('en')
  const entry = { transaction_type: 'income', amount_kurus: 12_345, transaction_date: '2026-03-10' } as const
  createCashTransaction({ ...entry, category: 'sale', payment_type: 'card', description: 'Till' })
  createCashTransaction({ ...entry, transaction_type: 'expense', transaction_date: '2026-03-11' })
  createCashTransaction({ ...entry, transaction_date: '2026-04-01' })
  cancelCashTransaction(createCashTransaction(entry).id)
  const { filePath } = await exportCashTransactionsToExcel({
    date_from: '2026-03-01',
    date_to: '2026-03-31',
    show_cancelled: true,
  })
  const [sheet] = await readWorkbook(filePath)
  expect(sheet?.rows.slice(2)).toEqual([
    ['Filter: 2026-03-01 - 2026-03-31'],
    ['Date', 'Transaction Type', 'Category', 'Description', 'Income', 'Expense', 'Payment Type', 'Property'],
    ['03/11/2026', 'Expense', '', '', 0, 123.45],
    ['03/10/2026', 'Income', 'Sales', 'Till', 123.45, 0, 'Credit Card'],
  ])
  await expect(previewKasaImport(createToken(filePath))).rejects.toThrow(t('export.err_kasa_cols_missing'))
})
