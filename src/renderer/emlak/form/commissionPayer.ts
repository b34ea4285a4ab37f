import type { CariName } from '../../../shared/api/cari'
import type { PropertyRecord } from '../../../shared/api/emlak'
import type { PropertyFormValues } from './propertyFormState'
import { leaseEnding } from './rentWarning'

export interface CommissionPayer {
  /** As text, empty for none. */
  id: string
  collectedKurus: number
  /** Something was collected for this deal, so its payer stays. The next tenant's or buyer's may be another account. */
  isFixed: boolean
}

/** Who is to pay the commission if the form is saved as it stands, and what counts as collected from him. */
export function commissionPayer(
  values: PropertyFormValues,
  stored: PropertyRecord | undefined,
  accounts: readonly CariName[],
): CommissionPayer {
  const id = values.commission_cari_account_id
  if (!stored) return { id, collectedKurus: 0, isFixed: false }
  const isNextDeal =
    values.transaction_status !== stored.transaction_status || leaseEnding(stored, values, accounts) === 'switch'
  const present = { cari_account_id: stored.commission_cari_account_id, paid_kurus: stored.commission_paid_kurus }
  if (stored.is_commission_payer_fixed && !isNextDeal) {
    return { id: String(present.cari_account_id ?? ''), collectedKurus: present.paid_kurus, isFixed: true }
  }
  // What an account has paid counts until another one's deal has ended.
  const known = isNextDeal ? [present] : [present, stored.last_commission]
  const chosen = known.find(payer => payer?.cari_account_id === (Number(id) || null))
  return { id, collectedKurus: chosen?.paid_kurus ?? 0, isFixed: false }
}
