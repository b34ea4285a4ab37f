import { MAX_NOTE_LENGTH, PAYMENT_TYPES } from '../../shared/api/lan/shop'
import { buttonPart, buttonRow, el, labelField, notice, type Part, showParts, textField } from '../common/dom'
import { t } from '../common/texts'
import { openCariModal } from './accountPicker'
import { paySale, saveStock } from './booking'
import { cartTotal, type Line, lineGross, unitGross, withQuantity } from './countedList'
import { changeList, type ListName, MAX_QUANTITIES, money, state } from './state'

/** The card beside the scan field: the cart, or the incoming goods. */

const TEXTS = {
  sale: { title: 'shop_cart_title', empty: 'shop_cart_empty' },
  stockin: { title: 'shop_stockin_list_title', empty: 'shop_stockin_empty' },
} as const

const card = el('section.list')
const lineList = el('div.lines')
const foot = el('div.closing')
export const noteField = textField('', { maxLength: MAX_NOTE_LENGTH })

export function renderListCard(name: ListName): HTMLElement {
  const lines = state.lists[name]
  const hasLines = lines.length > 0
  const missing = state.missing[name].join(', ')
  showParts(card, [
    { key: { name }, draw: () => el('h2', {}, t(TEXTS[name].title)) },
    hasLines ? { key: 'lines', draw: () => lineList } : { key: name, draw: () => notice(t(TEXTS[name].empty)) },
    missing !== '' && { key: { missing }, draw: () => el('p.msg.error', {}, `${t('conn_offline')}: ${missing}`) },
    hasLines && { key: 'foot', draw: () => foot },
  ])
  const nodes = showParts(
    lineList,
    lines.map(line => ({
      key: [name, line.product.id],
      draw: () => el('div.order'),
      update: node => renderLine(node, name, line),
    })),
  )
  showParts(foot, name === 'sale' ? paymentParts() : stockInParts())
  const added = nodes[lines.findIndex(line => line.product.id === state.flashId)]
  if (added) flash(added)
  state.flashId = null
  return card
}

function renderLine(node: HTMLElement, name: ListName, line: Line): void {
  const { product } = line
  const amount = name === 'sale' ? money(lineGross(line)) : ''
  const rate = name === 'sale' && product.vat_rate ? ` (${t('shop_vat_incl', { rate: product.vat_rate })})` : ''
  const price = money(unitGross(product)) + rate
  showParts(node, [
    {
      key: [product.name, price, amount],
      draw: () =>
        el('p.entry', {}, el('span', {}, el('b', {}, product.name), el('small', {}, price)), el('b.sum', {}, amount)),
    },
    buttonRow(lineControls(name, line)),
  ])
}

function lineControls(name: ListName, line: Line): Part[] {
  const { product, quantity } = line
  const setQuantity = (wanted: number) =>
    changeList(name, withQuantity(state.lists[name], product.id, Math.min(MAX_QUANTITIES[name], wanted)))
  return [
    buttonPart('btn icon', '-', () => setQuantity(quantity - 1)),
    name === 'sale'
      ? { key: quantity, draw: () => el('b.quantity', {}, String(quantity)) }
      : quantityField(line, setQuantity),
    buttonPart('btn icon', '+', () => setQuantity(quantity + 1)),
    buttonPart('btn quiet', t('shop_remove'), () => setQuantity(0)),
  ]
}

/** Every key counts at once, so that a hurried tap on the button below books what the field shows. */
function quantityField({ product, quantity }: Line, setQuantity: (quantity: number) => void): Part<HTMLInputElement> {
  const typedQuantity = (field: HTMLInputElement) => Math.max(1, Math.trunc(Number(field.value)) || 1)
  return {
    key: 'quantity',
    draw() {
      const field = el('input.quantity', {
        type: 'number',
        inputMode: 'numeric',
        min: '1',
        value: `${quantity}`,
        'aria-label': product.name,
      })
      field.oninput = () => setQuantity(typedQuantity(field))
      field.onchange = () => Object.assign(field, { value: typedQuantity(field) })
      return field
    },
    update(field) {
      if (typedQuantity(field) !== quantity) field.value = String(quantity)
    },
  }
}

function paymentParts(): Part[] {
  const total = money(cartTotal(state.lists.sale))
  return [
    { key: total, draw: () => el('p.entry', {}, el('span', {}, t('shop_total')), el('b.sum', {}, total)) },
    ...PAYMENT_TYPES.map(type => {
      const pay = () => (type === 'cari' ? openCariModal() : paySale(type))
      return buttonPart('btn primary half', t(`shop_pay_${type}`), pay, { disabled: state.isBusy })
    }),
    buttonPart('btn quiet', t('shop_clear'), () => changeList('sale', [])),
  ]
}

function stockInParts(): Part[] {
  labelField(noteField, t('shop_stockin_note_label'))
  return [
    { key: 'note', draw: () => noteField },
    buttonPart('btn primary', t('shop_stockin_save'), () => saveStock(noteField), { disabled: state.isBusy }),
  ]
}

/** Only the list scrolls to the line: on a narrow screen the scan field must stay in sight. */
function flash(line: HTMLElement): void {
  const green = getComputedStyle(line).getPropertyValue('--success-soft')
  line.animate({ backgroundColor: [green, 'transparent'] }, 600)
  const lowest = line.offsetTop + line.offsetHeight - lineList.clientHeight
  lineList.scrollTop = Math.min(line.offsetTop, Math.max(lowest, lineList.scrollTop))
}
