import type { WaiterMenu, WaiterMenuItem } from '../../shared/api/lan/waiter'
import { buttonPart, el, notice, showParts } from '../common/dom'
import { t } from '../common/texts'
import { pickItem } from './sheets'
import { money, state, whenIdle } from './state'

const chips = el('nav.bar.categories')
const list = el('div')

/** Null stands for the items without a category. */
let selectedId: number | null | undefined

export function renderMenu(): HTMLElement[] {
  const { menu } = state
  if (!menu) return [notice(t('loading'))]
  if (menu.items.length === 0) return [notice(t('waiter_menu_empty'))]
  const categories = categoriesOf(menu)
  if (!categories.some(({ id }) => id === selectedId)) selectedId = categories[0]!.id
  showParts(
    chips,
    categories.map(({ id, name }) => ({
      ...buttonPart('chip', name, () => select(id), { pressed: id === selectedId }),
      key: [id, name],
    })),
  )
  const items = menu.items.filter(item => item.category_id === selectedId)
  showParts(
    list,
    items.map(item => ({ key: [item, menu.currency], draw: () => renderMenuItem(item) })),
  )
  return [chips, list]
}

function categoriesOf({ categories, items }: WaiterMenu): { id: number | null; name: string }[] {
  const hasOthers = items.some(item => item.category_id === null)
  return hasOthers ? [...categories, { id: null, name: t('waiter_cat_other') }] : categories
}

function select(categoryId: number | null): void {
  selectedId = categoryId
  state.redraw()
}

function renderMenuItem(item: WaiterMenuItem): HTMLElement {
  const onclick = whenIdle(() => pickItem(state.chosen!, item))
  return el('button.entry', { onclick }, el('b', {}, item.name), el('span.sum', {}, money(item.price_kurus)))
}
