import type { VisaApplication } from '../../../shared/api/turizm'
import { type TextKey, useT } from '../../i18n'
import { CariField } from '../../kit/CariField'
import { DateField, MoneyField, SelectField, TextField } from '../../kit/fields'
import { shortlyBefore, TRIP_DAYS_AHEAD } from '../../utils/dates'
import { VISA_STATUS_OPTIONS } from '../../utils/labels'
import { formatCurrency, getCurrencySymbol } from '../../utils/money'
import { amountsLine } from '../figures'
import { bindRestAccount, UpfrontFields } from '../money/upfrontPayment'
import { TourAndNotesFields } from './commonParts'
import type { ServiceFieldsProps } from './description'
import { type VisaValues, visaMoney } from './visaFormState'

export function VisaFields({ form, stored }: ServiceFieldsProps<'visa', VisaValues>) {
  const { field, values } = form
  const t = useT()
  const { feeKurus, collectedKurus, openKurus, isOwned, isAccountRequired } = visaMoney(values, stored)
  const isAccountLocked = collectedKurus > 0 && Boolean(stored?.cari_account_id)
  return (
    <>
      <TextField
        {...field('applicant_name')}
        label={t('turizm.vize_field_applicant')}
        placeholder={t('turizm.vize_field_applicant_placeholder')}
        required
      />
      <TextField
        {...field('country')}
        label={t('turizm.vize_field_country')}
        placeholder={t('turizm.vize_field_country_placeholder')}
        required
      />
      <TextField
        {...field('visa_type')}
        label={t('turizm.vize_field_type')}
        placeholder={t('turizm.vize_field_type_placeholder')}
      />
      <DateField
        {...field('application_date')}
        ahead={TRIP_DAYS_AHEAD}
        label={t('turizm.vize_field_apply_date')}
        required
      />
      <DateField
        {...field('appointment_date')}
        since={shortlyBefore(values.application_date)}
        label={t('turizm.vize_field_appointment')}
      />
      <DateField
        {...field('result_date')}
        since={shortlyBefore(values.application_date)}
        label={t('turizm.vize_field_result_date')}
      />
      <SelectField {...field('status')} label={t('turizm.vize_field_status')} options={visaStatusOptions(stored)} />
      <MoneyField {...field('fee')} label={t('turizm.vize_field_fee', { symbol: getCurrencySymbol() })} />
      <CariField
        {...bindRestAccount(form, isAccountRequired)}
        label={t('turizm.vize_field_cari')}
        disabled={form.isBusy || isAccountLocked}
        stored={stored && { id: stored.cari_account_id, name: stored.cari_name }}
        hint={t(accountHint(stored))}
      />
      <TourAndNotesFields form={form} tourLabel={t('turizm.vize_field_tur')} stored={stored} />
      {stored && isOwned && (
        <p className="wide">
          {amountsLine(['turizm.tahsilat_paid', collectedKurus], ['turizm.tahsilat_remaining', Math.max(openKurus, 0)])}
        </p>
      )}
      {!stored && (
        <UpfrontFields
          form={form}
          title={t('turizm.vize_payment_section')}
          label={t('turizm.vize_field_paid')}
          priceKurus={feeKurus}
        />
      )}
      {isAccountRequired && !values.cari_account_id && (
        <p className="msg warning" role="note">
          {t('turizm.vize_cari_required_notice', { amount: formatCurrency(openKurus) })}
        </p>
      )}
    </>
  )
}

/** "Delivered" can't be chosen, only kept. */
function visaStatusOptions(stored?: VisaApplication) {
  return VISA_STATUS_OPTIONS.filter(({ value }) => value !== 'teslim_edildi' || value === stored?.status)
}

function accountHint(stored?: VisaApplication): TextKey {
  if (!stored?.paid_kurus) return 'turizm.vize_cari_optional_hint'
  return stored.cari_account_id ? 'turizm.vize_cari_locked_hint' : 'turizm.vize_cari_link_hint'
}
