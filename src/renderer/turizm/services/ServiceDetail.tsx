import type { CashTransaction } from '../../../shared/api/kasa'
import { type ServiceKind, type ServiceRecordView, SUMMARY_KEYS } from '../../../shared/api/turizm'
import { useT } from '../../i18n'
import { Facts } from '../../kit/Facts'
import { Figures } from '../../kit/Figures'
import { Loading } from '../../kit/Loading'
import { MessageLine } from '../../kit/MessageLine'
import { CASH_ROW_COLUMNS } from '../../kit/RecordCashTable'
import { useAction } from '../../kit/useAction'
import type { RecordViews } from '../../kit/useRecordViews'
import { ViewFailure } from '../../kit/ViewFailure'
import { formatCurrency } from '../../utils/money'
import { columnsOf } from '../columns'
import { optionalFact, resultFigures } from '../figures'
import { CashEntryForm } from '../money/CashEntryForm'
import { CollectPaymentForm } from '../money/CollectPaymentForm'
import { commissionIncome, linkedMovement } from '../money/cashEntryKinds'
import { MovementsBlock } from '../money/MovementsBlock'
import { ParticipantsPanel } from '../people/ParticipantsPanel'
import { RecordHeader } from '../records/RecordHeader'
import { useRecordDetail } from '../records/useRecordDetail'
import type { ServiceProps } from './description'

const { date, type, amount, status } = CASH_ROW_COLUMNS
const { text } = columnsOf<CashTransaction>()
/** Category and payment type stand as they are stored, as on the voucher. */
const MOVEMENT_COLUMNS = [
  date,
  type,
  text('category', 'common.category'),
  text('description', 'common.description', 'grow'),
  text('payment_type', 'turizm.col_payment_type'),
  amount,
  status,
]

export function ServiceDetail<Kind extends ServiceKind, Values>(
  props: ServiceProps<Kind, Values> & { id: number; views: RecordViews },
) {
  const { service, id, views } = props
  const { kind, prefix, requests, noAccountText, peopleHint, peopleNotice } = service
  const t = useT()
  const link = { column: service.linkColumn, id }
  const { summary, error, people, reload } = useRecordDetail(
    requests.summary,
    link,
    `turizm.${prefix}_detail_load_error`,
  )
  const deleting = useAction(views.showList)

  const failure = error || deleting.error
  if (failure) return <ViewFailure error={failure} backLabel={t('common.back_to_list')} onBack={views.showList} />
  if (!summary) return <Loading />
  const record: ServiceRecordView<Kind> = summary[SUMMARY_KEYS[kind]]
  const hasPeople = record.participant_count > 0
  const openRest = { kurus: record.remaining_kurus, account: { id: record.cari_account_id, name: record.cari_name } }
  const ownerNotice = [t('turizm.katilimci_owner_notice'), ...(peopleNotice ? [t(peopleNotice)] : [])].join(' ')
  return (
    <>
      <RecordHeader
        prefix={prefix}
        id={id}
        title={(service.titleOf ?? service.nameOf)(record)}
        views={views}
        onDelete={() => deleting.run(() => requests.delete(id), `turizm.${prefix}_detail_delete_error`)}
      />
      <Facts
        facts={[
          ...service.facts(record),
          [t('turizm.tahsilat_paid'), formatCurrency(record.paid_kurus)],
          [t('turizm.tahsilat_remaining'), formatCurrency(record.remaining_kurus)],
          ...optionalFact('common.cari', record.cari_name ?? (noAccountText ? t(noAccountText) : null)),
          ...optionalFact('turizm.detail_linked_tour', record.tour_name),
          ...optionalFact('common.notes', record.notes),
        ]}
      />
      <Figures small figures={resultFigures(summary, 'common.net')} />
      <ParticipantsPanel
        variant={kind}
        people={people}
        onChanged={reload}
        parentPaid={!hasPeople && 'payment_status' in record && record.payment_status === 'odendi'}
        lastPersonWarning={t('turizm.katilimci_delete_last_warning_service')}
        openRest={hasPeople || record.remaining_kurus <= 0 ? undefined : openRest}
      >
        <MessageLine warning={hasPeople ? ownerNotice : ''} />
        {peopleHint && <p className="hint">{t(peopleHint)}</p>}
      </ParticipantsPanel>
      <MovementsBlock
        columns={MOVEMENT_COLUMNS}
        rows={summary.transactions}
        emptyText={t(`turizm.${prefix}_movements_empty`)}
        onChanged={reload}
        forms={[
          {
            label: 'turizm.tahsilat_btn',
            isPrimary: true,
            isHidden: hasPeople || record.remaining_kurus <= 0,
            draw: props => (
              <CollectPaymentForm
                {...props}
                totalKurus={service.priceOf(record)}
                paidKurus={record.paid_kurus}
                remainingKurus={record.remaining_kurus}
                withAccount={service.collectsToChosenAccount}
                onConfirm={payment => requests.confirmPayment(id, payment)}
              />
            ),
          },
          {
            label: 'turizm.add_komisyon',
            isHidden: !service.hasCommission,
            draw: props => <CashEntryForm {...props} kind={commissionIncome(link)} />,
          },
          { label: 'turizm.add_movement', draw: props => <CashEntryForm {...props} kind={linkedMovement(link)} /> },
        ]}
      />
    </>
  )
}
