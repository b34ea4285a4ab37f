import * as schema from './schema'

const { CREATE_INDEXES: _, ...tables } = schema

export const TABLE_DEFINITIONS: readonly string[] = Object.values(tables)

/** A file from elsewhere may hold further tables, under any name. The program leaves them alone. */
export const OWN_TABLES: readonly string[] = [
  ...new Set(TABLE_DEFINITIONS.map(definition => definition.match(/EXISTS (\w+)/)![1]!)),
]
