import type { RestaurantReportData } from '../../../shared/api/restoran'
import { type TextKey, useT } from '../../i18n'
import { Figures } from '../../kit/Figures'
import { formatQuantity } from '../../utils/formatQuantity'
import { formatCurrency } from '../../utils/money'

export function ReportFigures({ report }: { report: RestaurantReportData }) {
  const t = useT()
  const figure = (label: TextKey, value: string | number, note?: string) => ({ label: t(label), value, note })
  const perGuest = report.guestTotal > 0 ? formatCurrency(report.averagePerGuestKurus) : '-'
  const comps = t('restoran_rapor.comp_fire_qty_sub', { qty: formatQuantity(report.complimentaryQuantityMilliunit) })
  const voids = t('restoran_rapor.voided_card_sub', {
    qty: formatQuantity(report.voidedItemQuantityMilliunit),
    withReason: report.voidedItemWithReasonCount,
    withoutReason: report.voidedItemWithoutReasonCount,
    count: report.voidedItemCount,
  })
  const cancellations = t('restoran_rapor.cancelled_tab_card_sub', {
    count: report.cancelledTabCount,
    withReason: report.cancelledTabWithReasonCount,
  })
  return (
    <div>
      <Figures
        figures={[
          figure('restoran_rapor.total_revenue', formatCurrency(report.totalKurus)),
          figure('restoran_rapor.tab_count', report.tabCount),
          figure('restoran_rapor.average_tab', formatCurrency(report.averageTabKurus)),
          figure('restoran_rapor.guest_total', report.guestTotal),
          figure('restoran_rapor.average_per_guest', perGuest),
        ]}
      />
      <Figures
        small
        figures={[
          figure('restoran_rapor.sold_quantity', formatQuantity(report.soldQuantityMilliunit)),
          figure('restoran_rapor.complimentary_value', formatCurrency(report.complimentaryValueKurus), comps),
          figure('restoran_rapor.discount_total', formatCurrency(report.discountTotalKurus)),
          figure('restoran_rapor.voided_card', formatCurrency(report.voidedItemValueKurus), voids),
          figure('restoran_rapor.cancelled_tab_card', formatCurrency(report.cancelledTabValueKurus), cancellations),
        ]}
      />
      <p className="hint">{t('restoran_rapor.vat_note')}</p>
      {report.guestMissingTabCount > 0 && (
        <p className="hint">{t('restoran_rapor.guest_missing_note', { count: report.guestMissingTabCount })}</p>
      )}
    </div>
  )
}
