import type { NotedTab, OpenTabDetail, TabLine, TabLineInput } from '../../../../shared/api/restoran'
import { isPositiveInt } from '../../../../shared/api/rules'
import { rescaleDiscount } from '../../../../shared/tabLineMoney'
import { t } from '../../../i18n'
import { findProduct } from '../../stok/stokService'
import { requireMenuItem } from '../menu/items'
import { ITEM_NOTE, optionalText, REASON } from '../texts'
import { changeLine, changeTab, freshDetail } from './change'
import { assertQuantity, getEditableItem, insertItemRow, markedDeleted, updateLine } from './tabRows'

/** Every addition is a line of its own, so that orders with different notes stay apart. */
export function addItemToTab(tabId: number, data: TabLineInput): OpenTabDetail {
  return changeTab(tabId, () => {
    const { menu_item_id, product_id, quantity_milliunit } = data
    const goods = menu_item_id === undefined || menu_item_id === null ? fromStock(product_id) : fromMenu(menu_item_id)
    assertQuantity(quantity_milliunit, goods.unit_price_kurus)
    const note = optionalText(data.item_note, ITEM_NOTE)
    insertItemRow({ ...goods, open_tab_id: tabId, item_note: note }, { quantity_milliunit })
  })
}

export function updateTabItemQuantity(itemId: number, quantityMilliunit: number): OpenTabDetail {
  return changeLine(itemId, line => {
    assertQuantity(quantityMilliunit, line.unit_price_kurus)
    const addedMilliunit = quantityMilliunit - line.quantity_milliunit
    if (line.sent_at && addedMilliunit > 0) orderMore(line, addedMilliunit)
    else updateLine(itemId, rescaleDiscount(line, quantityMilliunit))
  })
}

/** The line is kept, with its reason, for the report of voided items. */
export function removeTabItem(itemId: number, reason?: string | null): OpenTabDetail {
  return changeLine(itemId, () =>
    updateLine(itemId, { ...markedDeleted(), delete_reason: optionalText(reason, REASON) }),
  )
}

export function setItemNote(itemId: number, typedNote?: string | null): NotedTab {
  const line = getEditableItem(itemId)
  const note = optionalText(typedNote, ITEM_NOTE)
  if (note === (line.item_note || null)) return freshDetail(line.open_tab_id)
  const tab = changeLine(itemId, () => updateLine(itemId, { item_note: note }))
  return line.sent_at ? { ...tab, note_resend_warning: true } : tab
}

/** The kitchen already has the line, so it must get the difference as a new order. */
function orderMore(line: TabLine, quantity_milliunit: number): void {
  // An amount was granted once; a percentage and a comp are terms that hold for more of the same.
  const terms =
    line.discount_type === 'percent' || line.discount_type === 'comp'
      ? { ...rescaleDiscount(line, quantity_milliunit), discount_note: line.discount_note }
      : {}
  insertItemRow(line, { quantity_milliunit, ...terms })
}

type Goods = Pick<TabLine, 'product_id' | 'menu_item_id' | 'unit_price_kurus'>

function fromMenu(menuItemId: number): Goods {
  const item = requireMenuItem(menuItemId)
  if (!item.is_active) throw new Error(t('restoran.err_menu_item_not_found'))
  return {
    product_id: requireLiveProduct(item.product_id).id,
    menu_item_id: item.id,
    unit_price_kurus: item.price_kurus,
  }
}

function fromStock(productId: number | null | undefined): Goods {
  const { id, name, sale_price_kurus } = requireLiveProduct(productId)
  if (sale_price_kurus === null) throw new Error(t('restoran.err_product_no_price', { name }))
  return { product_id: id, menu_item_id: null, unit_price_kurus: sale_price_kurus }
}

function requireLiveProduct(id: number | null | undefined) {
  const product = isPositiveInt(id) && findProduct(id!)
  if (!product) throw new Error(t('restoran.err_product_not_found'))
  return product
}
