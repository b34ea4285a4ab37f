import type { WaiterTable } from '../../shared/api/lan/waiter'
import { el, notice, showParts } from '../common/dom'
import { t } from '../common/texts'
import { showTab } from './navigation'
import { confirmOpen } from './sheets'
import { money, state, whenIdle } from './state'

const SHORT_NAME_LENGTH = 6

const tiles = el('div.tiles')

export function renderTables(): HTMLElement[] {
  const { tables } = state
  if (!tables) return [notice(t('loading'))]
  if (tables.length === 0) return [notice(t('waiter_no_tables'))]
  showParts(
    tiles,
    tables.map((table, index) => ({
      key: [index, table.name],
      draw: () => el('button.tile'),
      update: tile => renderTile(tile, table),
    })),
  )
  return [tiles]
}

function renderTile(tile: HTMLElement, table: WaiterTable): void {
  const { name, tab } = table
  tile.classList.toggle('busy', tab !== null)
  tile.onclick = whenIdle(() => (tab ? showTab({ id: tab.id, table_no: name }) : confirmOpen(name)))
  showParts(tile, [
    { key: name, draw: () => el(name.length > SHORT_NAME_LENGTH ? 'b.long' : 'b', {}, name) },
    { key: [tab, state.menu?.currency], draw: () => renderFigures(table) },
  ])
}

function renderFigures({ tab }: WaiterTable): HTMLElement {
  if (!tab) return el('span', {}, t('waiter_table_free'))
  const badges = [
    tab.unsent_count > 0 && t('waiter_unsent_count', { count: tab.unsent_count }),
    tab.ready_count > 0 && t('waiter_ready_count', { count: tab.ready_count }),
  ]
  const amount = money(tab.deposit_kurus > 0 ? tab.remaining_kurus : tab.total_kurus)
  return el('span', {}, el('b.sum', {}, amount), el('small', {}, badges.filter(Boolean).join(' · ')))
}
