import type { CariTransaction } from '../../../../shared/api/cari'
import type { LastCommission, Property } from '../../../../shared/api/emlak'
import { statement } from '../../../database/db'
import { todayLocal } from '../../../utils/dateUtils'
import { getCariTransaction } from '../../cari/cariService'
import { cancelDebt, findLiveDebt, keepDebt } from '../../recordMoney/keepDebt'
import { storePeriod } from '../rent/periodRows'

/**
 * A property has one commission, so an account that pays for the next deal too pays a raised one. Once another account
 * pays, the former one owes again what it did when its tenant left, and what it has paid counts for nobody else. That is
 * why each deal, when the next one begins, is kept beside the rent months, with its commission and its debt.
 */
interface EndedDeal {
  /** Stands in a month's place: "komisyon 123/1" ended after the cash book's entry 123, and one had ended before it. */
  period: string
  endedAt: string
  totalKurus: number
  /** As it was then, also when a raised one has replaced it; none without an account. */
  debt: CariTransaction | undefined
  payerId: number | null
}

const PREFIX = 'komisyon '

type Payer = Pick<Property, 'id' | 'commission_cari_account_id'>

/** What this account has paid since another one's last deal. */
export function sumCommissionPaid({ id, commission_cari_account_id: payerId }: Payer): number {
  const lastOfAnother = listEndedDeals(id).find(deal => deal.payerId !== payerId)
  return sumReceiptsSince(lastOfAnother, id)
}

export function sumPaidForPresentDeal(id: number): number {
  return sumReceiptsSince(listEndedDeals(id)[0], id)
}

/** The local day on which the last deal ended or, before the first end, the property was entered. */
export function firstDayOfPresentDeal({ id, created_at }: Property): string {
  return todayLocal(new Date(listEndedDeals(id)[0]?.endedAt ?? created_at))
}

export function findLastCommission(id: number): LastCommission | null {
  const [deal] = listEndedDeals(id)
  if (!deal) return null
  return {
    cari_account_id: deal.payerId,
    total_kurus: deal.totalKurus,
    paid_kurus: sumCommissionPaid({ id, commission_cari_account_id: deal.payerId }),
  }
}

/** To be called with the property as it was before the next deal; also before its first, whose day the row tells. */
export function endDeal(property: Property): void {
  const { id, commission_kurus: totalKurus, commission_cari_transaction_id: debtId } = property
  const { entry } = statement<{ entry: number }>('SELECT COALESCE(MAX(id), 0) AS entry FROM cash_transactions').get()!
  storePeriod(id, `${PREFIX}${entry}/${listEndedDeals(id).length}`, { totalKurus, debtId })
}

/**
 * The last deal's payer owes again what he did then, unless he pays for the present one too. Answers the debt whose place
 * the present commission's takes.
 */
export function chargeLastPayer(property: Property): number | null {
  const { id, commission_cari_account_id: payerId, commission_cari_transaction_id: debtId } = property
  const [last] = listEndedDeals(id)
  if (!last?.debt) return debtId
  if (last.payerId === payerId) {
    if (last.debt.id !== debtId) cancelDebt(last.debt.id)
    return debtId
  }
  const stillOwesBoth = findLiveDebt(debtId)?.cari_account_id === last.payerId
  if (!stillOwesBoth) return debtId
  const owed = {
    cariId: last.payerId,
    amountKurus: last.totalKurus,
    description: last.debt.description ?? '',
    date: last.debt.transaction_date,
  }
  const ownDebtId = keepDebt(debtId, owed, { followsDates: false })
  storePeriod(id, last.period, { totalKurus: last.totalKurus, debtId: ownDebtId })
  return null
}

/** Newest first. */
function listEndedDeals(propertyId: number): EndedDeal[] {
  const rows = statement<Pick<EndedDeal, 'period' | 'endedAt' | 'totalKurus'> & { debtId: number | null }>(`
    SELECT rent_period AS period, created_at AS endedAt, period_total_kurus AS totalKurus, cari_transaction_id AS debtId
    FROM real_estate_rent_periods WHERE property_id = ? AND rent_period LIKE '${PREFIX}%' ORDER BY id DESC`)
  return rows.all(propertyId).map(({ debtId, ...deal }) => {
    const debt = debtId ? getCariTransaction(debtId) : undefined
    return { ...deal, debt, payerId: debt?.cari_account_id ?? null }
  })
}

/**
 * Entries are told apart by their ids, since a clock may be set back. The plus keeps the search on the property's index,
 * away from the one that holds half the cash book.
 */
function sumReceiptsSince(deal: EndedDeal | undefined, propertyId: number): number {
  const entryBefore = deal ? Number.parseInt(deal.period.slice(PREFIX.length), 10) : 0
  return statement<{ kurus: number }>(`
    SELECT COALESCE(SUM(amount_kurus), 0) AS kurus FROM cash_transactions
    WHERE property_id = ? AND id > ? AND category = 'emlak_komisyon' AND +transaction_type = 'income'
      AND is_deleted = 0 AND is_cancelled = 0`).get(propertyId, entryBefore)!.kurus
}
