import { useState } from 'react'
import type { TourListRow } from '../../../shared/api/turizm'
import { sumOf } from '../../../shared/arithmetic'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { type Column, DataTable } from '../../kit/DataTable'
import { Figures } from '../../kit/Figures'
import { formatCurrency } from '../../utils/money'
import { columnsOf } from '../columns'
import { commissionRateText, moneyFigure } from '../figures'
import { CollectPaymentForm } from '../money/CollectPaymentForm'

const { text, money } = columnsOf<TourListRow>()

const COLUMNS: Column<TourListRow>[] = [
  text('name', 'turizm.acenta_col_tour', 'grow'),
  money('agency_gross_kurus', 'turizm.acenta_col_gross'),
  {
    key: 'commission',
    header: 'turizm.acenta_col_commission',
    cell: tour => (
      <>
        {formatCurrency(tour.agency_commission_kurus)} <small>{commissionRateText(tour.agency_commission_bp)}</small>
      </>
    ),
    kind: 'number',
  },
  money('agency_net_kurus', 'turizm.acenta_col_net'),
  money('agency_paid_kurus', 'turizm.acenta_col_paid'),
  money('agency_remaining_kurus', 'turizm.acenta_col_remaining', 'amount'),
]

/** What the agency owes for each tour that it sold, and the way to collect it. */
export function AgencyTours({ tours, onCollected }: { tours: readonly TourListRow[]; onCollected: () => void }) {
  const t = useT()
  const [chosenId, setChosenId] = useState<number>()
  const chosen = tours.find(tour => tour.id === chosenId)
  const total = (part: 'net' | 'paid' | 'remaining') =>
    moneyFigure(
      `turizm.acenta_col_${part}`,
      sumOf(tours, tour => tour[`agency_${part}_kurus`] ?? 0),
    )

  return (
    <Block title={t('turizm.acenta_tours_section')}>
      <p className="hint">{t('turizm.acenta_tours_hint')}</p>
      {tours.length > 0 && <Figures small bare figures={[total('net'), total('paid'), total('remaining')]} />}
      <DataTable
        isWhole
        height="low"
        columns={COLUMNS}
        rows={tours}
        emptyText={t('turizm.acenta_tours_empty')}
        actions={[
          {
            label: 'turizm.acenta_btn_collect',
            onClick: tour => setChosenId(tour.id),
            isHidden: tour => !tour.agency_remaining_kurus,
          },
        ]}
      />
      {chosen && (
        <CollectPaymentForm
          key={chosen.id}
          withAccount
          subject={chosen.name}
          totalKurus={chosen.agency_net_kurus ?? 0}
          paidKurus={chosen.agency_paid_kurus ?? 0}
          remainingKurus={chosen.agency_remaining_kurus ?? 0}
          onConfirm={payment => api.turizm.tours.recordAgencyPayment(chosen.id, payment)}
          onSaved={() => {
            // Another tour's form may have taken its place.
            setChosenId(id => (id === chosen.id ? undefined : id))
            onCollected()
          }}
          onCancel={() => setChosenId(undefined)}
        />
      )}
    </Block>
  )
}
