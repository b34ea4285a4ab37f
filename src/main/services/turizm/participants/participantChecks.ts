/*
 * Checks what a request says about a participant and turns it into values fit to store, or throws
 * a translated refusal. The parent is resolved first, because the profile check needs its kind and
 * id to look up a tour. Account, price and payment fields each have a check of their own that the
 * caller combines. Nothing here writes to the database.
 */
import { isPositiveInt } from '../../../../shared/api/rules'
import {
  PARENT_COLUMNS,
  type ParentColumn,
  type ParentRef,
  type ParticipantFields,
  type PaymentMethod,
  type ServiceKind,
} from '../../../../shared/api/turizm'
import { type TextKey, t } from '../../../i18n'
import { isValidCalendarDate, todayLocal } from '../../../utils/dateUtils'
import { isEmpty, requiredText, wholeNumber } from '../../../utils/fields'
import { getCariAccountById } from '../../cari/cariService'
import {
  type CheckedPayment,
  checkCashAccount,
  checkPaymentDate,
  checkPaymentType,
  type PaymentTexts,
} from '../../recordMoney/paymentChecks'
import { listManualPayments } from '../money/paid'
import { SERVICE_KINDS, SERVICE_REFS } from '../money/serviceRefs'
import { getRecord } from '../records/recordLists'
import { getTourById } from '../tours/tourLists'

const MAX_NAME = 120
const MAX_TEXT = 200
const MAX_NOTES = 2_000
const MAX_PRICE_KURUS = 100_000_000_000

const PAYMENT_TEXTS: PaymentTexts = {
  date: 'errTravel.participant_payment_date_invalid',
  cheque: 'errTravel.participant_payment_check_unsupported',
  type: 'errTravel.participant_payment_type_invalid',
  missingAccount: 'errTravel.participant_cash_account_not_found',
  inactiveAccount: 'errTravel.participant_cash_account_inactive',
}

/** The one record that a participant belongs to. */
export interface Parent {
  kind: ServiceKind | 'tour'
  column: ParentColumn
  id: number
}

export function resolveParent(ref: ParentRef): Parent {
  // Taking two entries is enough to tell none, one and several apart: tour_id together with
  // insurance_id fills `another` and is refused.
  const [column, another] = PARENT_COLUMNS.filter(name => !isEmpty(ref[name]))
  const id = Number(column && ref[column])
  if (!column || another || !isPositiveInt(id)) throw new Error(t('errTravel.participant_parent_required'))
  // The tour's column appears in no entry of SERVICE_REFS, so finding no kind means the parent is
  // a tour.
  return { kind: SERVICE_KINDS.find(kind => SERVICE_REFS[kind].column === column) ?? 'tour', column, id }
}

/** A record takes its own payments or its participants', never both. Its automatic income gives way by itself. */
export function assertParentAcceptsParticipants({ kind, id }: Parent): void {
  const record = kind === 'tour' ? getTourById(id) : getRecord(kind, id)
  if (!record) throw new Error(t('errTravel.participant_parent_not_found'))
  if (kind === 'tour') return
  // Of three customer payments, one automatic and one naming a participant, only the third counts
  // here and blocks.
  const count = listManualPayments(SERVICE_REFS[kind], id).filter(row => !row.travel_participant_id).length
  if (count > 0) throw new Error(t('errTravel.participant_parent_has_own_payments', { count }))
}

/**
 * The result is built field by field, so whatever else the request carries is dropped. The parent
 * must be resolved already.
 */
export function validateProfile(given: ParticipantFields, parent: Parent) {
  const name = requiredText(given.full_name, 'errTravel.participant_name_required')
  if (name.length > MAX_NAME) throw new Error(t('errTravel.participant_name_too_long', { max: MAX_NAME }))
  if (given.birth_date && !isValidCalendarDate(given.birth_date)) {
    throw new Error(t('errTravel.participant_birth_date_invalid'))
  }
  const profile = {
    full_name: name,
    birth_date: given.birth_date || null,
    price_kurus: participantKurus(given.price_kurus, 'errTravel.participant_price_invalid'),
    phone: optionalText(given.phone, MAX_TEXT),
    email: optionalText(given.email, MAX_TEXT),
    national_id: optionalText(given.national_id, MAX_TEXT),
    notes: optionalText(given.notes, MAX_NOTES),
  }
  // A tour with an agency account refuses a price above 0 for its participants, but still takes
  // them at a price of 0.
  if (profile.price_kurus > 0 && parent.kind === 'tour' && getTourById(parent.id)?.agency_cari_account_id) {
    throw new Error(t('errTravel.participant_agency_tour_price'))
  }
  return profile
}

/**
 * No account is a valid answer here. Whether one is needed depends on what stays unpaid, which
 * assertRestIsOwed decides.
 */
export function resolveCariId(id: unknown): number | null {
  if (isEmpty(id)) return null
  const account = getCariAccountById(Number(id))
  if (!account) throw new Error(t('errTravel.participant_cari_not_found'))
  return account.id
}

/**
 * With a price of 5_000_00 and 4_999_99 paid, the 1 kuruş left already needs an account to owe it.
 * Paid in full, none is needed.
 */
export function assertRestIsOwed(restKurus: number, cariId: number | null): void {
  if (restKurus > 0 && !cariId) throw new Error(t('errTravel.participant_cari_required'))
}

/**
 * The fields are checked in the order written, so a request with both a bad account and a bad date
 * is refused for the account.
 */
export function validatePaymentFields(method: PaymentMethod, date: unknown): Omit<CheckedPayment, 'amount_kurus'> {
  return {
    payment_type: checkPaymentType(method.payment_type, PAYMENT_TEXTS),
    cash_account_id: checkCashAccount(method.cash_account_id, PAYMENT_TEXTS),
    transaction_date: checkPaymentDate(date ?? todayLocal(), PAYMENT_TEXTS),
  }
}

/**
 * The caller names the refusal, so that one limit serves amounts with different messages.
 * 100_000_000_001 is one above it and is refused.
 */
export function participantKurus(value: unknown, refusal: TextKey): number {
  return wholeNumber(value, refusal, MAX_PRICE_KURUS)
}

function optionalText(value: unknown, max: number): string | null {
  // Null and undefined become empty text instead of the words. The length is measured after
  // trimming, and blank text ends as null.
  const text = String(value ?? '').trim()
  if (text.length > max) throw new Error(t('errTravel.participant_field_too_long', { max }))
  return text || null
}
