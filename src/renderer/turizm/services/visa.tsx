import type { VisaApplication, VisaStatus } from '../../../shared/api/turizm'
import { api } from '../../api'
import { t } from '../../i18n'
import { StatusBadge, type StatusBadgeTone } from '../../kit/StatusBadge'
import { formatDate } from '../../utils/dates'
import { VISA_STATUS_LABELS, VISA_STATUS_OPTIONS } from '../../utils/labels'
import { formatCurrency } from '../../utils/money'
import { columnsOf, over } from '../columns'
import { optionalFact } from '../figures'
import type { ServiceDescription } from './description'
import { VisaFields } from './VisaFields'
import { checkVisa, toVisaPayload, type VisaValues, visaValues } from './visaFormState'

const VISA_STATUS_TONES: Record<VisaStatus, StatusBadgeTone> = {
  beklemede: 'warning',
  randevu_alindi: 'info',
  onaylandi: 'success',
  reddedildi: 'danger',
  teslim_edildi: 'neutral',
}

const { text, date, money } = columnsOf<VisaApplication>()

export const VISA: ServiceDescription<'visa', VisaValues> = {
  kind: 'visa',
  prefix: 'vize',
  requests: api.turizm.visa,
  linkColumn: 'visa_application_id',
  nameOf: visa => visa.applicant_name,
  priceOf: visa => visa.fee_kurus,
  columns: [
    over(text('applicant_name', 'turizm.vize_col_applicant', 'grow'), {
      key: 'links',
      header: 'common.cari',
      cell: linksCell,
    }),
    over(text('country', 'turizm.vize_col_country', 'grow'), text('visa_type', 'turizm.vize_field_type', 'grow')),
    over(
      date('application_date', 'turizm.vize_col_apply_date'),
      date('appointment_date', 'turizm.vize_col_appointment'),
    ),
    over(date('result_date', 'turizm.vize_col_result'), { key: 'status', header: 'common.status', cell: statusBadge }),
    over(money('fee_kurus', 'turizm.vize_col_fee'), money('paid_kurus', 'turizm.vize_col_paid')),
    {
      key: 'remaining',
      header: 'turizm.vize_col_remaining',
      cell: ({ remaining_kurus: kurus }) =>
        kurus > 0 ? <b className="out">{formatCurrency(kurus)}</b> : formatCurrency(kurus),
      isOverActions: true,
    },
  ],
  statusFilter: { all: 'turizm.vize_filter_all_statuses', options: VISA_STATUS_OPTIONS },

  valuesOf: visaValues,
  Fields: VisaFields,
  check: checkVisa,
  toPayload: toVisaPayload,

  titleOf: visa => `${visa.applicant_name} — ${visa.country}`,
  facts: visa => [
    ...optionalFact('turizm.vize_detail_visa_type', visa.visa_type),
    [t('turizm.vize_detail_apply_date'), formatDate(visa.application_date)],
    ...optionalFact('turizm.vize_detail_appointment', formatDate(visa.appointment_date)),
    ...optionalFact('turizm.vize_detail_result_date', formatDate(visa.result_date)),
    [t('common.status'), statusBadge(visa)],
    [t('turizm.vize_detail_fee'), formatCurrency(visa.fee_kurus)],
  ],
  noAccountText: 'turizm.vize_walkin_customer_detail',
  peopleHint: 'turizm.katilimci_primary_notice_visa',
  hasCommission: false,
  collectsToChosenAccount: true,
}

function statusBadge({ status }: VisaApplication) {
  return <StatusBadge tone={VISA_STATUS_TONES[status]}>{VISA_STATUS_LABELS[status] ?? status}</StatusBadge>
}

function linksCell({ cari_name, tour_name }: VisaApplication) {
  const account = cari_name ?? t('turizm.vize_walkin_customer')
  return (
    <span title={tour_name ? `${account}\n${tour_name}` : account}>
      {account}
      {tour_name && <br />}
      {tour_name}
    </span>
  )
}
