import type { DealStatus, ListingType } from '../../shared/api/emlak'
import { DEAL_STATUS_KEYS, LISTING_TYPE_KEYS, labelMap, PROPERTY_TYPE_KEYS } from '../../shared/labels'
import { t } from '../i18n'
import { StatusBadge, type StatusBadgeTone } from '../kit/StatusBadge'
import { optionList } from '../utils/labels'

export const PROPERTY_TYPE_LABELS = labelMap(PROPERTY_TYPE_KEYS, t)
export const PROPERTY_TYPE_OPTIONS = optionList(Object.entries(PROPERTY_TYPE_KEYS))
export const LISTING_TYPE_LABELS = labelMap(LISTING_TYPE_KEYS, t)
export const LISTING_TYPE_OPTIONS = optionList(Object.entries(LISTING_TYPE_KEYS))
const DEAL_STATUS_LABELS = labelMap(DEAL_STATUS_KEYS, t)
export const DEAL_STATUS_OPTIONS = optionList(Object.entries(DEAL_STATUS_KEYS))

const LISTING_BADGE_TONE: Record<ListingType, StatusBadgeTone> = { kiralik: 'warning', satilik: 'info' }
const TX_STATUS_BADGE_TONE: Record<DealStatus, StatusBadgeTone> = {
  portfoy: 'neutral',
  kiralandi: 'success',
  satildi: 'info',
  pasif: 'danger',
}

export function listingBadge(type: ListingType) {
  return <StatusBadge tone={LISTING_BADGE_TONE[type]}>{LISTING_TYPE_LABELS[type] ?? type}</StatusBadge>
}

export function dealBadge(status: DealStatus) {
  return <StatusBadge tone={TX_STATUS_BADGE_TONE[status]}>{DEAL_STATUS_LABELS[status] ?? status}</StatusBadge>
}

export function shortened(text: string | null, length: number, mark: string): string | null {
  return text && text.length > length ? text.slice(0, length) + mark : text
}
