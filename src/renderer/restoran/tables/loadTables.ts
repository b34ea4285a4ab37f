import type { TableRow } from '../../../shared/api/restoran'
import { MAX_TABLES } from '../../../shared/api/restoran/tables'
import { api } from '../../api'

/** Earlier versions kept the tables in the page's own storage: by name, or only how many there were. */
const NAMES_KEY = 'restoran_table_names'
const COUNT_KEY = 'restoran_table_count'

/** A list that is still empty takes over the earlier tables; without any, the core makes its default ones. */
export async function loadTables(): Promise<TableRow[]> {
  let tables = await api.restoran.tables.list()
  if (tables.length === 0) tables = (await api.restoran.tables.import(readLegacyTableNames())).tables
  clearLegacyTableNames()
  return tables
}

export function readLegacyTableNames(): string[] {
  try {
    const names: unknown = JSON.parse(localStorage.getItem(NAMES_KEY) ?? 'null')
    if (Array.isArray(names) && names.length > 0 && names.every(name => typeof name === 'string' && name.trim())) {
      return names.slice(0, MAX_TABLES)
    }
    const count = Number(localStorage.getItem(COUNT_KEY))
    if (!Number.isInteger(count) || count > MAX_TABLES) return []
    return Array.from({ length: count }, (_, index) => String(index + 1))
  } catch {
    return []
  }
}

function clearLegacyTableNames(): void {
  try {
    localStorage.removeItem(NAMES_KEY)
    localStorage.removeItem(COUNT_KEY)
  } catch {
    // Keys that stay behind do no harm: the core takes them over only once.
  }
}
