import type { RestaurantReportData } from '../../../shared/api/restoran'
import { reportSections } from '../../../shared/restoranSections'
import { getDateLocale, t } from '../../i18n'
import { formatDate, formatTimestamp } from '../../utils/dates'
import { formatQuantity } from '../../utils/formatQuantity'
import { PAYMENT_TYPE_LABELS } from '../../utils/labels'
import { formatCurrency } from '../../utils/money'
import { formatPercent } from '../../utils/parseNumber'

export type ScreenSections = ReturnType<typeof screenSections>

export function screenSections(report: RestaurantReportData) {
  return reportSections(report, {
    translate: t,
    paymentType: type => PAYMENT_TYPE_LABELS[type] ?? type,
    day: formatDate,
    moment: formatTimestamp,
    hour: formatHourRange,
    count: String,
    quantity: formatQuantity,
    money: formatCurrency,
    share: formatPercent,
  })
}

function formatHourRange(hour: number): string {
  const time = { hour: '2-digit', minute: '2-digit', timeZone: 'UTC' } as const
  const at = (minute: number) => new Date(Date.UTC(2000, 0, 1, hour, minute)).toLocaleTimeString(getDateLocale(), time)
  return `${at(0)} - ${at(59)}`
}
