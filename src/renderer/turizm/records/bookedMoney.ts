import type { ServiceColumns, ServiceFigures, TourListRow } from '../../../shared/api/turizm'

/** What goes out of the books with a record. Only automatic income does; any other keeps the record from being deleted. */

export function moneyOfService(record: ServiceColumns & ServiceFigures) {
  const isOwed = record.related_cari_transaction_id !== null || record.participant_count > 0
  return { cashKurus: record.paid_kurus, debtKurus: isOwed ? record.remaining_kurus : 0 }
}

export function moneyOfTour({ income_kurus, agency_remaining_kurus = 0 }: TourListRow) {
  return { cashKurus: income_kurus, debtKurus: agency_remaining_kurus }
}
