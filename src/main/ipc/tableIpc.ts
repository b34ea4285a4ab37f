/*
 * Attaches the requests about the restaurant's tables directly to the table service; none of them
 * goes through longReading, not even the list.
 */
import { api } from '../../shared/api'
import {
  createTable,
  deleteTable,
  importTables,
  listTables,
  renameTable,
  reorderTables,
} from '../services/restoran/tableService'
import { handleArea } from './ipcHelper'

export function registerTableIpc(): void {
  handleArea(api.restoran.tables, {
    list: listTables,
    create: createTable,
    rename: renameTable,
    delete: deleteTable,
    reorder: reorderTables,
    import: importTables,
  })
}
