import type { ProductAnswer, ShopProduct } from '../../shared/api/lan/shop'
import { el, labelField, notice, type Part, showParts, textField } from '../common/dom'
import { formatQty } from '../common/format'
import { t } from '../common/texts'
import { unitGross } from './countedList'
import { parsePrice } from './parsePrice'
import { pickByTap, pickProduct, resetScan, scanField } from './scanning'
import { call, type ListName, money, showError, state } from './state'

const card = el('section.scan')
const results = el('div.results')

export function renderScanCard(list: ListName): HTMLElement {
  const title = t(list === 'sale' ? 'shop_tab_sale' : 'shop_stockin_title')
  labelField(scanField, t('shop_barcode_placeholder'))
  showParts(card, [
    { key: { title }, draw: () => el('h2', {}, title) },
    { key: 'field', draw: () => scanField },
    list === 'stockin' && { key: 'hint', draw: () => el('p.muted', {}, t('shop_stockin_hint')) },
    { key: 'results', draw: () => results },
  ])
  showParts(results, resultParts(list))
  return card
}

function resultParts(list: ListName): Part[] {
  const { unknown } = state
  if (unknown !== null) return [{ key: unknown, draw: () => unknownPanel(list, unknown) }]
  if (state.results?.length === 0) return [{ key: null, draw: () => notice(t('shop_no_results')) }]
  return (state.results ?? state.allProducts).map(product => ({
    // Its stock changes with every sale, and the next tap may already be on its way.
    key: product.id,
    draw: () => el('button.entry'),
    update: button => renderProduct(button, list, product),
  }))
}

function renderProduct(button: HTMLElement, list: ListName, product: ShopProduct): void {
  const { name, barcode, stock_milliunit } = product
  const stock = t('shop_stock_label', { count: formatQty(stock_milliunit) })
  const details = barcode ? `${stock}  ${barcode}` : stock
  const price = money(unitGross(product))
  button.onclick = () => pickByTap(list, product)
  showParts(button, [
    { key: [name, details], draw: () => el('span', {}, el('b', {}, name), el('small', {}, details)) },
    { key: price, draw: () => el('span.sum', {}, price) },
  ])
}

function unknownPanel(list: ListName, barcode: string): HTMLElement {
  const name = textField(t('shop_field_name'), { id: 'product-name' })
  const price = textField(t(state.info.vat_enabled ? 'shop_field_price_net' : 'shop_field_price'), {
    inputMode: 'decimal',
  })
  const save = el('button.btn.primary', { type: 'submit' }, t('shop_save'))
  const cancel = el('button.btn', { type: 'button', onclick: resetScan }, t('shop_cancel'))
  const heading = el('h3', {}, t('shop_unknown_barcode', { code: barcode }))
  return el('form.unknown', { onsubmit: defineProduct }, heading, name, price, el('div.foot', {}, save, cancel))

  async function defineProduct(event: Event): Promise<void> {
    event.preventDefault()
    const price_kurus = parsePrice(price.value)
    if (!name.value.trim()) return void showError(t('shop_err_name'))
    if (price_kurus === null) return void showError(t('shop_err_price'))
    // A second Enter would get the same answer, and the product would be picked twice.
    save.disabled = true
    const answer = await call<ProductAnswer>('/api/shop/products', {
      body: { name: name.value.trim(), barcode, price_kurus },
      key: `product|${barcode}|${name.value}|${price_kurus}`,
    })
    save.disabled = false
    if (answer) pickProduct(list, answer.product)
  }
}
