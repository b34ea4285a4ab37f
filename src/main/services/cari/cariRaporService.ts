import type {
  BalanceReportRow,
  BalanceType,
  CariAccountFilters,
  DueItem,
  DueSection,
  DueTrackingReport,
} from '../../../shared/api/cari'
import { statement } from '../../database/db'
import { type TextKey, t } from '../../i18n'
import { todayLocal } from '../../utils/dateUtils'
import { listRentDues, type RentDueItem } from '../emlak/realEstateService'
import { listCariAccounts } from './cariService'

type OpenDebt = Omit<DueItem, 'daysLeft'>

const STATUS_KEYS: Record<BalanceType, TextKey> = {
  debt: 'cari.opening_they_owe',
  credit: 'cari.opening_we_owe',
  none: 'cari.no_balance',
}
const UPCOMING_DAYS = 30
const DAY_MS = 86_400_000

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

/** Every open receivable with a due date, the nearest first in each section. */
export function getVadeTakibi(): DueTrackingReport {
  const today = todayLocal()
  const sections: Record<DueSection, DueItem[]> = { overdue: [], upcoming: [], future: [] }
  // The sort is stable, so a day's debts stay before its rent months.
  const debts = [...listOpenDebts(), ...listRentDues().map(rentAsDebt)].sort(byDueDate)
  for (const debt of debts) {
    const daysLeft = Math.ceil((Date.parse(debt.due_date.slice(0, 10)) - Date.parse(today)) / DAY_MS)
    sections[sectionOf(daysLeft)].push({ ...debt, daysLeft })
  }
  return {
    today,
    ...sections,
    totalOverdueKurus: sumOf(sections.overdue),
    totalUpcomingKurus: sumOf(sections.upcoming),
    totalFutureKurus: sumOf(sections.future),
  }
}

function listOpenDebts(): OpenDebt[] {
  return statement<OpenDebt>(`
    SELECT debt.id, debt.due_date, debt.description,
      debt.amount_kurus - debt.settled_amount_kurus AS amount_kurus,
      debt.amount_kurus - debt.settled_amount_kurus AS remaining_kurus,
      debt.amount_kurus AS original_amount_kurus, debt.settled_amount_kurus,
      account.id AS cari_id, account.name AS cari_name, account.account_type
    FROM cari_transactions AS debt JOIN cari_accounts AS account ON account.id = debt.cari_account_id
    WHERE debt.transaction_type = 'debt' AND debt.due_date > '' AND debt.is_deleted = 0 AND debt.is_cancelled = 0
      AND debt.amount_kurus > debt.settled_amount_kurus
    ORDER BY debt.due_date, debt.id`).all()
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

function sectionOf(daysLeft: number): DueSection {
  if (daysLeft < 0) return 'overdue'
  return daysLeft <= UPCOMING_DAYS ? 'upcoming' : 'future'
}

function sumOf(items: readonly DueItem[]): number {
  return items.reduce((sum, item) => sum + item.amount_kurus, 0)
}
