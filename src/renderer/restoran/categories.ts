import type { MenuCategory, MenuItemRow } from '../../shared/api/restoran'
import { beginningFirst, foldTextAscii } from '../../shared/textFold'

/** `all`, `none` for the items without a category, or a category's id as text. */
export type CategoryFilter = string

const COLORS = '#e17055 #0984e3 #00b894 #a55eea #fdcb6e #e84393 #00cec9 #6c5ce7 #fd9644 #26de81'.split(' ')
const UNCATEGORIZED_COLOR = '#636e72'

/** The colour goes by the category's place in the list, so chips and tiles agree on every screen. */
export function categoryColor(categories: readonly MenuCategory[], categoryId: number | null): string {
  const position = categories.findIndex(category => category.id === categoryId)
  return position < 0 ? UNCATEGORIZED_COLOR : COLORS[position % COLORS.length]!
}

export function findMenuItems(
  items: readonly MenuItemRow[],
  { filter, search }: { filter: CategoryFilter; search: string },
): MenuItemRow[] {
  const folded = foldTextAscii(search.trim())
  const found = items.filter(
    item =>
      (filter === 'all' || filter === String(item.category_id ?? 'none')) && foldTextAscii(item.name).includes(folded),
  )
  return beginningFirst(found, folded)
}
