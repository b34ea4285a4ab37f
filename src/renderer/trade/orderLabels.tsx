import { PAYMENT_TYPES, type PaymentType } from '../../shared/api/trade'
import { PAYMENT_TYPE_KEYS } from '../../shared/labels'
import { t } from '../i18n'
import { StatusBadge } from '../kit/StatusBadge'
import { formatQuantityWithUnit } from '../utils/formatQuantity'
import { optionList, PAYMENT_TYPE_LABELS } from '../utils/labels'

export const ORDER_PAYMENT_OPTIONS = optionList(PAYMENT_TYPES.map(type => [type, PAYMENT_TYPE_KEYS[type]]))

export function PaymentBadge({ type }: { type: PaymentType }) {
  return <StatusBadge tone={type === 'cari' ? 'info' : 'neutral'}>{PAYMENT_TYPE_LABELS[type] ?? type}</StatusBadge>
}

/** Names aren't escaped and may hold either separator, so one ends only where a quantity follows. */
const NAMED_LINE = /(.+?)::(\d+)::(.*?)(?:;;|$)/gs

/** "Flour — 2 kg", "Flour 2 kg, Salt 1 kg +3 items" */
export function summarizeProductNames(productNames: string | null | undefined): string {
  const lines = [...(productNames ?? '').matchAll(NAMED_LINE)]
  const separator = lines.length === 1 ? ' — ' : ' '
  const named = lines
    .slice(0, 2)
    .map(([, name, milliunit, unit]) => name + separator + formatQuantityWithUnit(Number(milliunit), unit))
  const more = lines.length > 2 ? ` ${t('common.more_items', { count: lines.length - 2 })}` : ''
  return named.join(', ') + more || '-'
}
