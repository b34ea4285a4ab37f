import { type Done, type Rule, request } from '../contract'
import { isNonEmptyIntArray, isNonEmptyString, isPositiveInt } from '../rules'

export const MAX_TABLES = 60
export const MAX_TABLE_NAME_LENGTH = 30
const MAX_IMPORTED_NAMES = 500

/** A table is only a name with a place in the list; an open tab carries the name, not the id. */
export interface TableRow {
  id: number
  name: string
  sort_order: number
}

export interface TableImport {
  /** False when the list has ever held a table. */
  imported: boolean
  tables: TableRow[]
}

const isNameList: Rule<unknown[]> = value => Array.isArray(value) && value.length <= MAX_IMPORTED_NAMES

export const tables = {
  list: request<() => TableRow[]>('restoran:tables:list'),
  create: request<(name: string) => TableRow>('restoran:tables:create', isNonEmptyString),
  rename: request<(id: number, name: string) => TableRow>('restoran:tables:rename', isPositiveInt, isNonEmptyString),
  delete: request<(id: number) => Done>('restoran:tables:delete', isPositiveInt),
  reorder: request<(ids: number[]) => TableRow[]>('restoran:tables:reorder', isNonEmptyIntArray),
  import: request<(names: unknown[]) => TableImport>('restoran:tables:import', isNameList),
}
