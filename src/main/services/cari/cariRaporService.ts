import type {
  BalanceReportRow,
  BalanceType,
  CariAccountFilters,
  DueItem,
  DueTrackingReport,
} from '../../../shared/api/cari'
import { statement } from '../../database/db'
import { type TextKey, t } from '../../i18n'
import { addDays, todayLocal } from '../../utils/dateUtils'
import { listRentDues, type RentDueItem } from '../emlak/realEstateService'
import { listCariAccounts } from './cariService'

type OpenDebt = Omit<DueItem, 'daysLeft'>

/** Due dates, compared as text. */
interface DueRange {
  from: string
  before: string
}

const STATUS_KEYS: Record<BalanceType, TextKey> = {
  debt: 'cari.opening_they_owe',
  credit: 'cari.opening_we_owe',
  none: 'cari.no_balance',
}
const UPCOMING_DAYS = 30
const DAY_MS = 86_400_000
const ALL_ROWS = -1

const OPEN_DEBTS = `debt.transaction_type = 'debt' AND debt.is_deleted = 0 AND debt.is_cancelled = 0
  AND debt.amount_kurus > debt.settled_amount_kurus AND debt.due_date >= @from AND debt.due_date < @before`

/** Active accounts, and passive ones that still owe or are owed. */
export function getCariBalanceReport({
  search,
  account_type,
}: Pick<CariAccountFilters, 'search' | 'account_type'> = {}): BalanceReportRow[] {
  return listCariAccounts({ search, account_type })
    .filter(({ is_active, balance }) => is_active || balance.type !== 'none')
    .map(({ id, name, account_type, phone, balance }) => ({
      id,
      name,
      account_type,
      phone,
      debtToUsKurus: balance.type === 'debt' ? balance.amountKurus : 0,
      debtByUsKurus: balance.type === 'credit' ? balance.amountKurus : 0,
      netKurus: balance.netKurus,
      status: t(STATUS_KEYS[balance.type]),
    }))
}

/**
 * Every open receivable with a due date, the nearest first in each section. With `rowsPerSection` the lists hold only
 * their beginnings; counts and totals are always those of the whole.
 */
export function getVadeTakibi(rowsPerSection?: number | null): DueTrackingReport {
  const today = todayLocal()
  const farOff = addDays(today, UPCOMING_DAYS + 1)
  const rents = listRentDues().map(rentAsDebt)

  const readSection = (range: DueRange) => {
    const ownRents = rents.filter(rent => rent.due_date >= range.from && rent.due_date < range.before)
    const debts = sumOpenDebts(range)
    // The sort is stable, so a day's debts stay before its rent months.
    const items = [...listOpenDebts(range, rowsPerSection ?? ALL_ROWS), ...ownRents].sort(byDueDate)
    return {
      items: withDaysLeft(items.slice(0, rowsPerSection ?? items.length), today),
      count: debts.count + ownRents.length,
      kurus: ownRents.reduce((sum, rent) => sum + rent.amount_kurus, debts.kurus),
    }
  }
  const overdue = readSection({ from: '0', before: today })
  const upcoming = readSection({ from: today, before: farOff })
  const future = readSection({ from: farOff, before: '~' })
  return {
    today,
    overdue: overdue.items,
    upcoming: upcoming.items,
    future: future.items,
    counts: { overdue: overdue.count, upcoming: upcoming.count, future: future.count },
    totalOverdueKurus: overdue.kurus,
    totalUpcomingKurus: upcoming.kurus,
    totalFutureKurus: future.kurus,
  }
}

function sumOpenDebts(range: DueRange) {
  return statement<{ count: number; kurus: number }>(`
    SELECT COUNT(*) AS count, COALESCE(SUM(debt.amount_kurus - debt.settled_amount_kurus), 0) AS kurus
    FROM cari_transactions AS debt WHERE ${OPEN_DEBTS}`).get(range)!
}

function listOpenDebts(range: DueRange, limit: number): OpenDebt[] {
  return statement<OpenDebt>(`
    SELECT debt.id, debt.due_date, debt.description,
      debt.amount_kurus - debt.settled_amount_kurus AS amount_kurus,
      debt.amount_kurus - debt.settled_amount_kurus AS remaining_kurus,
      debt.amount_kurus AS original_amount_kurus, debt.settled_amount_kurus,
      account.id AS cari_id, account.name AS cari_name, account.account_type
    FROM cari_transactions AS debt JOIN cari_accounts AS account ON account.id = debt.cari_account_id
    WHERE ${OPEN_DEBTS}
    ORDER BY debt.due_date, debt.id LIMIT @limit`).all({ ...range, limit })
}

function rentAsDebt(rent: RentDueItem): OpenDebt {
  return {
    id: `emlak-${rent.property_id}-${rent.rent_period}`,
    due_date: rent.due_date,
    description: t('errTravel.desc_rent_debt', { title: rent.title, period: rent.rent_period }),
    amount_kurus: rent.remaining_kurus,
    remaining_kurus: rent.remaining_kurus,
    original_amount_kurus: rent.period_total_kurus,
    settled_amount_kurus: rent.paid_kurus,
    cari_id: rent.tenant_cari_account_id,
    cari_name: rent.tenant_cari_name || rent.tenant_name || rent.title,
    account_type: 'customer',
    source: 'emlak_kira',
    property_id: rent.property_id,
  }
}

function byDueDate(one: OpenDebt, other: OpenDebt): number {
  return Number(one.due_date > other.due_date) - Number(one.due_date < other.due_date)
}

/** In place: copying thousands of rows would take half as long as reading them. */
function withDaysLeft(debts: OpenDebt[], today: string): DueItem[] {
  const todayMs = Date.parse(today)
  return debts.map(debt =>
    Object.assign(debt, { daysLeft: Math.ceil((Date.parse(debt.due_date.slice(0, 10)) - todayMs) / DAY_MS) }),
  )
}
