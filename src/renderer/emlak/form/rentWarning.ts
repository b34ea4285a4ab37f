import type { CariName } from '../../../shared/api/cari'
import type { Property } from '../../../shared/api/emlak'
import { sumOf } from '../../../shared/arithmetic'
import { isTenantChange } from '../../../shared/tenantChange'
import { api } from '../../api'
import { t } from '../../i18n'
import { formatCurrency } from '../../utils/money'
import type { PropertyFormValues } from './propertyFormState'

/** What to ask before a save after which nobody follows up unpaid months; null when there is nothing to ask. */
export async function findRentWarning(stored: Property, values: PropertyFormValues, accounts: readonly CariName[]) {
  if (stored.transaction_status !== 'kiralandi') return null
  const ending = leaseEnding(stored, values, accounts)
  return ending ? askAboutEnding(stored, ending) : askAboutDates(stored, values)
}

async function askAboutEnding({ id }: Property, ending: 'exit' | 'switch') {
  // The save itself treats the months rightly, so a failed look at them doesn't stop it.
  const unpaid = await api.emlak.rents.exitUnpaid(id).catch(() => null)
  if (!unpaid?.count) return null
  const figures = { count: unpaid.count, amount: formatCurrency(unpaid.total_kurus) }
  return {
    title: t('emlak.exit_unpaid_title'),
    message: t(`emlak.${ending}_unpaid_message${unpaid.has_cari ? '_cari' : ''}`, figures),
    confirmText: t(`emlak.${ending}_unpaid_confirm`),
  }
}

/** No account takes over the months that new dates leave out. */
async function askAboutDates(stored: Property, { lease_start_date: start, lease_end_date: end }: PropertyFormValues) {
  if (start === (stored.lease_start_date ?? '') && end === (stored.lease_end_date ?? '')) return null
  const isLeftOut = (month: string) => month < start.slice(0, 7) || (end !== '' && month > end.slice(0, 7))
  const dues = (await api.emlak.rents.listDues([stored.id])).filter(due => isLeftOut(due.rent_period))
  if (dues.length === 0) return null
  const amount = formatCurrency(sumOf(dues, due => due.remaining_kurus))
  return {
    title: t('emlak.exit_unpaid_title'),
    message: t('emlak.lease_unpaid_message', { count: dues.length, amount }),
    confirmText: t('common.yes'),
  }
}

/** What ends the lease of a let property. */
export function leaseEnding(stored: Property, values: PropertyFormValues, accounts: readonly CariName[]) {
  if (values.transaction_status !== 'kiralandi') return 'exit'
  const cariId = Number(values.tenant_cari_account_id) || null
  const name = accounts.find(account => account.id === cariId)?.name ?? values.tenant_name
  const isChange = isTenantChange({
    stored: { cariId: stored.tenant_cari_account_id, name: stored.tenant_name },
    saved: { cariId, name },
  })
  return isChange ? 'switch' : null
}
