import type { DealStatus, ListingType } from '../../../../shared/api/emlak'
import { statement } from '../../../database/db'
import { timeStamp } from '../../../database/rows'

export const FULFILS: Partial<Record<DealStatus, ListingType>> = { kiralandi: 'kiralik', satildi: 'satilik' }

/** Customers whose request the property no longer fulfils are looking again. A deleted property has no status. */
export function reopenLinkedRequests(propertyId: number, status?: DealStatus): void {
  statement(`
    UPDATE real_estate_requests SET status = 'aktif', matched_property_id = NULL, updated_at = @now
    WHERE matched_property_id = @propertyId AND status = 'karsilandi' AND request_type IS NOT @fulfilled`).run({
    propertyId,
    fulfilled: (status && FULFILS[status]) ?? null,
    now: timeStamp(),
  })
}
