import type { CariName } from '../../../shared/api/cari'
import type { Property } from '../../../shared/api/emlak'
import { isTenantChange } from '../../../shared/tenantChange'
import { api } from '../../api'
import { t } from '../../i18n'
import { formatCurrency } from '../../utils/money'
import type { PropertyFormValues } from './propertyFormState'

/** What to ask before a save that ends a lease with unpaid months; null when there is nothing to ask. */
export async function findExitWarning(stored: Property, values: PropertyFormValues, accounts: readonly CariName[]) {
  const ending = leaseEnding(stored, values, accounts)
  // The save itself treats the months rightly, so a failed look at them doesn't stop it.
  const unpaid = ending && (await api.emlak.rents.exitUnpaid(stored.id).catch(() => null))
  if (!ending || !unpaid?.count) return null
  const figures = { count: unpaid.count, amount: formatCurrency(unpaid.total_kurus) }
  return {
    title: t('emlak.exit_unpaid_title'),
    message: t(`emlak.${ending}_unpaid_message${unpaid.has_cari ? '_cari' : ''}`, figures),
    confirmText: t(`emlak.${ending}_unpaid_confirm`),
  }
}

function leaseEnding(stored: Property, values: PropertyFormValues, accounts: readonly CariName[]) {
  if (stored.transaction_status !== 'kiralandi') return null
  if (values.transaction_status !== 'kiralandi') return 'exit'
  const cariId = Number(values.tenant_cari_account_id) || null
  const name = accounts.find(account => account.id === cariId)?.name ?? values.tenant_name
  const isChange = isTenantChange({
    stored: { cariId: stored.tenant_cari_account_id, name: stored.tenant_name },
    saved: { cariId, name },
  })
  return isChange ? 'switch' : null
}
