import type { Tour, TourListRow, TourType } from '../../../shared/api/turizm'
import { t } from '../../i18n'
import type { Column } from '../../kit/DataTable'
import { formatDate } from '../../utils/dates'
import { optionList } from '../../utils/labels'
import { columnsOf, over } from '../columns'

const TOUR_TYPES: TourType[] = ['tur', 'transfer', 'ozel_gezi', 'diger']
export const TOUR_TYPE_OPTIONS = optionList(TOUR_TYPES.map(type => [type, `turizm.tur_type_${type}`]))

export function tourTypeLabel({ type }: Tour): string {
  return TOUR_TYPE_OPTIONS.find(option => option.value === (type || 'tur'))?.label ?? type
}

export function dateRangeText({ start_date, end_date }: Tour): string {
  const start = formatDate(start_date) || '-'
  return end_date ? `${start} - ${formatDate(end_date)}` : start
}

const { text, money } = columnsOf<TourListRow>()

export const TOUR_COLUMNS: Column<TourListRow>[] = [
  { key: 'type', header: 'common.type', cell: tourTypeLabel },
  over(text('name', 'common.name', 'grow'), text('details', 'turizm.tur_col_detail', 'grow')),
  over(
    { key: 'dates', header: 'turizm.tur_col_date_range', cell: dateRangeText },
    { key: 'capacity', header: 'turizm.tur_col_capacity', cell: capacityCell, tone: capacityTone },
  ),
  text('agency_name', 'turizm.tur_col_agency', 'grow'),
  over(money('income_kurus', 'common.income'), money('expense_kurus', 'common.expense')),
  { ...money('profit_kurus', 'turizm.tur_col_profit', 'amount'), tone: profitTone, isOverActions: true },
]

function capacityCell(tour: Tour) {
  if (!tour.capacity) return null
  const persons = t('turizm.tur_capacity_persons', { sold: tour.sold_pax, capacity: tour.capacity })
  const tone = capacityTone(tour)
  if (!tone) return persons
  return <b>{tone === 'out' ? `${persons} ${t('turizm.tur_capacity_full')}` : persons}</b>
}

/** Full, or no more than a tenth of the seats is free. */
function capacityTone({ capacity, sold_pax }: Tour) {
  if (!capacity) return undefined
  const freeSeats = capacity - sold_pax
  if (freeSeats <= 0) return 'out'
  return freeSeats * 10 <= capacity ? 'alert' : undefined
}

function profitTone({ profit_kurus }: TourListRow) {
  if (profit_kurus === 0) return undefined
  return profit_kurus > 0 ? 'in' : 'out'
}
