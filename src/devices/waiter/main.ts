import './waiter.css'
import type { WaiterMenu } from '../../shared/api/lan/waiter'
import { buttonPart, el, showNodes, showParts, showScreen } from '../common/dom'
import { boot, languageSelect } from '../common/page'
import { signOutButton } from '../common/signOutButton'
import { t } from '../common/texts'
import { renderMenu } from './menuView'
import { leaveViews, loadMenu, poll, showTab, showTables } from './navigation'
import { message, state } from './state'
import { renderTables } from './tablesView'
import { renderTab } from './tabView'

/** The waiter's phone: the tables, one table's tab, and the menu. */

const POLL_MS = 5000
const VIEWS = { tables: renderTables, tab: renderTab, menu: renderMenu }

const bar = el('header.topbar')
const body = el('main')
let pollTimer: number | undefined

state.redraw = render
boot({
  role: 'waiter',
  title: 'waiter_page_title',
  loginTitle: 'waiter_login_title',
  languageKey: 'wtr_lang',
  probePath: '/api/waiter/menu',
  start,
  render,
  stop,
})

function start(menu: WaiterMenu | null): void {
  state.menu = menu
  showScreen(bar, body)
  showTables()
  if (!menu) loadMenu()
  pollTimer = window.setInterval(poll, POLL_MS)
}

function stop(): void {
  clearInterval(pollTimer)
  leaveViews()
}

function render(): void {
  renderBar()
  showNodes(body, VIEWS[state.view]())
}

function renderBar(): void {
  const { chosen, view } = state
  const title = chosen?.table_no ?? t('waiter_tables_title')
  showParts(bar, [
    chosen && buttonPart('btn quiet', t('waiter_back'), () => (view === 'menu' ? showTab(chosen) : showTables())),
    { key: { title }, draw: () => el('h1', {}, title) },
    !chosen && { key: 'language', draw: languageSelect },
    !chosen && { key: 'sign out', draw: () => signOutButton(message) },
    { key: 'message', draw: () => message.node },
  ])
}
