import { beforeEach, describe, expect, test } from 'vitest'
import { api } from '../../../shared/api'
import type { DocumentFilters, DocumentInput, SaleInput, SaleLineInput } from '../../../shared/api/trade'
import { getDatabase } from '../../database/db'
import { setLanguage, t } from '../../i18n'
import { registerAlisIpc, registerSatisIpc } from '../../ipc/tradeIpc'
import { rows } from '../../testing/checks'
import { ask } from '../../testing/ownPage'
import { useTestDatabase } from '../../testing/testDatabase'
import { createCariAccount, createCariTransaction, getOpenCariItems } from '../cari/cariService'
import { softDeleteCheck, updateCheckStatus } from '../cek/checkService'
import { createCashAccount, getDefaultCashAccountId } from '../kasa/cashAccountService'
import { cancelStockMovement, createProduct, getProductStock } from '../stok/stokService'
import { bulkCancelPurchases, cancelPurchase, createPurchase, listPurchases, updatePurchase } from './alisService'
import { bulkCancelSales, cancelSale, createSale, getSaleById, listSales, updateSale } from './satisService'

useTestDatabase()
registerSatisIpc()
registerAlisIpc()

const DAY = '2026-03-07'
let tea: number
let cup: number
let account: number

beforeEach(() => {
  setLanguage('en')
  tea = createProduct({ name: 'Çay', unit: 'kg', opening_stock_milliunit: 10_000 }).id
  cup = createProduct({ name: 'İnce Bardak', unit: 'adet', opening_stock_milliunit: 5_000 }).id
  account = createCariAccount({ name: 'Işık Market', account_type: 'both' }).id
})

const line = (product_id: number, units: number, unit_price_kurus: number, more = {}): SaleLineInput => ({
  product_id,
  quantity_milliunit: units * 1000,
  unit_price_kurus,
  ...more,
})
/** Serves as a sale and as a purchase. */
const input = (more: Partial<SaleInput> = {}) => ({
  sale_date: DAY,
  purchase_date: DAY,
  payment_type: 'cash' as const,
  items: [line(tea, 1, 1000)],
  ...more,
})
const run = (sql: string) => getDatabase().exec(sql)
const cashAccounts = () => rows('SELECT cash_account_id FROM cash_transactions WHERE NOT is_cancelled').flat()
const liveMoney = () =>
  rows(`
    SELECT transaction_type, amount_kurus, transaction_date, description FROM cash_transactions WHERE NOT is_cancelled
    UNION ALL
    SELECT transaction_type, amount_kurus, transaction_date, description FROM cari_transactions WHERE NOT is_cancelled
    UNION ALL SELECT check_type, amount_kurus, due_date, source_type FROM checks WHERE NOT is_deleted`)
const everyRow = () =>
  rows(`SELECT name FROM sqlite_master WHERE type = 'table'`).map(name => rows(`SELECT * FROM ${name}`))

function expectRefusal(action: () => unknown, message: string): void {
  const before = everyRow()
  expect(action).toThrow(message)
  expect(everyRow()).toEqual(before)
}

function payTabLine(saleId: number, status: 'open' | 'closed'): void {
  run(`
    INSERT INTO open_tabs (table_no, status, opened_at, created_at, updated_at) VALUES ('1', '${status}', '', '', '');
    INSERT INTO open_tab_items (open_tab_id, product_id, quantity_milliunit, unit_price_kurus, paid_sale_id, created_at,
      updated_at) VALUES (last_insert_rowid(), ${tea}, 1000, 11000, ${saleId}, '', '')`)
}

describe.each([
  { kind: 'satis', no: 'SAT-000001', create: createSale, update: updateSale, cancel: cancelSale, sign: -1 },
  { kind: 'alis', no: 'ALS-000001', create: createPurchase, update: updatePurchase, cancel: cancelPurchase, sign: 1 },
] as const)('$kind', ({ kind, no, create, update, cancel, sign }) => {
  const isSale = kind === 'satis'
  const text = `${isSale ? 'Sale' : 'Purchase'}: ${no}`
  const moneyOf = (amountKurus: number) => ({
    card: [isSale ? 'income' : 'expense', amountKurus, DAY, text],
    cari: [isSale ? 'debt' : 'credit', amountKurus, DAY, text],
    cek: [isSale ? 'received' : 'issued', amountKurus, DAY, isSale ? 'sale' : 'purchase'],
  })

  test('rounds each line and its VAT, and moves the stock', async () => {
    const items = [line(tea, 2.5, 1999, { vat_rate: 20 }), line(cup, 1.5, 333, { vat_rate: 12.5 })]
    expect(await ask(api[kind].create, input({ items }))).toMatchObject({
      [isSale ? 'sale_no' : 'purchase_no']: no,
      subtotal_kurus: 5498,
      vat_total_kurus: 1063,
      total_kurus: 6561,
      items: [
        { product_name: 'Çay', unit: 'kg', line_total_kurus: 4998, vat_rate: 20, vat_amount_kurus: 1000 },
        { unit: 'adet', line_total_kurus: 500, vat_rate: 12.5, vat_amount_kurus: 63 },
      ],
    })
    expect(rows(`SELECT DISTINCT source_type, movement_date, description FROM stock_movements WHERE id > 2`)).toEqual([
      [kind, DAY, text],
    ])
    expect([getProductStock(tea), getProductStock(cup)]).toEqual([10_000 + sign * 2500, 5000 + sign * 1500])
  })

  test('has one money record through every change of payment type, and none once cancelled', () => {
    const { id } = create(input({ cari_account_id: account }))
    for (const payment_type of ['cari', 'cek', 'card', 'cek', 'cari'] as const) {
      const edited = update(id, input({ payment_type, cari_account_id: account, items: [line(cup, 2, 700)] }))
      expect(liveMoney()).toEqual([moneyOf(1400)[payment_type]])
      const links = [edited.related_cash_transaction_id, edited.related_cari_transaction_id, edited.related_check_id]
      expect(links.filter(Boolean)).toHaveLength(1)
    }
    expect([getProductStock(tea), getProductStock(cup)]).toEqual([10_000, 5000 + sign * 2000])

    cancel(id)
    expect([liveMoney(), getProductStock(cup)]).toEqual([[], 5000])
    const cancelled = everyRow()
    expect(cancel(id)).toEqual({ success: true })
    expect(everyRow()).toEqual(cancelled)
    expectRefusal(() => update(id, input()), 'cannot be edited')
  })

  test('a refusal, even at the last line or in the money record, leaves no row and uses up no number', () => {
    const refusals: [object, string][] = [
      [{ sale_date: '', purchase_date: '' }, 'Date cannot be empty.'],
      [{ sale_date: '2026-02-30', purchase_date: '2026-02-30' }, 'valid calendar date'],
      [{ payment_type: 'barter' }, 'Invalid payment type.'],
      [{ payment_type: 'cari' }, 'Please select an account.'],
      [{ cari_account_id: 99 }, 'Account not found.'],
      [{ items: [] }, 'Please select a product.'],
      [{ items: [line(tea, 1, 1), null] }, 'Please select a product.'],
      [{ items: [line(tea, 0, 1)] }, 'Amount is not valid.'],
      [{ items: [line(tea, 1, -1)] }, 'Amount is not valid.'],
      [{ items: [line(tea, 2, Number.MAX_SAFE_INTEGER)] }, 'Amount is not valid.'],
      [{ items: [line(tea, 1, 1), line(tea, 8_690_000_000_012, 0)] }, 'Amount is not valid.'],
      [{ items: [line(tea, 1, 1), line(99, 1, 1)] }, 'Product not found.'],
      [{ payment_type: 'cek', check_due_date: '2026-13-01' }, 'Dates must be valid calendar dates.'],
      isSale
        ? [{ items: [line(cup, 3, 1), line(cup, 3, 1)] }, 'Not enough stock for "İnce Bardak".']
        : [{ items: [line(cup, 3, 0)] }, 'Amount must be a valid number.'],
    ]
    for (const [more, message] of refusals) expectRefusal(() => create(input(more)), message)
    const { id } = create(input())
    expect(id).toBe(1)
    for (const [more, message] of refusals) expectRefusal(() => update(id, input(more)), message)
  })

  test('a settled cheque outlives an edit that leaves it alone, and its cash goes with a cancel', () => {
    const byCheck = (more: Partial<DocumentInput> = {}) => input({ payment_type: 'cek', check_drawer: 'Ali', ...more })
    const { id, related_check_id } = create(byCheck())
    updateCheckStatus(related_check_id!, 'cleared')
    const money = liveMoney()

    const edited = update(id, byCheck({ description: 'Late', items: [line(cup, 2, 500)] }))
    expect(edited).toMatchObject({ related_check_id, check_status: 'cleared', description: 'Late' })
    expect(liveMoney()).toEqual(money)
    expectRefusal(() => update(id, byCheck({ items: [line(tea, 1, 1001)] })), t('errCore.cek_cleared_edit_locked'))
    cancel(id)
    expect(liveMoney()).toEqual([])
  })

  test('a cheque deleted in the register is written anew by an edit', () => {
    const { id, related_check_id } = create(input({ payment_type: 'cek' }))
    softDeleteCheck(related_check_id!)
    update(id, input({ payment_type: 'cek' }))
    expect(liveMoney()).toEqual([moneyOf(1000).cek])
  })

  test.each([
    [{ description: 'Changed' }, DAY],
    [{ sale_date: '2026-03-08', purchase_date: '2026-03-08' }, '2026-04-01'],
  ])('an edit to %j leaves what was paid on the document and a later item of %s open', (change, transaction_date) => {
    const onAccount = input({ payment_type: 'cari', cari_account_id: account })
    const { id } = create(onAccount)
    const post = (transaction_type: 'debt' | 'credit' | 'collection' | 'payment', amount_kurus: number) =>
      createCariTransaction({
        cari_account_id: account,
        transaction_type,
        amount_kurus,
        transaction_date,
      })
    const later = post(isSale ? 'debt' : 'credit', 500)
    post(isSale ? 'collection' : 'payment', 1000)
    update(id, { ...onAccount, ...change })
    expect(getOpenCariItems(account, isSale ? 'receivable' : 'payable')).toMatchObject([
      { id: later.id, remaining_kurus: 500 },
    ])
    const { sale_date = DAY, description = text }: Partial<SaleInput> = change
    expect(liveMoney()).toContainEqual([isSale ? 'debt' : 'credit', 1000, sale_date, description])
  })

  test('an edit moves the money to the cash account that it names; without one, only a sale is routed anew', () => {
    const till = createCashAccount({ name: 'Till', account_type: 'kasa' }).id
    const bank = createCashAccount({ name: 'Bank', account_type: 'banka' }).id
    const { id } = create(input({ cash_account_id: till }))
    update(id, input())
    expect(cashAccounts()).toEqual([till])
    update(id, input({ payment_type: 'transfer' }))
    expect(cashAccounts()).toEqual([isSale ? bank : till])
    update(id, input({ payment_type: 'transfer', cash_account_id: getDefaultCashAccountId() }))
    expect(cashAccounts()).toEqual([getDefaultCashAccountId()])
    cancel(id)
    create(input({ payment_type: 'transfer' }))
    expect(cashAccounts()).toEqual([isSale ? bank : getDefaultCashAccountId()])
  })

  test('a movement of an older file that was cancelled by hand stops neither an edit nor a cancel', () => {
    const documents = [create(input()), create(input())]
    run('UPDATE stock_movements SET source_type = NULL')
    for (const { items } of documents) cancelStockMovement(items[0]!.related_stock_movement_id!)
    update(documents[0]!.id, input())
    cancel(documents[1]!.id)
    expect(getProductStock(tea)).toBe(10_000 + sign * 1000)
  })

  test('a service moves stock only when it is bought', () => {
    run(`UPDATE products SET is_service = 1 WHERE id = ${tea}`)
    create(input({ items: [line(tea, 50, 100)] }))
    expect(getProductStock(tea)).toBe(isSale ? 10_000 : 60_000)
  })

  test('the list filters, sorts and pages', async () => {
    const on = (date: string, more: Partial<SaleInput> = {}) =>
      create({ ...input(more), sale_date: date, purchase_date: date })
    on('2026-03-07T18:30', { cari_account_id: account, items: [line(tea, 2.5, 100), line(cup, 3, 100)] })
    on('2026-03-01', { payment_type: 'card', items: [line(cup, 1, 100)] })
    update(2, { ...input({ payment_type: 'card' }), sale_date: '2026-03-01', purchase_date: '2026-03-01' })
    cancel(on('2026-03-08').id)

    const list = isSale ? listSales : listPurchases
    const cases: [DocumentFilters, number[]][] = [
      [{ status: 'all' }, [3, 1, 2]],
      [{ status: 'active' }, [1, 2]],
      [{ status: 'cancelled' }, [3]],
      [{ payment_type: 'card' }, [2]],
      [{ date_from: '2026-03-07T23:00', date_to: '2026-03-07' }, [1]],
      [{ search: 'ışık' }, [1]],
      [{ search: 'ince' }, [1]],
      [{ search: `${no.slice(0, 4).toLowerCase()}000003` }, [3]],
      [{ search: '%' }, []],
    ]
    for (const [filters, ids] of cases) expect([filters, list(filters).map(row => row.id)]).toEqual([filters, ids])
    expect(await ask(api[kind].list, {}, { offset: 1, limit: 1, isOldestFirst: true })).toMatchObject({
      total: 3,
      rows: [{ id: 1, cari_account_name: 'Işık Market', product_names: 'Çay::2500::kg;;İnce Bardak::3000::adet' }],
    })
    const found = await ask(api[kind].list, { search: 'çay' }, { offset: 1, limit: 2, isOldestFirst: true })
    expect(found).toMatchObject({ total: 3, rows: [{ id: 1 }, { id: 3 }] })
    await expect(ask(api[kind].list, { payment_type: 'x' }, {})).rejects.toThrow('Invalid payment type.')
  })
})

describe('a sale', () => {
  const dish = () => line(tea, 1, 11_000, { vat_rate: 10 })
  const fromTab = { vatInclusive: true, allowNegativeStock: true }

  test('of a tab takes the VAT out of its prices and posts only what was not prepaid, on the closing day', () => {
    const items = [dish(), line(cup, 6, 5000, { vat_rate: 20, discount_kurus: 30_000, is_comp: true })]
    const data = input({ payment_type: 'cari', cari_account_id: account, items })
    const { id } = createSale(data, { ...fromTab, prepaid_kurus: 3000, settle_date: '2026-03-09' })
    payTabLine(id, 'closed')
    expect(getSaleById(id)).toMatchObject({
      subtotal_kurus: 10_000,
      vat_total_kurus: 1000,
      total_kurus: 11_000,
      from_tab: 1,
      vat_inclusive: true,
      items: [{ line_total_kurus: 10_000 }, { line_total_kurus: 0, vat_amount_kurus: 0, is_comp: 1 }],
    })
    expect(liveMoney()).toEqual([['debt', 8000, '2026-03-09', 'Sale: SAT-000001']])
    expect(rows('SELECT DISTINCT movement_date FROM stock_movements WHERE source_type NOT NULL')).toEqual([[DAY]])
    expect(getProductStock(cup)).toBe(-1000)
    expectRefusal(() => updateSale(id, data), t('errCore.satis_restoran_edit_locked'))
  })

  test('with nothing to pay has no money record', () => {
    for (const prepaid_kurus of [1001, 1.5, -1]) {
      expectRefusal(() => createSale(input(), { prepaid_kurus }), t('errCore.satis_prepaid_invalid'))
    }
    expectRefusal(() => createSale(input({ items: [line(tea, 1, 10, { discount_kurus: 11 })] })), 'not valid')
    createSale(input(), { prepaid_kurus: 1000 })
    updateSale(createSale(input()).id, input({ items: [line(tea, 1, 0)] }))
    expect(liveMoney()).toEqual([])
  })

  test('that is cancelled frees the lines of an open tab only, and still knows its VAT mode', () => {
    const ids = (['open', 'closed'] as const).map(status => {
      const { id } = createSale(input({ items: [dish()] }), fromTab)
      payTabLine(id, status)
      return id
    })
    ids.push(createSale(input({ items: [dish()] })).id)
    expect(bulkCancelSales(ids)).toEqual({ success: true, count: 3 })
    expect(rows('SELECT paid_sale_id FROM open_tab_items')).toEqual([[null], [2]])
    expect(ids.map(id => getSaleById(id)!.vat_inclusive)).toEqual([true, true, false])
  })

  test('with live deposits stops a whole bulk cancel', () => {
    const ids = [createSale(input()).id, createSale(input()).id]
    payTabLine(2, 'closed')
    run(`INSERT INTO open_tab_payments (open_tab_id, amount_kurus, payment_type, sale_id, created_at, updated_at)
      VALUES (1, 100, 'cash', 2, '', '')`)
    expectRefusal(() => bulkCancelSales(ids), t('errCore.satis_cancel_has_tab_payments'))
  })

  test('names what is short, and is edited neither into negative stock nor out of its discounts', () => {
    const tooMany = input({ items: [line(cup, 7, 100)] })
    expectRefusal(() => createSale(tooMany), 'Not enough stock for "İnce Bardak".')
    const { id } = createSale(tooMany, { allowNegativeStock: true })
    expectRefusal(() => updateSale(id, tooMany), 'Not enough stock for "İnce Bardak".')
    updateSale(id, input({ items: [line(cup, 5, 100, { discount_kurus: 1 })] }))
    expectRefusal(() => updateSale(id, input()), t('errCore.satis_discount_edit_locked'))
    expect(updateSale(id, input({ items: [line(cup, 5, 100, { is_comp: false })] })).total_kurus).toBe(500)
  })
})

test('a purchase may not take back what is sold, but may raise a stock that is below zero', () => {
  const cups = (units: number) => input({ items: [line(cup, units, 100)] })
  const ids = [createPurchase(input()).id, createPurchase(cups(10)).id]
  createSale(cups(13))
  const refusal = t('errCore.alis_stock_negative', { name: 'İnce Bardak' })
  expectRefusal(() => bulkCancelPurchases(ids), refusal)
  expectRefusal(() => updatePurchase(2, cups(7)), refusal)
  updatePurchase(2, cups(8))

  createSale(cups(4), { allowNegativeStock: true })
  expectRefusal(() => updatePurchase(2, cups(7)), refusal)
  updatePurchase(2, cups(11))
  expect(getProductStock(cup)).toBe(-1000)
})
