import type {
  TabAnswer,
  TabFigures,
  TablesAnswer,
  WaiterLine,
  WaiterMenu,
  WaiterTable,
  WaiterTabView,
} from '../../../../shared/api/lan/waiter'
import type { OpenTabDetail, OpenTabSummary, TabItem } from '../../../../shared/api/restoran'
import { foldText } from '../../../../shared/textFold'
import { getQuickNotes, listOpenTabs } from '../../restoran/masaService'
import { listCategories, listStoredItems } from '../../restoran/menuService'
import { listTables } from '../../restoran/tableService'
import { getCurrency } from '../../settings/currencySettings'

/** What a waiter sees. Every field is named, so that a new column never reaches a phone by itself. */

export function getMenu(): WaiterMenu {
  const items = listStoredItems({ is_active: true })
  const categories = listCategories().filter(({ id }) => items.some(item => item.category_id === id))
  return {
    categories: categories.map(({ id, name }) => ({ id, name })),
    items: items.map(({ id, category_id, name, price_kurus }) => ({
      id,
      category_id: categories.some(category => category.id === category_id) ? category_id : null,
      name,
      price_kurus,
    })),
    quick_notes: getQuickNotes(),
    currency: getCurrency().symbol,
  }
}

/** The defined tables, then the tabs that stand on none of them. */
export function getTables(): TablesAnswer {
  const tabs = listOpenTabs()
  const tabAt = new Map(tabs.map(tab => [foldText(tab.table_no), tab]))
  const names = listTables().map(table => table.name)
  const definedNames = new Set(names.map(foldText))
  const strays = tabs.filter(tab => !definedNames.has(foldText(tab.table_no)))
  return {
    tables: [
      ...names.map(name => ({ name, tab: summarize(tabAt.get(foldText(name))) })),
      ...strays.map(tab => ({ name: tab.table_no, tab: summarize(tab) })),
    ],
  }
}

export function tabAnswer(tab: OpenTabDetail): TabAnswer {
  return { tab: tabView(tab) }
}

function tabView(tab: OpenTabDetail): WaiterTabView {
  const { table_no, notes, guest_count, opened_at, items } = tab
  return { ...figuresOf(tab), table_no, notes, guest_count, opened_at, items: items.map(lineView) }
}

function summarize(tab: OpenTabSummary | undefined): WaiterTable['tab'] {
  return tab ? { ...figuresOf(tab), item_count: tab.item_count, ready_count: tab.ready_count } : null
}

function figuresOf({ id, total_kurus, remaining_kurus, deposit_kurus, unsent_count }: TabFigures): TabFigures {
  return { id, total_kurus, remaining_kurus, deposit_kurus, unsent_count }
}

function lineView(line: TabItem): WaiterLine {
  const { id, quantity_milliunit, unit_price_kurus, net_kurus, is_paid, is_comp, cancel_request_status } = line
  return {
    id,
    name: line.product_name,
    quantity_milliunit,
    unit_price_kurus,
    net_kurus,
    item_note: line.item_note || null,
    sent: line.sent_at !== null,
    kitchen_status: line.sent_at === null ? null : (line.kitchen_status ?? 'pending'),
    is_paid,
    is_comp,
    cancel_request: cancel_request_status === 'approved' ? null : cancel_request_status,
  }
}
