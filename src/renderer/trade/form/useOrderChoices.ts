import type { CashAccount } from '../../../shared/api/kasa'
import type { ProductChoice } from '../../../shared/api/stok'
import { api } from '../../api'
import { useT } from '../../i18n'
import { useCariNames } from '../../kit/useCariNames'
import { useRequest } from '../../kit/useRequest'
import { useVatSettings, type VatSettings } from '../../kit/useVatSettings'

export interface OrderChoices {
  products: readonly ProductChoice[]
  cashAccounts: readonly CashAccount[]
  vat: VatSettings
  /** Why there are no products. */
  productsError: string
  /** The first of these readings that failed. */
  error: string
}

const NONE = [] as const

/** What a form offers. Undefined until all of it has answered: a line made sooner would carry the wrong VAT. */
export function useOrderChoices(): OrderChoices | undefined {
  const t = useT()
  const products = useRequest(api.stok.products.listChoices, [], 'stok.load_error')
  const cashAccounts = useRequest(api.kasa.accounts.list, [], 'components.cash_accounts_load_error')
  const accountsError = useCariNames().hasFailed ? t('cari.load_error') : ''
  const vat = useVatSettings()
  if (products.isLoading || cashAccounts.isLoading || !vat) return undefined
  return {
    products: products.data ?? NONE,
    cashAccounts: cashAccounts.data ?? NONE,
    vat,
    productsError: products.error,
    error: vat.error || products.error || cashAccounts.error || accountsError,
  }
}
