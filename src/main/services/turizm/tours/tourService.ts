import type { Done, DoneMany } from '../../../../shared/api/contract'
import type { Tour, TourFields } from '../../../../shared/api/turizm'
import { BASIS_POINTS_PER_WHOLE } from '../../../../shared/travelAmounts'
import { inTransaction, statement } from '../../../database/db'
import { insertRow, markDeleted, updateRow } from '../../../database/rows'
import { t } from '../../../i18n'
import { isValidCalendarDate } from '../../../utils/dateUtils'
import { amountKurus, idOrNull, isEmpty, requiredText, wholeNumber } from '../../../utils/fields'
import { allOrNone, getCariAccountById, settleAccountsOnce } from '../../cari/cariService'
import { cancelDebt } from '../../recordMoney/keepDebt'
import { participantTotals } from '../money/paid'
import { SERVICE_REFS } from '../money/serviceRefs'
import { cancelAutoCashForDelete, countManualRows } from '../money/turizmAutoCash'
import { removeParentParticipants } from '../participants/participantRows'
import { requireTour } from './tourLists'
import { incomeOwner, syncTourMoney } from './tourMoney'

export { getTourById, getTourSummary, listTourNames, listTours } from './tourLists'
export { recordAgencyPayment } from './tourMoney'

export function createTour(data: TourFields): Tour {
  const columns = tourColumns(data)
  return inTransaction(() => {
    const id = insertRow('tours', columns)
    syncTourMoney(id)
    return requireTour(id)
  })
}

export function updateTour(id: number, data: TourFields): Tour {
  const stored = requireTour(id)
  const columns = tourColumns(data, stored)
  const agencyId = columns.agency_cari_account_id
  const participants = participantTotals('tour_id', id)
  if (agencyId && agencyId !== stored.agency_cari_account_id && participants.participant_price_kurus > 0) {
    throw new Error(t('errTravel.tour_agency_priced_participants'))
  }
  const seats = editedSeats(stored, {
    hasAgency: agencyId !== null,
    typed: isEmpty(data.sold_pax) ? null : columns.sold_pax,
    participantCount: participants.participant_count,
  })
  return inTransaction(() => {
    updateRow('tours', id, { ...columns, ...seats })
    syncTourMoney(id)
    return requireTour(id)
  })
}

export function softDeleteTour(id: number): Done {
  const tour = requireTour(id)
  if (countManualRows(incomeOwner(id)) > 0) throw new Error(t('errTravel.tour_has_cash_movements'))
  const count = countLinkedServices(id)
  if (count > 0) throw new Error(t('errTravel.tour_has_linked_services', { count }))
  return settleAccountsOnce(() => {
    removeParentParticipants('tour_id', id)
    cancelDebt(tour.related_cari_transaction_id)
    cancelAutoCashForDelete(incomeOwner(id), 'errTravel.label_tour')
    markDeleted('tours', id)
    return { success: true }
  })
}

export function bulkDeleteTours(ids: readonly number[]): DoneMany {
  return allOrNone(ids, softDeleteTour)
}

/** Checks what a form gave, over the stored tour unless it is new. */
function tourColumns(data: TourFields, stored?: Tour) {
  const given = { ...stored, ...data }
  const name = requiredText(data.name ?? stored?.name, 'errTravel.tour_name_required')
  const soldPax = isEmpty(data.sold_pax)
    ? (stored?.sold_pax ?? 0)
    : wholeNumber(data.sold_pax, 'errTravel.tour_sold_pax_invalid')
  const [start, end] = [given.start_date || null, given.end_date || null]
  // An older tour with a malformed date can still be saved in its other fields.
  if (start !== (stored?.start_date || null) || end !== (stored?.end_date || null)) assertDates(start, end)
  if (data.agency_cari_account_id && !getCariAccountById(Number(data.agency_cari_account_id))) {
    throw new Error(t('errTravel.tour_agency_not_found'))
  }
  return {
    name,
    type: given.type || 'tur',
    details: given.details || null,
    start_date: start,
    end_date: end,
    capacity: isEmpty(given.capacity) ? null : Number(given.capacity),
    sold_pax: soldPax,
    price_per_person_kurus: amountKurus(given.price_per_person_kurus),
    agency_cari_account_id: idOrNull(given.agency_cari_account_id),
    agency_commission_bp: wholeNumber(
      given.agency_commission_bp,
      'errTravel.tour_commission_invalid',
      BASIS_POINTS_PER_WHOLE,
    ),
    notes: given.notes || null,
  } satisfies Record<keyof TourFields, unknown>
}

function assertDates(start: string | null, end: string | null): void {
  if ([start, end].some(date => date && !isValidCalendarDate(date))) throw new Error(t('errTravel.tour_date_invalid'))
  if (start && end && end.slice(0, 10) < start.slice(0, 10)) throw new Error(t('errTravel.tour_end_before_start'))
}

/** Participants stand in place of a typed count, unless an agency sells the tour: then a parked count comes back. */
function editedSeats(
  { sold_pax, manual_sold_pax, agency_cari_account_id }: Tour,
  { hasAgency, typed, participantCount }: { hasAgency: boolean; typed: number | null; participantCount: number },
): Pick<Tour, 'sold_pax' | 'manual_sold_pax'> {
  // Left empty, the participants' own number would be parked next, and booked as income once they are all gone.
  if (!hasAgency && participantCount > 0) return { sold_pax: participantCount, manual_sold_pax: manual_sold_pax ?? 0 }
  if (!hasAgency) return { sold_pax: typed ?? sold_pax, manual_sold_pax }
  if (typed === null && agency_cari_account_id) return { sold_pax, manual_sold_pax }
  return { sold_pax: typed ?? manual_sold_pax ?? sold_pax, manual_sold_pax: null }
}

function countLinkedServices(id: number): number {
  const counts = Object.values(SERVICE_REFS).map(
    ({ table }) => `(SELECT COUNT(*) FROM ${table} WHERE tour_id = @id AND is_deleted = 0)`,
  )
  return statement<{ count: number }>(`SELECT ${counts.join(' + ')} AS count`).get({ id })!.count
}
