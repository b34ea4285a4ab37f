/*
 * Keeps the list of restaurant tables: listing, finding by typed name, creating, renaming,
 * deleting, reordering and the first filling. Deleted tables stay as marked rows, and the checks
 * here read the live list through listTables. Tabs refer to a table by its name and not by its id,
 * which is why renaming and deleting look for an open tab first.
 */
import type { Done } from '../../../shared/api/contract'
import { MAX_TABLE_NAME_LENGTH, MAX_TABLES, type TableImport, type TableRow } from '../../../shared/api/restoran/tables'
import { foldText, foldTextAscii } from '../../../shared/textFold'
import { inTransaction, statement } from '../../database/db'
import { hasRow, timeStamp } from '../../database/rows'
import { t } from '../../i18n'
import { trimmedText } from '../../utils/fields'
import { insertRow, nextSortOrder, renumber, updateRow } from './rows'
import { findOpenTabAt, updateTab } from './tabs/tabRows'
import { requiredText, TABLE_NAME } from './texts'

const DEFAULT_TABLE_COUNT = 12

export function listTables(): TableRow[] {
  return statement<TableRow>(
    'SELECT id, name, sort_order FROM restaurant_tables WHERE is_deleted = 0 ORDER BY sort_order, id',
  ).all()
}

/** However it was typed: "bahce 2" is the table "Bahçe 2", unless another one is written so. */
export function findTableNamed(typedName: string): TableRow | undefined {
  const tables = listTables()
  const findBy = (fold: (name: string) => string) => tables.find(table => fold(table.name) === fold(typedName))
  // The whole list is tried with the stricter fold before the ASCII one gets a turn; among several
  // ASCII matches the first in list order wins.
  return findBy(foldText) ?? findBy(foldTextAscii)
}

export function createTable(typedName: string): TableRow {
  const name = requiredText(typedName, TABLE_NAME)
  // Limit, name check and insert share one transaction, so a failure at any step leaves no new
  // table behind.
  return inTransaction(() => {
    if (listTables().length >= MAX_TABLES) throw new Error(t('restoran.table_err_limit', { max: MAX_TABLES }))
    assertNameFree(name)
    return requireTable(insertRow('restaurant_tables', { name, sort_order: nextSortOrder('restaurant_tables') }))
  })
}

/** The open tab follows its table; ended tabs keep the name that they ended under. */
export function renameTable(id: number, typedName: string): TableRow {
  const table = requireTable(id)
  const name = requiredText(typedName, TABLE_NAME)
  assertNameFree(name, id)
  if (name === table.name) return table
  return inTransaction(() => {
    const tab = findOpenTabAt(table.name)
    const tabThere = findOpenTabAt(name)
    // A tab can be open under a name that no live table has, which assertNameFree doesn't notice.
    // Without this check two open tabs would end up under one name.
    if (tabThere && tabThere.id !== tab?.id) throw new Error(t('restoran.table_err_name_in_use'))
    if (tab) updateTab(tab.id, { table_no: name })
    updateRow('restaurant_tables', id, { name })
    return requireTable(id)
  })
}

export function deleteTable(id: number): Done {
  // An unknown or already deleted id stops in requireTable, before the tab and the count are
  // looked at.
  if (findOpenTabAt(requireTable(id).name)) throw new Error(t('restoran.table_err_has_open_tab'))
  if (listTables().length <= 1) throw new Error(t('restoran.table_err_last'))
  updateRow('restaurant_tables', id, { is_deleted: 1 })
  return { success: true }
}

export function reorderTables(ids: number[]): TableRow[] {
  const tables = listTables()
  // Equal length with every live id present leaves no room for doubles or strangers: with 1 and 2
  // live, [1, 1] lacks 2 and [1, 2, 3] is too long.
  const namesEachOnce = ids.length === tables.length && tables.every(table => ids.includes(table.id))
  if (!namesEachOnce) throw new Error(t('restoran.table_err_ids_invalid'))
  inTransaction(() => renumber('restaurant_tables', ids))
  return listTables()
}

/** Fills a list that has never held a table: with the names that earlier releases kept in the page, else 1 to 12. */
export function importTables(entries: unknown[]): TableImport {
  return inTransaction(() => {
    if (hasRow('restaurant_tables')) return { imported: false, tables: listTables() }
    const usable = usableNames(entries)
    const names = usable.length > 0 ? usable : Array.from({ length: DEFAULT_TABLE_COUNT }, (_, i) => String(i + 1))
    const now = timeStamp()
    for (const [index, name] of names.entries()) {
      insertRow('restaurant_tables', { name, sort_order: index + 1, created_at: now, updated_at: now })
    }
    return { imported: true, tables: listTables() }
  })
}

function usableNames(entries: unknown[]): string[] {
  const names = entries.map(trimmedText).filter(name => name !== '' && name.length <= MAX_TABLE_NAME_LENGTH)
  const folded = names.map(foldText)
  // The first spelling of a name wins: Bar, bar, Terrace gives Bar, Terrace. The cut to the
  // maximum comes last, so doubles use up no places.
  return names.filter((name, index) => folded.indexOf(foldText(name)) === index).slice(0, MAX_TABLES)
}

function requireTable(id: number): TableRow {
  const table = listTables().find(live => live.id === id)
  if (!table) throw new Error(t('restoran.table_err_not_found'))
  return table
}

/**
 * A rename passes its own id, so that a1 may become A1; without an id the name is compared with
 * every live table.
 */
function assertNameFree(name: string, ownId?: number): void {
  if (listTables().some(table => table.id !== ownId && foldText(table.name) === foldText(name))) {
    throw new Error(t('restoran.table_name_exists'))
  }
}
