import type { KitchenTicket, KitchenTicketItem, PreparationStatus } from '../../shared/api/lan/kitchen'
import type { WebTextKey } from '../../shared/api/lan/protocol'
import { el, showParts } from '../common/dom'
import { t } from '../common/texts'

const WARN_MIN = 5
const LATE_MIN = 10

type Step = [label: WebTextKey, to: PreparationStatus]
const NEXT_STEPS: Record<PreparationStatus, Step[]> = {
  pending: [
    ['btn_preparing', 'preparing'],
    ['btn_ready', 'ready'],
  ],
  preparing: [
    ['btn_ready', 'ready'],
    ['btn_undo', 'pending'],
  ],
  ready: [['btn_undo', 'preparing']],
}
const BUTTON_LOOKS: Partial<Record<WebTextKey, string>> = { btn_undo: 'btn quiet', btn_all_ready: 'btn primary' }
const STATUS_LOOKS: Record<PreparationStatus, string> = { pending: '', preparing: 'alert', ready: 'in' }

type SetStatus = (itemIds: number[], status: PreparationStatus) => Promise<void>

/** Brings the card up to date; what hasn't changed on it stays untouched. */
export function renderTicket(card: HTMLElement, ticket: KitchenTicket, setStatus: SetStatus): void {
  const { table_no, guest_count, notes, items } = ticket
  const openIds = items.filter(item => item.status !== 'ready').map(item => item.id)
  showParts(card, [
    { key: { table_no, guest_count }, draw: () => renderHead(ticket) },
    notes !== null && {
      key: { notes },
      draw: () => el('p.remark', {}, el('b', {}, `${t('table_note_label')}:`), ` ${notes}`),
    },
    ...items.map(item => ({ key: item, draw: () => renderItem(item, setStatus) })),
    openIds.length > 0 && { key: openIds, draw: () => statusButton(['btn_all_ready', 'ready'], openIds, setStatus) },
  ])
}

export function showAge(card: HTMLElement, ticket: KitchenTicket, ageSeconds: number): void {
  const minutes = Math.floor(ageSeconds / 60)
  const twoDigits = (number: number) => String(number).padStart(2, '0')
  card.className = `ticket ${ticket.all_ready ? 'done' : ageClass(minutes)}`
  card.querySelector('time')!.textContent = `${twoDigits(minutes)}:${twoDigits(ageSeconds % 60)}`
}

function ageClass(minutes: number): string {
  if (minutes >= LATE_MIN) return 'late'
  return minutes >= WARN_MIN ? 'warn' : ''
}

function renderHead({ table_no, guest_count }: KitchenTicket): HTMLElement {
  const guests = guest_count ? el('span', {}, t('guest_count', { count: guest_count })) : null
  return el('header', {}, el('b', {}, table_no), guests, el('time'))
}

function renderItem({ id, quantity, name, note, status }: KitchenTicketItem, setStatus: SetStatus): HTMLElement {
  return el(
    status === 'ready' ? 'div.order.done' : 'div.order',
    {},
    el(
      'p',
      {},
      el('span.count', {}, `${quantity}×`),
      el('b', {}, name),
      el('span', { className: STATUS_LOOKS[status] }, t(`status_${status}`)),
    ),
    note && el('p.remark', {}, note),
    el('div.foot', {}, ...NEXT_STEPS[status].map(step => statusButton(step, [id], setStatus))),
  )
}

function statusButton([label, status]: Step, itemIds: number[], setStatus: SetStatus): HTMLElement {
  const button = el('button', { className: BUTTON_LOOKS[label] ?? 'btn' }, t(label))
  button.onclick = async () => {
    // A button that is disabled or replaced drops the focus. On the card, a held Enter presses nothing more.
    const card = button.closest<HTMLElement>('.ticket')!
    card.focus({ preventScroll: true })
    button.disabled = true
    await setStatus(itemIds, status)
    button.disabled = false
  }
  return button
}
