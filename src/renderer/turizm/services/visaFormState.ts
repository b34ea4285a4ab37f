import type { NewService, VisaApplication } from '../../../shared/api/turizm'
import { t } from '../../i18n'
import { amountError, requiredError } from '../../kit/checks'
import type { FieldErrors } from '../../kit/useForm'
import { formatCurrency, parseAmountToKurusOrZero } from '../../utils/money'
import { checkUpfront, emptyUpfront, toUpfrontPayment } from '../money/upfrontPayment'
import { amountText } from './commonParts'
import type { LinkValues } from './description'

export type VisaValues = ReturnType<typeof visaValues>
type AllValues = VisaValues & LinkValues

export function visaValues(stored?: VisaApplication) {
  return {
    applicant_name: stored?.applicant_name ?? '',
    country: stored?.country ?? '',
    visa_type: stored?.visa_type ?? '',
    application_date: stored?.application_date ?? '',
    appointment_date: stored?.appointment_date ?? '',
    result_date: stored?.result_date ?? '',
    status: stored?.status || 'beklemede',
    fee: amountText(stored?.fee_kurus),
    ...emptyUpfront(),
  }
}

/**
 * An open rest needs an account to carry it. An application that was stored without one is left in peace until its fee
 * or account changes, and one with people has no money of its own.
 */
export function visaMoney(values: AllValues, stored?: VisaApplication) {
  const feeKurus = parseAmountToKurusOrZero(values.fee)
  const collectedKurus = stored?.paid_kurus ?? 0
  const openKurus = feeKurus - collectedKurus - parseAmountToKurusOrZero(values.paid)
  const isOwned = !stored?.participant_count
  const isFeeChanged = feeKurus !== stored?.fee_kurus
  const isChanged = isFeeChanged || values.cari_account_id !== String(stored?.cari_account_id ?? '')
  return {
    feeKurus,
    collectedKurus,
    openKurus,
    isOwned,
    isFeeBelowCollected: isOwned && isFeeChanged && feeKurus < collectedKurus,
    isAccountRequired: isOwned && openKurus > 0 && isChanged,
  }
}

export function checkVisa(values: AllValues, stored?: VisaApplication): FieldErrors<AllValues> {
  const { feeKurus, collectedKurus, isFeeBelowCollected, isAccountRequired } = visaMoney(values, stored)
  const fee =
    amountError(values.fee) ??
    (feeKurus < 0 ? t('turizm.vize_fee_negative') : undefined) ??
    (isFeeBelowCollected ? t('turizm.vize_fee_below_paid', { paid: formatCurrency(collectedKurus) }) : undefined)
  const upfront = checkUpfront(values, fee ? Number.POSITIVE_INFINITY : feeKurus, 'turizm.vize_paid_exceeds')
  const lacksAccount = !fee && !upfront.paid && isAccountRequired && !values.cari_account_id
  return {
    applicant_name: requiredError(values.applicant_name, t('turizm.vize_applicant_required')),
    country: requiredError(values.country, t('turizm.vize_country_required')),
    application_date: requiredError(values.application_date, t('turizm.vize_apply_date_required')),
    fee,
    ...upfront,
    cari_account_id: lacksAccount ? t('turizm.vize_cari_required') : undefined,
  }
}

export function toVisaPayload(values: VisaValues): NewService<'visa'> {
  return {
    applicant_name: values.applicant_name.trim(),
    country: values.country.trim(),
    visa_type: values.visa_type.trim() || null,
    application_date: values.application_date,
    appointment_date: values.appointment_date || null,
    result_date: values.result_date || null,
    status: values.status,
    fee_kurus: parseAmountToKurusOrZero(values.fee),
    payment: toUpfrontPayment(values),
  }
}
