import type { Tour, TourFields, TourType } from '../../../shared/api/turizm'
import { agencyShare } from '../../../shared/travelAmounts'
import { t } from '../../i18n'
import { nonNegativeAmountError, rateError, requiredError, wholeNumberError } from '../../kit/checks'
import type { FieldErrors } from '../../kit/useForm'
import { formatKurus, parseAmountToKurusOrZero } from '../../utils/money'
import { parseRate, parseWholeNumber } from '../../utils/parseNumber'

type TourFormValues = ReturnType<typeof tourFormValues>

export function tourFormValues(stored: Tour | undefined, defaultType: TourType) {
  return {
    type: stored ? stored.type || 'tur' : defaultType,
    name: stored?.name ?? '',
    details: stored?.details ?? '',
    start_date: stored?.start_date ?? '',
    end_date: stored?.end_date ?? '',
    agency_cari_account_id: String(stored?.agency_cari_account_id ?? ''),
    agency_commission: stored?.agency_commission_bp ? String(stored.agency_commission_bp / 100).replace('.', ',') : '',
    capacity: String(stored?.capacity ?? ''),
    sold_pax: String(stored?.sold_pax ?? ''),
    price_per_person: stored ? formatKurus(stored.price_per_person_kurus) : '',
    notes: stored?.notes ?? '',
  }
}

/** An agency pays for the seats that it sold, whoever is on the list; otherwise the participants are the count. */
export function isSoldDerived(values: TourFormValues, participantCount: number): boolean {
  return participantCount > 0 && !values.agency_cari_account_id
}

export function estimateKurus(values: TourFormValues, participantCount: number): number {
  return parseAmountToKurusOrZero(values.price_per_person) * soldCount(values, participantCount)
}

export function commissionError({ agency_cari_account_id, agency_commission }: TourFormValues): string | undefined {
  return agency_cari_account_id ? rateError(agency_commission, t('turizm.tur_commission_invalid')) : undefined
}

export function commissionHint(values: TourFormValues, grossKurus: number): string {
  if (grossKurus <= 0) return t('turizm.tur_commission_hint')
  const { commissionKurus, netKurus } = agencyShare(grossKurus, commissionBp(values))
  return t('turizm.tur_commission_preview', { commission: formatKurus(commissionKurus), net: formatKurus(netKurus) })
}

export function checkTour(values: TourFormValues, participantCount: number): FieldErrors<TourFormValues> {
  return {
    name: requiredError(values.name, t('turizm.tur_name_required')),
    agency_commission: commissionError(values),
    capacity: wholeNumberError(values.capacity, { min: 1 }),
    sold_pax: isSoldDerived(values, participantCount) ? undefined : wholeNumberError(values.sold_pax),
    price_per_person: nonNegativeAmountError(values.price_per_person),
  }
}

export function toTourFields(values: TourFormValues, participantCount: number): Required<TourFields> {
  return {
    name: values.name.trim(),
    type: values.type,
    details: values.details.trim() || null,
    start_date: values.start_date || null,
    end_date: values.end_date || null,
    agency_cari_account_id: Number(values.agency_cari_account_id) || null,
    agency_commission_bp: commissionBp(values),
    notes: values.notes.trim() || null,
    capacity: parseWholeNumber(values.capacity),
    sold_pax: soldCount(values, participantCount),
    price_per_person_kurus: parseAmountToKurusOrZero(values.price_per_person),
  }
}

function soldCount(values: TourFormValues, participantCount: number): number {
  return isSoldDerived(values, participantCount) ? participantCount : (parseWholeNumber(values.sold_pax) ?? 0)
}

function commissionBp(values: TourFormValues): number {
  if (!values.agency_cari_account_id || commissionError(values)) return 0
  return Math.round(parseRate(values.agency_commission)! * 100)
}
