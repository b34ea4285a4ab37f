import type { UnpaidRent } from '../../../shared/api/emlak'
import { type TextKey, t } from '../../i18n'
import type { StatusBadgeTone } from '../../kit/StatusBadge'

interface RentGroup {
  label: TextKey
  tone: StatusBadgeTone
  rents: UnpaidRent[]
}

/** By where the rent day lies from today. */
const GROUPS = [
  { side: -1, label: 'emlak.kira_overdue', tone: 'danger' },
  { side: 0, label: 'emlak.kira_due_today', tone: 'warning' },
  { side: 1, label: 'emlak.kira_upcoming', tone: 'success' },
] as const

/** Only the current month is told apart by the day; in any other, all that is unpaid counts as overdue. */
export function groupRents(
  rents: readonly UnpaidRent[],
  { month, today }: { month: string; today: string },
): RentGroup[] {
  const sideOf = (rent: UnpaidRent) =>
    today.startsWith(month) ? Math.sign((rent.rent_day || 1) - Number(today.slice(8))) : -1
  return GROUPS.map(({ side, ...group }) => ({ ...group, rents: rents.filter(rent => sideOf(rent) === side) })).filter(
    group => group.rents.length > 0,
  )
}

/** "March 2025"; what is no month stays as it is. */
export function formatYearMonthLabel(value: string): string {
  const [year, month] = value.split('-')
  const number = Number(month)
  const isMonth = year && Number.isInteger(number) && number >= 1 && number <= 12
  return isMonth ? `${t(`raporlar.month_long_${number}` as TextKey)} ${year}` : value
}
