import type { TabAnswer, TablesAnswer, WaiterMenu, WaiterTabView } from '../../shared/api/lan/waiter'
import { ReadSeries, type Reload } from '../common/call'
import { closeSheet } from '../common/sheet'
import { t } from '../common/texts'
import { call, isBusy, message, openTableKey, requestIds, state, type TabName, tabPath } from './state'

/** Which view shows, and keeping what it shows up to date. */

const tablesReads = new ReadSeries()
const tabReads = new ReadSeries()

export function showTables(reload: Reload = {}): void {
  forgetTab()
  enter('tables')
  loadTables(reload)
}

export function showTab(tab: TabName): void {
  if (tab.id !== state.chosen?.id) forgetTab()
  state.chosen = tab
  enter('tab')
  loadTab()
}

export function showMenu(): void {
  enter('menu')
  if (!state.menu) loadMenu()
}

export function leaveViews(): void {
  closeSheet()
  forgetTab()
  tablesReads.supersede()
  Object.assign(state, { view: 'tables', tables: null })
}

/** The menu view is left in peace, and a slow read gets its time: the next one would supersede it. */
export function poll(): void {
  const reads = state.view === 'tables' ? tablesReads : tabReads
  if (state.view !== 'menu' && !reads.awaited && !isBusy() && !document.hidden) refreshCurrent()
}

export function refreshCurrent(reload: Reload = {}): void {
  if (state.view === 'tables') loadTables(reload)
  else loadTab(reload)
}

export async function loadMenu(): Promise<void> {
  state.menu = (await call<WaiterMenu>('/api/waiter/menu')) ?? state.menu
  state.redraw()
}

/** An action begins or ends: what was read before may be wrong now. */
export function doubtTab(): void {
  tabReads.supersede()
  state.isTabCurrent = false
}

export function takeTab(tab: WaiterTabView, { isCurrent }: { isCurrent: boolean }): void {
  if (tab.id !== state.chosen?.id) return
  Object.assign(state, { chosen: tab, tab, isTabCurrent: isCurrent })
  showState()
}

async function loadTables(reload: Reload): Promise<void> {
  const answer = await call<TablesAnswer>('/api/waiter/tables', { ...reload, series: tablesReads })
  if (!answer) return
  state.tables = answer.tables
  state.redraw()
}

async function loadTab(reload: Reload = {}): Promise<void> {
  if (!state.chosen) return
  const answer = await call<TabAnswer>(tabPath(state.chosen.id), { ...reload, series: tabReads, onRefusal })
  if (answer) takeTab(answer.tab, { isCurrent: !isBusy() })

  function onRefusal(status: number): boolean {
    if (status === 404 || status === 409) {
      showTables()
      message.show(t('waiter_err_tab_gone'))
    }
    return true
  }
}

function forgetTab(): void {
  doubtTab()
  Object.assign(state, { chosen: null, tab: null })
}

function enter(view: typeof state.view): void {
  closeSheet()
  state.view = view
  message.show('')
  showState()
  scrollTo(0, 0)
}

function showState(): void {
  state.redraw()
  if (state.view !== 'tab' || !state.tab || !state.isTabCurrent) return
  // The waiter now sees what has arrived. The next tap is a new order, and a kept id would swallow it.
  requestIds.releaseAllOf(`${tabPath(state.tab.id)}/`)
  requestIds.releaseRequestId(openTableKey(state.tab.table_no))
}
