import type { ParticipantFields, ParticipantView } from '../../../shared/api/turizm'
import { t } from '../../i18n'
import { nonNegativeAmountError, requiredError } from '../../kit/checks'
import type { FieldErrors } from '../../kit/useForm'
import { formatCurrency, formatKurus, parseAmountToKurusOrZero } from '../../utils/money'
import { checkUpfront, emptyUpfront } from '../money/upfrontPayment'

type ParticipantFormValues = ReturnType<typeof participantFormValues>

export function participantFormValues(
  stored: ParticipantView | undefined,
  defaultPriceKurus = 0,
  accountId?: number | null,
) {
  const priceKurus = stored?.price_kurus ?? defaultPriceKurus
  return {
    full_name: stored?.full_name ?? '',
    birth_date: stored?.birth_date ?? '',
    phone: stored?.phone ?? '',
    email: stored?.email ?? '',
    national_id: stored?.national_id ?? '',
    price: stored || priceKurus > 0 ? formatKurus(priceKurus) : '',
    notes: stored?.notes ?? '',
    cari_account_id: String(accountId ?? ''),
    ...emptyUpfront(),
  }
}

/** What stays unpaid needs an account to carry it, and whoever has paid can't be given one any more. */
export function participantMoney(values: ParticipantFormValues, stored?: ParticipantView) {
  const priceKurus = parseAmountToKurusOrZero(values.price)
  const paidKurus = stored?.paid_kurus ?? 0
  const remainderKurus = priceKurus - paidKurus - parseAmountToKurusOrZero(values.paid)
  const hasPayments = paidKurus > 0
  const isStuck = hasPayments && !stored?.cari_account_id && remainderKurus > 0
  const stuckText = isStuck ? t('turizm.katilimci_edit_cari_stuck', { paid: formatCurrency(paidKurus) }) : undefined
  return { priceKurus, paidKurus, remainderKurus, hasPayments, stuckText }
}

export function validateParticipantForm(
  values: ParticipantFormValues,
  stored?: ParticipantView,
): FieldErrors<ParticipantFormValues> {
  const { priceKurus, paidKurus, remainderKurus, stuckText } = participantMoney(values, stored)
  const belowPaid = t('turizm.katilimci_price_below_paid', { paid: formatCurrency(paidKurus) })
  const price = nonNegativeAmountError(values.price) ?? (priceKurus < paidKurus ? belowPaid : stuckText)
  const upfront = checkUpfront(values, Math.max(priceKurus, 0), 'turizm.katilimci_paid_exceeds')
  const lacksAccount = !price && !upfront.paid && remainderKurus > 0 && !values.cari_account_id
  return {
    full_name: requiredError(values.full_name, t('turizm.katilimci_name_required')),
    price,
    ...upfront,
    cari_account_id: lacksAccount ? t('turizm.katilimci_cari_required') : undefined,
  }
}

export function toParticipantFields(values: ParticipantFormValues): ParticipantFields {
  return {
    full_name: values.full_name.trim(),
    birth_date: values.birth_date || null,
    phone: values.phone.trim() || null,
    email: values.email.trim() || null,
    national_id: values.national_id.trim() || null,
    price_kurus: parseAmountToKurusOrZero(values.price),
    notes: values.notes.trim() || null,
    cari_account_id: Number(values.cari_account_id) || null,
  }
}
