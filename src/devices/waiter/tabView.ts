import type { PreparationStatus } from '../../shared/api/lan/kitchen'
import type { WaiterLine, WaiterTabView } from '../../shared/api/lan/waiter'
import { buttonPart, buttonRow, el, notice, type Part, showParts } from '../common/dom'
import { formatQty } from '../common/format'
import { t } from '../common/texts'
import { changeQuantity, removeItem, sendToKitchen } from './actions'
import { showMenu } from './navigation'
import { cancelRequestSheet, confirmRelease, editNote } from './sheets'
import { money, state, whenIdle } from './state'

const ONE_UNIT = 1000
const STATUS_LOOKS: Record<PreparationStatus, string> = { pending: '', preparing: 'warning', ready: 'success' }

const orders = el('div.orders')
const footbar = el('footer.footbar')

export function renderTab(): HTMLElement[] {
  const { tab } = state
  if (!tab) return [notice(t('loading'))]
  showParts(orders, [
    ...tab.items.map(
      (line): Part => ({ key: line.id, draw: () => el('div.order'), update: node => renderItem(node, tab, line) }),
    ),
    tab.items.length === 0 && { key: null, draw: () => notice(t('waiter_empty_tab')) },
  ])
  renderFoot(tab)
  return [orders, footbar]
}

function renderItem(node: HTMLElement, tab: WaiterTabView, line: WaiterLine): void {
  const title = `${formatQty(line.quantity_milliunit)}× ${line.name}`
  const amount = money(line.net_kurus)
  const note = line.item_note
  node.classList.toggle('off', line.is_paid)
  showParts(node, [
    { key: [title, amount], draw: () => el('p.entry', {}, el('b', {}, title), el('span.sum', {}, amount)) },
    note !== null && { key: { note }, draw: () => el('p.remark', {}, note) },
    { key: [line.is_paid, line.kitchen_status, line.cancel_request], draw: () => renderState(line) },
    !line.is_paid && buttonRow(lineButtons(tab, line)),
  ])
}

function renderState(line: WaiterLine): HTMLElement {
  const request = line.cancel_request && el('span.badge.warning', {}, t(`waiter_cancel_${line.cancel_request}`))
  return el('div.bar', {}, statusLabel(line), request)
}

function statusLabel({ is_paid, kitchen_status }: WaiterLine): HTMLElement {
  if (is_paid) return el('span.badge', {}, t('waiter_paid'))
  if (!kitchen_status) return el('span.badge.info', {}, t('waiter_unsent'))
  return el('span', { className: `badge ${STATUS_LOOKS[kitchen_status]}` }, t(`waiter_status_${kitchen_status}`))
}

function lineButtons(tab: WaiterTabView, line: WaiterLine): (Part | false)[] {
  const step = (milliunit: number) => () => changeQuantity(tab, line, line.quantity_milliunit + milliunit)
  const remove = () => removeItem(tab, line)
  const askToCancel = whenIdle(() => cancelRequestSheet(tab, line))
  const more = buttonPart('btn icon', '+', whenIdle(step(ONE_UNIT)))
  if (line.sent) {
    return [more, line.cancel_request !== 'pending' && buttonPart('btn', t('waiter_cancel_request'), askToCancel)]
  }
  return [
    // Another button, so that a colleague's tap cannot turn "one less" into "none" under the finger.
    line.quantity_milliunit > ONE_UNIT
      ? buttonPart('btn icon', '−', whenIdle(step(-ONE_UNIT)))
      : { ...buttonPart('btn icon', '−', whenIdle(remove)), key: 'remove by minus' },
    more,
    buttonPart('btn', t('waiter_note_edit'), () => editNote(tab, line)),
    buttonPart('btn danger', t('waiter_remove'), whenIdle(remove)),
  ]
}

function renderFoot(tab: WaiterTabView): void {
  const hasDeposits = tab.deposit_kurus > 0
  const label = t(hasDeposits ? 'waiter_remaining' : 'waiter_total')
  const amount = money(hasDeposits ? tab.remaining_kurus : tab.total_kurus)
  const depositNote = t('waiter_deposit_note', { amount: money(tab.deposit_kurus) })
  showParts(footbar, [
    { key: [label, amount], draw: () => el('p', {}, el('span', {}, label), el('b.sum', {}, amount)) },
    hasDeposits && { key: depositNote, draw: () => el('p.muted', {}, depositNote) },
    buttonRow(footButtons(tab)),
  ])
}

function footButtons(tab: WaiterTabView): (Part | false)[] {
  const release = whenIdle(() => confirmRelease(tab))
  const send = whenIdle(() => sendToKitchen(tab))
  const count = tab.unsent_count
  return [
    tab.items.length === 0 && buttonPart('btn danger', t('waiter_release'), release),
    buttonPart('btn', t('waiter_add_items'), whenIdle(showMenu)),
    buttonPart('btn primary', t('waiter_send_count', { count }), send, { disabled: count === 0 }),
  ]
}
