import type { Done } from '../../../../shared/api/contract'
import type { MenuCategory } from '../../../../shared/api/restoran'
import { isPositiveInt } from '../../../../shared/api/rules'
import { foldText } from '../../../../shared/textFold'
import { inTransaction, statement } from '../../../database/db'
import { hasRow, markDeleted, timeStamp } from '../../../database/rows'
import { t } from '../../../i18n'
import { insertRow, nextSortOrder, updateRow } from '../rows'
import { MENU_NAME, requiredText } from '../texts'

export function listCategories(): MenuCategory[] {
  return statement<MenuCategory>('SELECT * FROM menu_categories WHERE is_deleted = 0 ORDER BY sort_order, id').all()
}

export function createCategory(data: { name: string }): MenuCategory {
  const name = freeName(data.name)
  return requireCategory(insertRow('menu_categories', { name, sort_order: nextSortOrder('menu_categories') }))
}

export function updateCategory(id: number, data: { name?: string }): MenuCategory {
  const stored = requireCategory(id)
  updateRow('menu_categories', id, { name: freeName(data.name ?? stored.name, id) })
  return requireCategory(id)
}

/** Its items stay on the menu, uncategorised. */
export function deleteCategory(id: number): Done {
  requireCategory(id)
  inTransaction(() => {
    statement('UPDATE menu_items SET category_id = NULL, updated_at = ? WHERE category_id = ?').run(timeStamp(), id)
    markDeleted('menu_categories', id)
  })
  return { success: true }
}

export function requireCategory(id: number): MenuCategory {
  const category =
    isPositiveInt(id) &&
    statement<MenuCategory>('SELECT * FROM menu_categories WHERE id = ? AND is_deleted = 0').get(id)
  if (!category) throw new Error(t('restoran.err_menu_category_not_found'))
  return category
}

function freeName(typedName: unknown, ownId = 0): string {
  const name = requiredText(typedName, MENU_NAME)
  const isTaken = hasRow(
    'menu_categories WHERE is_deleted = 0 AND id <> ? AND tr_lower(name) = ?',
    ownId,
    foldText(name),
  )
  if (isTaken) throw new Error(t('restoran.err_menu_category_exists'))
  return name
}
