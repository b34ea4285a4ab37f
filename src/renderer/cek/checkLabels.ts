import type { CheckStatus, CheckType } from '../../shared/api/cek'
import { labelMap } from '../../shared/labels'
import { type TextKey, t } from '../i18n'
import type { StatusBadgeTone } from '../kit/StatusBadge'
import { optionList } from '../utils/labels'

const TYPES: [CheckType, TextKey][] = [
  ['received', 'cek.received_short'],
  ['issued', 'cek.given_short'],
]
export const CHECK_TYPE_OPTIONS = optionList(TYPES)
export const CHECK_TYPE_LABELS = labelMap(Object.fromEntries(TYPES), t)
export const CHECK_TYPE_TONES: Record<CheckType, StatusBadgeTone> = { received: 'info', issued: 'neutral' }

const STATUSES: [CheckStatus, TextKey][] = [
  ['pending', 'cek.status_pending'],
  ['cleared', 'cek.status_collected'],
  ['cancelled', 'cek.status_cancelled'],
  ['bounced', 'cek.status_bounced'],
]
export const CHECK_STATUS_OPTIONS = optionList(STATUSES)
export const CHECK_STATUS_LABELS = labelMap(Object.fromEntries(STATUSES), t)
export const CHECK_STATUS_TONES: Record<CheckStatus, StatusBadgeTone> = {
  pending: 'warning',
  cleared: 'success',
  cancelled: 'muted',
  bounced: 'danger',
}
