import type { CariName } from '../../../shared/api/cari'
import type { Property } from '../../../shared/api/emlak'
import { isTenantChange } from '../../../shared/tenantChange'
import { api } from '../../api'
import { t } from '../../i18n'
import { formatCurrency } from '../../utils/money'
import type { PropertyFormValues } from './propertyFormState'

/** What to ask before a save after which nobody follows up unpaid months; null when there is nothing to ask. */
export async function findExitWarning(stored: Property, values: PropertyFormValues, accounts: readonly CariName[]) {
  const ending = leaseEnding(stored, values, accounts)
  // The save itself treats the months rightly, so a failed look at them doesn't stop it.
  const unpaid = ending && (await api.emlak.rents.exitUnpaid(stored.id).catch(() => null))
  if (!ending || !unpaid?.count) return null
  const title = t('emlak.exit_unpaid_title')
  if (ending === 'renewal') {
    const count = unpaid.months.filter(month => month < values.lease_start_date.slice(0, 7)).length
    if (count === 0) return null
    return { title, message: t('emlak.renewal_unpaid_message', { count }), confirmText: t('common.yes') }
  }
  const figures = { count: unpaid.count, amount: formatCurrency(unpaid.total_kurus) }
  return {
    title,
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
  if (isChange) return 'switch'
  return values.lease_start_date > (stored.lease_start_date ?? '') ? 'renewal' : null
}
