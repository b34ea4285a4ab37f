import { expect, it } from 'vitest'
import { api } from '../../shared/api'
import type { CashTransaction } from '../../shared/api/kasa'
import { t } from '../i18n'
import { createCariAccount, listCariTransactions } from '../services/cari/cariService'
import { createProduct } from '../services/stok/stokService'
import { createSale } from '../services/trade/satisService'
import { ask } from '../testing/ownPage'
import { useTestDatabase } from '../testing/testDatabase'
import { registerKasaIpc } from './kasaIpc'

useTestDatabase()
registerKasaIpc()

const INCOME = { transaction_type: 'income', amount_kurus: 500, transaction_date: '2026-05-01' } as const

it('posts a linked entry to its account', async () => {
  const { id } = createCariAccount({ name: 'Ay' })
  const entry = (await ask(api.kasa.createLinked, { ...INCOME, cari_account_id: id })) as CashTransaction
  expect(listCariTransactions(id)).toMatchObject([
    { id: entry.related_cari_transaction_id, transaction_type: 'collection', amount_kurus: 500 },
  ])
})

it('keeps the user away from what other records own', async () => {
  const rent = { ...INCOME, category: 'emlak_kira', cari_account_id: createCariAccount({ name: 'Ay' }).id }
  const useRealEstate = t('errCore.kasa_emlak_category_use_emlak')
  await expect(ask(api.kasa.create, rent)).rejects.toThrow(useRealEstate)
  await expect(ask(api.kasa.createLinked, rent)).rejects.toThrow(useRealEstate)

  const items = [
    { product_id: createProduct({ name: 'Çay', unit: 'adet' }).id, quantity_milliunit: 1000, unit_price_kurus: 500 },
  ]
  const sale = createSale({ sale_date: '2026-05-01', payment_type: 'cash', items }, { allowNegativeStock: true })
  const id = sale.related_cash_transaction_id
  await expect(ask(api.kasa.update, id, INCOME)).rejects.toThrow(sale.sale_no!)
  await expect(ask(api.kasa.cancel, id)).rejects.toThrow(sale.sale_no!)
  await expect(ask(api.kasa.bulkCancel, [id])).rejects.toThrow(sale.sale_no!)
})
