import type { PaymentStatus, ServiceRecordView } from '../../../shared/api/turizm'
import { type TextKey, t, useT } from '../../i18n'
import { CariField } from '../../kit/CariField'
import type { Column } from '../../kit/DataTable'
import { MoneyField, TextField } from '../../kit/fields'
import { StatusBadge } from '../../kit/StatusBadge'
import { TourField } from '../../kit/TourField'
import type { FormPart } from '../../kit/useForm'
import { formatDate } from '../../utils/dates'
import { PAYMENT_STATUS_LABELS } from '../../utils/labels'
import { formatKurus, getCurrencySymbol, parseAmountToKurusOrZero } from '../../utils/money'
import type { LinkValues } from './description'

/** What several services' descriptions are put together from. */

/** Stays, rentals and policies take a deposit and store how far they are paid; a visa does neither. */
type DepositRecord = ServiceRecordView<'hotel' | 'vehicle' | 'insurance'>

const PAYMENT_STATUS_TONES = { odenmedi: 'danger', kismi: 'warning', odendi: 'success' } as const
const PAYMENT_BADGE_TEXTS: Record<PaymentStatus, TextKey> = {
  odenmedi: 'payment_status_options.unpaid',
  kismi: 'payment_status_options.partial',
  odendi: 'payment_status_options.paid',
}

export function paymentBadge({ payment_status: status }: DepositRecord) {
  const text = PAYMENT_BADGE_TEXTS[status]
  return <StatusBadge tone={PAYMENT_STATUS_TONES[status]}>{text ? t(text) : status}</StatusBadge>
}

export function paymentColumn(header: TextKey): Column<DepositRecord> {
  return { key: 'payment', header, cell: paymentBadge }
}

export function periodText(start: string, end: string): string {
  return `${formatDate(start)} — ${formatDate(end)}`
}

/** For an amount field: empty in a new record. */
export function amountText(kurus: number | undefined): string {
  return kurus === undefined ? '' : formatKurus(kurus)
}

export function depositOf({ deposit }: { deposit: string }): { paid_kurus?: number } {
  const kurus = parseAmountToKurusOrZero(deposit)
  return kurus > 0 ? { paid_kurus: kurus } : {}
}

interface DepositFieldsProps {
  prefix: 'otel' | 'arac' | 'sigorta'
  form: FormPart<LinkValues & { deposit: string }>
  stored?: DepositRecord
}

/** The end of the form: payment status, deposit, account, tour and notes. */
export function DepositFields({ prefix, form, stored }: DepositFieldsProps) {
  const t = useT()
  return (
    <>
      <PaymentStatusField label={t(`turizm.${prefix}_field_payment`)} status={stored?.payment_status} />
      {!stored && (
        <MoneyField {...form.field('deposit')} label={t('turizm.deposit_label', { symbol: getCurrencySymbol() })} />
      )}
      <CariField
        {...form.field('cari_account_id')}
        label={t(`turizm.${prefix}_field_cari`)}
        stored={stored && { id: stored.cari_account_id, name: stored.cari_name }}
      />
      <TourAndNotesFields form={form} tourLabel={t(`turizm.${prefix}_field_tur`)} stored={stored} />
    </>
  )
}

export function TourAndNotesFields(props: {
  form: FormPart<LinkValues>
  tourLabel: string
  stored?: ServiceRecordView
}) {
  const { field } = props.form
  const t = useT()
  return (
    <>
      <TourField {...field('tour_id')} label={props.tourLabel} stored={props.stored} />
      <TextField {...field('notes')} label={t('common.notes')} placeholder={t('common.optional_notes')} isWide />
    </>
  )
}

function PaymentStatusField({ label, status = 'odenmedi' }: { label: string; status?: PaymentStatus }) {
  const t = useT()
  return (
    <div className="field wide">
      {label} <StatusBadge tone={PAYMENT_STATUS_TONES[status]}>{PAYMENT_STATUS_LABELS[status] ?? status}</StatusBadge>
      <p className="hint">{t('turizm.payment_status_hint')}</p>
    </div>
  )
}
