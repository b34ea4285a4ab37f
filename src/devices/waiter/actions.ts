import type { SendAnswer, TabAnswer, WaiterLine, WaiterMenuItem } from '../../shared/api/lan/waiter'
import { doubtNextTap, expectChange } from '../common/taps'
import { t } from '../common/texts'
import { doubtTab, refreshCurrent, showTab, showTables, takeTab } from './navigation'
import { call, message, openTableKey, requestIds, state, type TabName, tabPath } from './state'

/** All that a waiter writes. An action names its tab, since another one may show by the time that it has its turn. */

interface Write {
  path: string
  body?: object
  /** Of an action that carries a request id. */
  key?: string
}

let lastAction: Promise<unknown> = Promise.resolve()

export function openTable(name: string): void {
  act<TabAnswer>({ path: '/api/waiter/tabs', body: { table_no: name }, key: openTableKey(name) }, ({ tab }) => {
    // Without tables, the waiter has signed out meanwhile.
    if (!state.tables) return
    expectChange()
    showTab(tab)
  })
}

export async function addItem(tab: TabName, item: WaiterMenuItem, units: number, note: string): Promise<boolean> {
  const body = { menu_item_id: item.id, quantity_milliunit: units * 1000, item_note: note || undefined }
  const write = replayed(`${tabPath(tab.id)}/items`, body)
  if (showsTabInstead(tab, write.key)) return false
  return act(write, () => message.show(t('waiter_added', { name: item.name }), 'success'))
}

export function changeQuantity(tab: TabName, line: WaiterLine, quantity_milliunit: number): void {
  const write = replayed(`${linePath(tab, line)}/quantity`, { quantity_milliunit })
  if (!(line.sent && showsTabInstead(tab, write.key))) act(write)
}

export function removeItem(tab: TabName, line: WaiterLine): void {
  act({ path: `${linePath(tab, line)}/remove` })
}

export function saveNote(tab: TabName, line: WaiterLine, note: string): void {
  act({ path: `${linePath(tab, line)}/note`, body: { note } })
}

export function requestCancel(tab: TabName, line: WaiterLine, reason: string): void {
  act(replayed(`${linePath(tab, line)}/cancel-request`, { reason }), () =>
    message.show(t('waiter_cancel_requested'), 'success'),
  )
}

export function sendToKitchen(tab: TabName): void {
  act<SendAnswer>(replayed(`${tabPath(tab.id)}/send`), ({ count }) =>
    message.show(t('waiter_sent_ok', { count }), 'success'),
  )
}

export function releaseTable(tab: TabName): void {
  act(replayed(`${tabPath(tab.id)}/release`), () => {
    expectChange()
    showTables({ isQuiet: true })
    message.show(t('waiter_released_ok'), 'success')
  })
}

/** One action after the other. Answers whether it succeeded. */
function act<Data extends Partial<TabAnswer>>(write: Write, onDone?: (answer: Data) => void): Promise<boolean> {
  const earlierMessage = message.node.textContent
  const waits = state.actionCount++ > 0
  const action = lastAction.then(async () => {
    const isRepeat = write.key !== undefined && requestIds.isUnanswered(write.key)
    const answer = await send<Data>(write)
    if (!answer) return false
    // What the action before this one has said is still unread.
    if (!waits || message.node.textContent === earlierMessage) message.show('')
    onDone?.(answer)
    if (answer.tab) takeTab(answer.tab, { isCurrent: !isRepeat })
    // The answer to a repetition is the stored one, which may be a minute old.
    if (isRepeat) refreshCurrent({ isQuiet: true })
    return true
  })
  lastAction = action
  return action
}

async function send<Data>({ path, body = {}, key }: Write): Promise<Data | null> {
  let isViewOutdated = false
  const onRefusal = (status: number) => {
    isViewOutdated = status === 404 || status === 409
    return false
  }
  doubtTab()
  const answer = await call<Data>(path, { body, key, onRefusal })
  doubtTab()
  state.actionCount--
  if (isViewOutdated) refreshCurrent()
  return answer
}

/** Where a repetition could order twice, the waiter gets to see what has arrived. */
function showsTabInstead(tab: TabName, key: string): boolean {
  if (!requestIds.mayBookTwice(key)) return false
  doubtNextTap()
  showTab(tab)
  return true
}

function replayed(path: string, body: object = {}): Required<Write> {
  return { path, body, key: `${path}|${JSON.stringify(body)}` }
}

function linePath(tab: TabName, line: WaiterLine): string {
  return `${tabPath(tab.id)}/items/${line.id}`
}
