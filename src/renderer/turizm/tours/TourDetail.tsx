import { useState } from 'react'
import type { CashTransaction } from '../../../shared/api/kasa'
import type { AgencyFinance, Tour, TourSummary } from '../../../shared/api/turizm'
import { sumOf } from '../../../shared/arithmetic'
import { api } from '../../api'
import { t, useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { type Fact, Facts } from '../../kit/Facts'
import { Figures } from '../../kit/Figures'
import { Loading } from '../../kit/Loading'
import { MessageLine } from '../../kit/MessageLine'
import { ResumeButton } from '../../kit/ResumeButton'
import { useAction } from '../../kit/useAction'
import type { RecordViews } from '../../kit/useRecordViews'
import { ViewFailure } from '../../kit/ViewFailure'
import { formatCurrency } from '../../utils/money'
import { commissionRateText, moneyFigure, optionalFact, resultFigures } from '../figures'
import { CashEntryForm } from '../money/CashEntryForm'
import { CollectPaymentForm } from '../money/CollectPaymentForm'
import { tourExpense } from '../money/cashEntryKinds'
import { MovementsBlock } from '../money/MovementsBlock'
import { ParticipantsPanel } from '../people/ParticipantsPanel'
import { RecordHeader } from '../records/RecordHeader'
import { useRecordDetail } from '../records/useRecordDetail'
import { dateRangeText, tourTypeLabel } from './tourColumns'

export function TourDetail({ tourId, views }: { tourId: number; views: RecordViews }) {
  const t = useT()
  const { tours } = api.turizm
  const detail = useRecordDetail(tours.summary, { column: 'tour_id', id: tourId }, 'turizm.tur_load_error')
  const { summary, reload } = detail
  const deleting = useAction(views.showList)
  const printing = useAction()

  const error = detail.error || printing.error
  if (error) return <ViewFailure error={error} backLabel={t('common.back_to_list')} onBack={views.showList} />
  if (!summary) return <Loading />
  const { tour, agencyFinance } = summary
  const hasAgency = tour.agency_cari_account_id !== null
  return (
    <>
      {/* The agency's last payment takes its button away; drawn anew, the bar takes up the focus again. */}
      <RecordHeader
        key={agencyFinance?.remainingKurus ? 1 : 0}
        prefix="tur"
        id={tourId}
        title={tour.name}
        views={views}
        onDelete={() => deleting.run(() => tours.delete(tourId), 'turizm.tur_delete_detail_error')}
      >
        <button
          type="button"
          className="btn"
          disabled={printing.isBusy}
          aria-busy={printing.isBusy}
          onClick={() => printing.run(() => tours.exportVoucher(tourId), 'turizm.tur_voucher_error')}
        >
          {t(printing.isBusy ? 'turizm.tur_voucher_loading' : 'turizm.tur_voucher_btn')}
        </button>
      </RecordHeader>
      <MessageLine error={deleting.error} />
      <Figures figures={resultFigures(summary, 'turizm.tur_col_profit')} />
      <Facts facts={tourFacts(summary)} />
      {agencyFinance && <AgencyReceivable tourId={tourId} finance={agencyFinance} onCollected={reload} />}
      <ParticipantsPanel
        variant="tour"
        people={detail.people}
        onChanged={reload}
        capacity={tour.capacity}
        defaultPriceKurus={hasAgency ? 0 : tour.price_per_person_kurus}
        priceLocked={hasAgency}
        lastPersonWarning={hasAgency ? undefined : lastPersonWarning(tour)}
        tourIncomeKurus={sumOf(summary.transactions.filter(isOwnIncome), row => row.amount_kurus)}
      />
      <MovementsBlock
        rows={summary.transactions}
        emptyText={t('turizm.tur_movements_empty')}
        onChanged={reload}
        forms={[
          { label: 'turizm.tur_gider_btn', draw: props => <CashEntryForm {...props} kind={tourExpense(tourId)} /> },
        ]}
      />
    </>
  )
}

function AgencyReceivable(props: { tourId: number; finance: AgencyFinance; onCollected: () => void }) {
  const { tourId, finance } = props
  const t = useT()
  const [isCollecting, setIsCollecting] = useState(false)
  const canStart = finance.remainingKurus > 0 && !isCollecting
  return (
    <Block
      title={t('turizm.tur_agency_section')}
      aside={
        canStart && (
          <ResumeButton isPrimary label={t('turizm.acenta_btn_collect')} onClick={() => setIsCollecting(true)} />
        )
      }
    >
      <Figures
        small
        bare
        figures={[
          moneyFigure('turizm.acenta_col_gross', finance.grossKurus),
          {
            label: `${t('turizm.acenta_col_commission')} ${commissionRateText(finance.commissionBp)}`,
            value: formatCurrency(finance.commissionKurus),
          },
          moneyFigure('turizm.acenta_col_net', finance.netKurus),
          moneyFigure('turizm.acenta_col_paid', finance.paidKurus),
          moneyFigure('turizm.acenta_col_remaining', finance.remainingKurus),
        ]}
      />
      {isCollecting && (
        <CollectPaymentForm
          withAccount
          totalKurus={finance.netKurus}
          paidKurus={finance.paidKurus}
          remainingKurus={finance.remainingKurus}
          onConfirm={payment => api.turizm.tours.recordAgencyPayment(tourId, payment)}
          onSaved={() => {
            setIsCollecting(false)
            props.onCollected()
          }}
          onCancel={() => setIsCollecting(false)}
        />
      )}
    </Block>
  )
}

function tourFacts({ tour, agency }: TourSummary): Fact[] {
  return [
    [t('common.type'), tourTypeLabel(tour)],
    [t('turizm.tur_col_date_range'), dateRangeText(tour)],
    [t('turizm.tur_col_agency'), agency?.name],
    ...optionalFact('turizm.tur_col_capacity', seatsText(tour)),
    ...optionalFact('turizm.tur_col_detail', tour.details),
    [t('common.notes'), tour.notes],
  ]
}

function seatsText({ capacity, sold_pax: sold }: Tour): string {
  if (!capacity) return ''
  const state =
    sold < capacity ? t('turizm.tur_detail_available', { count: capacity - sold }) : t('turizm.tur_detail_full')
  return `${t('turizm.tur_capacity_persons', { sold, capacity })} ${state}`
}

const isOwnIncome = (row: CashTransaction) => row.category === 'turizm_tur' && !row.is_cancelled

function lastPersonWarning({ manual_sold_pax: count }: Tour): string {
  return count
    ? t('turizm.katilimci_delete_last_warning', { count })
    : t('turizm.katilimci_delete_last_warning_no_manual')
}
