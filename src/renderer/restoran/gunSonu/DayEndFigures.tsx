import type { DayEndSummary } from '../../../shared/api/restoran'
import { type TextKey, useT } from '../../i18n'
import { Figures } from '../../kit/Figures'
import { formatQuantity } from '../../utils/formatQuantity'
import { formatCurrency } from '../../utils/money'

/** What the day brought, and under it what was given away or struck off. */
export function DayEndFigures({ day }: { day: DayEndSummary }) {
  const t = useT()
  const amount = (label: TextKey, kurus: number, note?: string | number) => ({
    label: t(label),
    value: formatCurrency(kurus),
    note: note?.toString(),
  })
  const withReasons = (withReason: number, withoutReason: number) =>
    `${withReason + withoutReason} (${t('restoran.gunsonu_cancelled_reasons', { withReason, withoutReason })})`

  const revenue =
    day.deli.sale_count > 0
      ? [
          amount('restoran_rapor.deli_tabs_total', day.totalKurus),
          amount('restoran_rapor.deli_total', day.deli.total_kurus, day.deli.sale_count),
          { ...amount('restoran_rapor.deli_grand_total', day.grandTotalKurus), isTotal: true },
        ]
      : [amount('restoran.gunsonu_total', day.totalKurus)]
  const perGuest = `${t('restoran.gunsonu_average_guest')}: ${formatCurrency(day.averagePerGuestKurus)}`
  return (
    <>
      <Figures
        bare
        figures={[
          ...revenue,
          { label: t('restoran.gunsonu_closed_tabs'), value: day.tabCount },
          amount('restoran.gunsonu_average_tab', day.averageTabKurus),
          { label: t('restoran.gunsonu_guests'), value: day.guestTotal, note: day.guestTotal > 0 ? perGuest : '' },
        ]}
      />
      <Figures
        small
        figures={[
          amount(
            'restoran.gunsonu_comp',
            day.complimentaryValueKurus,
            formatQuantity(day.complimentaryQuantityMilliunit),
          ),
          amount('restoran.gunsonu_discount', day.discountTotalKurus, day.discountedTabCount),
          amount(
            'restoran.gunsonu_cancelled_tabs',
            day.cancelledTabValueKurus,
            withReasons(day.cancelledTabWithReasonCount, day.cancelledTabWithoutReasonCount),
          ),
          amount(
            'restoran.gunsonu_voided_items',
            day.voidedItemValueKurus,
            withReasons(day.voidedItemWithReasonCount, day.voidedItemWithoutReasonCount),
          ),
        ]}
      />
    </>
  )
}
