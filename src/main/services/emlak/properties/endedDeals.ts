import type { CariTransaction } from '../../../../shared/api/cari'
import type { LastCommission, Property } from '../../../../shared/api/emlak'
import { statement } from '../../../database/db'
import { getCariTransaction } from '../../cari/cariService'
import { cancelDebt, findLiveDebt, keepDebt } from '../../recordMoney/keepDebt'
import { storePeriod } from '../rent/periodRows'

/**
 * A property has one commission, so an account that pays for the next deal too pays a raised one. Once another account
 * pays, the former one owes again what it did when its tenant left, and what it has paid counts for nobody else. That is
 * why a deal that ends is kept beside the rent months, with its commission and its debt. Its name tells the last entry
 * that the cash book had then (ids go on where a clock may be set back) and how many ended before it: "komisyon 123/1".
 */
const PREFIX = 'komisyon '
const ENDED_DEALS = `
  real_estate_rent_periods AS deal LEFT JOIN cari_transactions AS debt ON debt.id = deal.cari_transaction_id
  WHERE deal.property_id = @id AND deal.rent_period LIKE '${PREFIX}%'`
const LAST_ENTRY = `SELECT COALESCE(MAX(CAST(substr(deal.rent_period, ${PREFIX.length + 1}) AS INTEGER)), 0)`

type Payer = Pick<Property, 'id' | 'commission_cari_account_id'>

/** What this account has paid since another one's last deal. */
export function sumCommissionPaid(payer: Payer): number {
  const ofOthers = 'debt.cari_account_id IS NOT @commission_cari_account_id'
  return readReceipts(payer, `${LAST_ENTRY} FROM ${ENDED_DEALS} AND ${ofOthers}`).kurus
}

export function readReceiptsOfPresentDeal(property: Payer): Receipts {
  return readReceipts(property, `${LAST_ENTRY} FROM ${ENDED_DEALS}`)
}

interface Receipts {
  kurus: number
  firstDate: string | null
}

export function findLastCommission(id: number): LastCommission | null {
  const deal = findLastDeal(id)
  if (!deal) return null
  const accountId = deal.debt?.cari_account_id ?? null
  return {
    cari_account_id: accountId,
    total_kurus: deal.totalKurus,
    paid_kurus: sumCommissionPaid({ id, commission_cari_account_id: accountId }),
  }
}

/** The plus keeps the search on the property's index, away from the one that holds half the cash book. */
function readReceipts(property: Payer, entryBefore: string): Receipts {
  return statement<Receipts>(`
    SELECT COALESCE(SUM(amount_kurus), 0) AS kurus, MIN(transaction_date) AS firstDate FROM cash_transactions
    WHERE property_id = @id AND category = 'emlak_komisyon' AND +transaction_type = 'income'
      AND is_deleted = 0 AND is_cancelled = 0 AND id > (${entryBefore})`).get(property)!
}

/** To be called with the property as it was before the next deal. */
export function endDeal(property: Property): void {
  const { id, commission_kurus: totalKurus, commission_cari_transaction_id: debtId } = property
  if (!debtId && !findLastDeal(id) && readReceiptsOfPresentDeal(property).kurus === 0) return
  const { name } = statement<{ name: string }>(`
    SELECT COALESCE((SELECT MAX(id) FROM cash_transactions), 0) || '/' || COUNT(*) AS name FROM ${ENDED_DEALS}`).get(
    property,
  )!
  storePeriod(id, PREFIX + name, { totalKurus, debtId })
}

/**
 * Leaves the last deal's payer with what he owed then, or takes it back when he pays for the present deal too. Answers
 * the debt whose place the present commission's takes.
 */
export function partFromLastDeal({ id, ...property }: Property): number | null {
  const debtId = property.commission_cari_transaction_id
  const deal = findLastDeal(id)
  if (!deal?.debt) return debtId
  const { debt, totalKurus } = deal
  const standsAlone = !debt.is_cancelled && debt.id !== debtId
  if (property.commission_cari_account_id === debt.cari_account_id) {
    if (standsAlone) cancelDebt(debt.id)
    return debtId
  }
  if (standsAlone || findLiveDebt(debtId)?.cari_account_id !== debt.cari_account_id) return debtId
  const owed = {
    cariId: debt.cari_account_id,
    amountKurus: totalKurus,
    description: debt.description ?? '',
    date: debt.transaction_date,
  }
  storePeriod(id, deal.period, { totalKurus, debtId: keepDebt(debtId, owed, { followsDates: false }) })
  return null
}

interface EndedDeal {
  period: string
  totalKurus: number
  /** As it was then, also when a raised one has replaced it; none without an account. */
  debt: CariTransaction | undefined
}

function findLastDeal(id: number): EndedDeal | undefined {
  const deal = statement<{ period: string; totalKurus: number; debtId: number | null }>(`
    SELECT deal.rent_period AS period, deal.period_total_kurus AS totalKurus, deal.cari_transaction_id AS debtId
    FROM ${ENDED_DEALS} ORDER BY deal.id DESC LIMIT 1`).get({ id })
  return deal && { ...deal, debt: deal.debtId ? getCariTransaction(deal.debtId) : undefined }
}
