import type { BridgeTree } from '../../desktop/types'
import { api, logger } from '../../shared/api'
import { isRequest } from '../../shared/api/contract'

/** The page's global objects: one plain function for each request of the table. */
export const bridge: Record<string, BridgeTree> = { api: toTree(api), logger: toTree(logger) }

function toTree(table: object): BridgeTree {
  return Object.fromEntries(
    Object.entries(table).map(([name, entry]) => [name, isRequest(entry) ? entry.channel : toTree(entry)]),
  )
}
