/*
 * Tells the shared record service what a visa application stores, what may be paid along with a
 * new one and which edits are refused. A create passes the result of `columns` to
 * `upfrontPayment`; an update passes it to `assertEditAllowed`. In both cases this happens before
 * the first write, so a refusal leaves nothing behind. Both paths end in the same rule, that an
 * open rest of the fee needs an account to owe it.
 */
import { t } from '../../../i18n'
import { todayLocal } from '../../../utils/dateUtils'
import { idOrNull, isEmpty, nestedPayment, requiredText, wholeNumber } from '../../../utils/fields'
import { checkPaymentDate, checkPaymentType } from '../../recordMoney/paymentChecks'
import { SERVICE_REFS } from '../money/serviceRefs'
import { requireTour } from '../tours/tourLists'
import { assertCariChangeAllowed, assertTotalCoversPayments } from './editGuards'
import type { ServiceDescription } from './serviceDescription'

/** A visa application is settled by payments alone, and what is left of its fee must be owed by somebody. */
export const VISA: ServiceDescription<'visa'> = {
  ...SERVICE_REFS.visa,
  date: 'application_date',
  searched: ['applicant_name', 'country'],
  filters: { status: 'record.status = @status', country: 'record.country = @country' },
  summed: ['fee_kurus'],
  paymentCategory: 'visa',
  texts: {
    notFound: 'errTravel.visa_not_found',
    label: 'errTravel.label_visa',
    debt: 'errTravel.desc_visa_application',
    payment: 'errTravel.desc_visa_payment',
  },
  names: ({ country, applicant_name }) => ({ country, applicant: applicant_name }),

  columns(data, stored) {
    // An optional field that is absent from the form keeps its stored value, while a null or empty
    // one clears it. The three required texts use `??` instead, so for them a null also falls back
    // to what is stored.
    const given = { ...stored, ...data }
    return {
      applicant_name: requiredText(data.applicant_name ?? stored?.applicant_name, 'errTravel.visa_applicant_required'),
      country: requiredText(data.country ?? stored?.country, 'errTravel.visa_country_required'),
      application_date: requiredText(
        data.application_date ?? stored?.application_date,
        'errTravel.visa_application_date_required',
      ),
      fee_kurus: wholeNumber(given.fee_kurus, 'errTravel.visa_fee_invalid'),
      cari_account_id: idOrNull(given.cari_account_id),
      tour_id: linkedTourId(given.tour_id, stored?.tour_id),
      visa_type: given.visa_type || null,
      appointment_date: given.appointment_date || null,
      result_date: given.result_date || null,
      status: given.status || 'beklemede',
      notes: given.notes || null,
    }
  },

  upfrontPayment(data, { fee_kurus, cari_account_id }) {
    const payment = nestedPayment(data.payment, 'errTravel.visa_paid_invalid')
    const paidKurus = wholeNumber(payment.paid_kurus, 'errTravel.visa_paid_invalid')
    const payment_type = checkPaymentType(payment.payment_type)
    const transaction_date = checkPaymentDate(payment.payment_date || todayLocal())
    if (paidKurus > fee_kurus) throw new Error(t('errTravel.visa_paid_exceeds_fee'))
    // This runs before the early return, so an application without any payment needs an account
    // too. With a fee of 100_00 and 40_00 paid, the open 60_00 needs one; with 100_00 paid, none
    // is needed.
    assertRestIsOwed(fee_kurus - paidKurus, cari_account_id)
    if (paidKurus === 0) return null
    return { amount_kurus: paidKurus, transaction_date, payment_type, cash_account_id: payment.cash_account_id }
  },

  /** An edit of other fields always passes, also where a cancelled payment has left a rest that nobody owes. */
  assertEditAllowed(stored, { fee_kurus, cari_account_id }) {
    const isFeeChanged = fee_kurus !== stored.fee_kurus
    if (stored.participant_count === 0 && (isFeeChanged || cari_account_id !== stored.cari_account_id)) {
      if (isFeeChanged) assertTotalCoversPayments(SERVICE_REFS.visa, stored, fee_kurus)
      // Raising a fully paid fee from 40_00 to 50_00 opens a rest of 10_00, which is refused
      // without an account.
      assertRestIsOwed(fee_kurus - stored.paid_kurus, cari_account_id)
    }
    assertCariChangeAllowed(SERVICE_REFS.visa, stored, cari_account_id)
  },
}

function assertRestIsOwed(restKurus: number, cariId: number | null): void {
  if (restKurus > 0 && !cariId) throw new Error(t('errTravel.visa_cari_required'))
}

/** A link that stays may name a tour that is gone. */
function linkedTourId(given: unknown, stored: number | null | undefined): number | null {
  if (isEmpty(given)) return null
  // An unchanged link is returned without a lookup, since `requireTour` throws for a deleted tour
  // and would block the edit of any other field.
  return Number(given) === stored ? stored : requireTour(Number(given)).id
}
