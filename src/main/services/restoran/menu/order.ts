/*
 * Moves one menu item within the list on screen and stores the new order of the whole menu. The
 * neighbour is looked up among the items in scope, but the places that change are those in the
 * full list.
 */
import { type MenuMove, MOVE_DIRECTIONS, type MoveDirection } from '../../../../shared/api/restoran/menu'
import { inTransaction } from '../../../database/db'
import { t } from '../../../i18n'
import { renumber } from '../rows'
import { listStoredItems, requireMenuItem } from './items'

/** One step within the list that the user sees: "all", "none" (uncategorised) or a category's id as text. */
export function moveMenuItem(id: number, direction: MoveDirection, scope = 'all'): MenuMove {
  if (!MOVE_DIRECTIONS.includes(direction)) throw new Error(t('restoran.err_menu_item_not_found'))
  requireMenuItem(id)
  const items = listStoredItems()
  const seenIds = items.filter(item => scope === 'all' || scope === String(item.category_id ?? 'none')).map(idOf)
  const place = seenIds.indexOf(id)
  const otherId = seenIds[{ up: place - 1, down: place + 1, top: 0 }[direction]]
  // An id outside the scope has place -1, and "down" would then pick the first item.
  if (place < 0 || otherId === undefined || otherId === id) return { success: true, moved: false }

  const ids = items.map(idOf)
  const [from, to] = [ids.indexOf(id), ids.indexOf(otherId)]
  // A swap leaves the items between where they are: C down in category 1 turns aBCdE into aBEdC.
  const order = direction === 'top' ? ids.toSpliced(from, 1).toSpliced(to, 0, id) : ids.with(from, otherId).with(to, id)
  inTransaction(() => renumber('menu_items', order))
  return { success: true, moved: true }
}

function idOf(item: { id: number }): number {
  return item.id
}
