import './kitchen.css'
import type { KitchenErrorCode, KitchenTicket, PreparationStatus } from '../../shared/api/lan/kitchen'
import type { WebTextKey } from '../../shared/api/lan/protocol'
import { el, messageLine, notice, showParts, showScreen } from '../common/dom'
import { boot, languageSelect, sessionLost } from '../common/page'
import { request } from '../common/request'
import { signOutButton } from '../common/signOutButton'
import { t } from '../common/texts'
import { type ConnectionState, connect, type Feed } from './feed'
import { beep, isSoundOn, toggleSound, unlockAudio } from './sound'
import { renderTicket, showAge } from './ticketCard'

/** The kitchen display: a board with a card for each ticket. */

const ERROR_TEXTS: Record<KitchenErrorCode, WebTextKey> = {
  KITCHEN_ITEM_NOT_FOUND: 'err_not_found',
  KITCHEN_TAB_CLOSED: 'err_closed',
  KITCHEN_ITEM_NOT_SENT: 'err_closed',
  KITCHEN_STATUS_INVALID: 'err_generic',
}
const DOT_LOOKS: Record<ConnectionState, string> = { live: 'in', polling: 'warning', offline: 'out' }

const indicator = el('span.connection.arriving', { role: 'status' })
const message = messageLine()
let board: HTMLElement
let cards: HTMLElement[] = []

let feed: Feed | null = null
let connection: ConnectionState = 'offline'
/** Null until the session's first list. */
let orders: KitchenTicket[] | null = null
let loadedAt = 0

boot({
  role: 'kitchen',
  title: 'page_title',
  loginTitle: 'login_title',
  languageKey: 'kds_lang',
  probePath: '/api/orders',
  start,
  render,
  stop,
})
setInterval(tick, 1000)
// Any tap will do, also the one that signs in or that counts for nothing.
document.addEventListener('click', unlockAudio, { capture: true })

function start(): void {
  connection = 'offline'
  render()
  feed = connect({ onOrders: applyOrders, onState: showConnection, onSessionLost: sessionLost })
}

function stop(): void {
  feed?.disconnect()
  feed = null
  orders = null
}

function render(): void {
  const tools = el('div.tools', {}, soundButton(), languageSelect(), signOutButton(message))
  board = el('main.tickets')
  showScreen(el('header.topbar', {}, el('h1', {}, t('page_title')), indicator, tools, message.node), board)
  message.show('')
  showConnection(connection)
  renderBoard()
}

function soundButton(): HTMLElement {
  const label = () => t(isSoundOn() ? 'sound_on' : 'sound_off')
  const button = el('button.btn.quiet', {}, label())
  button.onclick = () => {
    toggleSound()
    button.textContent = label()
  }
  return button
}

function showConnection(state: ConnectionState): void {
  connection = state
  const text = t(`conn_${state}`)
  showParts(indicator, [{ key: text, draw: () => el('span', {}, el(`i.dot.${DOT_LOOKS[state]}`), text) }])
}

function applyOrders(list: KitchenTicket[]): void {
  const knownKeys = orders?.map(ticket => ticket.key)
  if (knownKeys && list.some(ticket => !ticket.all_ready && !knownKeys.includes(ticket.key))) beep()
  orders = list
  loadedAt = Date.now()
  message.show('')
  renderBoard()
}

function renderBoard(): void {
  if (!orders) return
  cards = showParts(board, [
    ...orders.map(({ key }) => ({ key, draw: () => el('section', { tabIndex: -1 }) })),
    orders.length === 0 && { key: null, draw: () => notice(t('empty')) },
  ])
  for (const [index, ticket] of orders.entries()) renderTicket(cards[index]!, ticket, setStatus)
  tick()
}

function tick(): void {
  const secondsSinceLoad = Math.max(0, Math.floor((Date.now() - loadedAt) / 1000))
  for (const [index, ticket] of (orders ?? []).entries()) {
    showAge(cards[index]!, ticket, ticket.age_seconds + secondsSinceLoad)
  }
}

async function setStatus(item_ids: number[], status: PreparationStatus): Promise<void> {
  const answer = await request('/api/items/status', { item_ids, status })
  if (!answer) message.show(t('err_generic'))
  else if (answer.status === 401) sessionLost()
  else {
    await feed?.fetchOrders()
    if (!answer.isOk) message.show(t(ERROR_TEXTS[answer.data.error as KitchenErrorCode] ?? 'err_generic'))
  }
}
