import './shop.css'
import type { ShopInfo } from '../../shared/api/lan/shop'
import { selectEnteredNumbers, shortenPastedNumbers } from '../../shared/numberFields'
import { catchStrayScans } from '../../shared/strayScans'
import { buttonPart, el, showNodes, showParts, showScreen } from '../common/dom'
import { boot, languageSelect } from '../common/page'
import { closeSheet } from '../common/sheet'
import { signOutButton } from '../common/signOutButton'
import { t } from '../common/texts'
import { noteField, renderListCard } from './listCard'
import { loadAll, loadInfo } from './loading'
import { renderRecentCard } from './recentCard'
import { renderScanCard } from './scanCard'
import { captureKey, resetScan } from './scanning'
import { changeList, message, money, requestIds, state, type View } from './state'

/** The deli's till: selling by barcode, taking goods in, and the latest sales. */

const VIEWS: View[] = ['sale', 'stockin', 'recent']

const bar = el('header.topbar')
const tabs = el('nav.bar')
const body = el('main')

state.redraw = render
catchStrayScans()
selectEnteredNumbers()
shortenPastedNumbers()
document.addEventListener('keydown', captureKey)
boot({
  role: 'shop',
  title: 'shop_page_title',
  loginTitle: 'shop_login_title',
  languageKey: 'shp_lang',
  probePath: '/api/shop/info',
  start,
  render,
  // The lists outlive a session that has expired.
  stop: closeSheet,
})

function start(info: ShopInfo | null): void {
  state.info = info ?? state.info
  showScreen(bar, body)
  enter('sale')
  if (info) loadAll()
  else loadInfo()
}

function setView(view: View): void {
  enter(view)
  if (view === 'recent') {
    // Whoever has seen there what became of a payment without an answer will not mean to repeat it.
    requestIds.noteChange('sale')
    loadInfo()
  } else loadAll()
}

function enter(view: View): void {
  state.view = view
  message.show('')
  resetScan()
}

function render(): void {
  const { view } = state
  renderBar()
  showNodes(body, view === 'recent' ? [renderRecentCard()] : [renderScanCard(view), renderListCard(view)])
}

function renderBar(): void {
  const { count, total_kurus } = state.info.today
  const today = t('shop_today', { count, total: money(total_kurus) })
  showParts(bar, [
    { key: 'title', draw: () => el('h1', {}, t('shop_page_title')) },
    { key: 'tabs', draw: () => tabs },
    { key: today, draw: () => el('p.today', {}, today) },
    { key: 'language', draw: languageSelect },
    { key: 'sign out', draw: () => signOutButton(message, emptyLists) },
    { key: 'message', draw: () => message.node },
  ])
  showParts(
    tabs,
    VIEWS.map(view => buttonPart('chip', t(`shop_tab_${view}`), () => setView(view), { pressed: view === state.view })),
  )
}

function emptyLists(): void {
  noteField.value = ''
  changeList('sale', [])
  changeList('stockin', [])
}
