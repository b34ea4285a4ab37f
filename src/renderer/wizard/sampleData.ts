import type { CariAccountInput } from '../../shared/api/cari'
import type { ProductInput } from '../../shared/api/stok'
import { api } from '../api'
import { type TextKey, t } from '../i18n'
import { todayStr } from '../utils/dates'

type Sample<Input> = Omit<Input, 'name'> & { name: TextKey }

const SAMPLE_ACCOUNTS: Sample<CariAccountInput>[] = [
  { name: 'setupWizard.sample_cari_customer', account_type: 'customer', phone: '05001112233' },
  { name: 'setupWizard.sample_cari_supplier', account_type: 'supplier', phone: '05004445566' },
  { name: 'setupWizard.sample_cari_both', account_type: 'both', phone: '05007778899' },
]

const SAMPLE_PRODUCTS: Sample<ProductInput>[] = [
  {
    name: 'setupWizard.sample_product_1',
    sku: 'ORN-001',
    unit: 'adet',
    purchase_price_kurus: 10000,
    sale_price_kurus: 15000,
  },
  {
    name: 'setupWizard.sample_product_2',
    sku: 'ORN-002',
    unit: 'adet',
    purchase_price_kurus: 25000,
    sale_price_kurus: 34000,
  },
  {
    name: 'setupWizard.sample_product_3',
    sku: 'ORN-003',
    unit: 'kg',
    purchase_price_kurus: 4500,
    sale_price_kurus: 6900,
  },
  {
    name: 'setupWizard.sample_product_4',
    sku: 'ORN-004',
    unit: 'adet',
    purchase_price_kurus: 120000,
    sale_price_kurus: 159000,
  },
  {
    name: 'setupWizard.sample_product_5',
    sku: 'ORN-005',
    unit: 'paket',
    purchase_price_kurus: 7500,
    sale_price_kurus: 9900,
  },
]

const SAMPLE_ENTRY_COUNT = 10

/** Records to try the program with, in the language of the moment. One that is refused must not stop the setup. */
export async function addSampleData(cashAccountId: number | null): Promise<void> {
  const notes = t('setupWizard.sample_marker')
  for (const account of SAMPLE_ACCOUNTS) {
    await tryQuietly(api.cari.create({ ...account, name: t(account.name), notes }))
  }
  for (const product of SAMPLE_PRODUCTS) {
    await tryQuietly(api.stok.products.create({ ...product, name: t(product.name), notes }))
  }
  for (let index = 0; index < SAMPLE_ENTRY_COUNT; index++) {
    const isIncome = index % 2 === 0
    const n = Math.floor(index / 2) + 1
    await tryQuietly(
      api.kasa.create({
        transaction_type: isIncome ? 'income' : 'expense',
        amount_kurus: (index + 1) * 5000,
        description: t(isIncome ? 'setupWizard.sample_tx_income' : 'setupWizard.sample_tx_expense', { n }),
        transaction_date: todayStr(),
        payment_type: 'cash',
        ...(cashAccountId !== null && { cash_account_id: cashAccountId }),
      }),
    )
  }
}

async function tryQuietly(request: Promise<unknown>): Promise<void> {
  await request.catch(() => {})
}
