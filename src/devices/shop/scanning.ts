import type { ProductAnswer, ProductsAnswer, ShopProduct } from '../../shared/api/lan/shop'
import { el } from '../common/dom'
import { withOneMore } from './countedList'
import { call, changeList, type ListName, MAX_QUANTITIES, message, state } from './state'
import { TypedSearch } from './typedSearch'

/** A scanner types its code and Enter, and waits for nobody: an answer may come in the middle of the next code. */

const MIN_SEARCH_LENGTH = 2
const BARCODE = /^\d{6,}$/
const UNFINISHED_BARCODE = /^\d{8,}$/

export const scanField = el('input', {
  id: 'scan',
  'data-codes': 'all',
  autocomplete: 'off',
  autocapitalize: 'off',
  spellcheck: false,
  oninput: onScanInput,
  // A click places the cursor behind what was searched, also after this event, and the next code would be added to it.
  onclick: () => {
    if (isSearchOver) setTimeout(() => scanField.select())
  },
  onkeydown: event => {
    if (event.key === 'Enter') submitScan()
  },
})

const searches = new TypedSearch()
let inputCount = 0
/** What was searched still stands in the field, but its product is found. */
let isSearchOver = false

/** The function that it answers tells whether something has been typed since. */
export function watchTyping(): () => boolean {
  const countBefore = inputCount
  return () => inputCount !== countBefore
}

export function holdsHalfACode(): boolean {
  return !isSearchOver && /^\d+$/.test(scanField.value)
}

/** Back to the full list and an empty field that waits for the next code. */
export function resetScan(): void {
  searches.drop()
  isSearchOver = false
  scanField.value = ''
  focusScan()
  showAll()
}

function showAll(): void {
  Object.assign(state, { results: null, unknown: null })
  state.redraw()
}

export function focusScan(): void {
  scanField.focus({ preventScroll: true })
}

export function pickProduct(list: ListName, product: ShopProduct): void {
  addProduct(list, product)
  resetScan()
}

/** Found products stay for the next tap, and what was searched stays too, until the next code or search is typed over it. */
export function pickByTap(list: ListName, product: ShopProduct): void {
  if (state.results) {
    addProduct(list, product)
    isSearchOver = true
    focusScan()
    scanField.select()
  } else pickProduct(list, product)
}

/** After a tap on a button, the next code still lands in the field. */
export function captureKey(event: KeyboardEvent): void {
  const target = event.target as Element
  const isPrintable = event.key?.length === 1 && !event.ctrlKey && !event.altKey && !event.metaKey
  const isSpokenFor =
    target.closest('input, textarea, select, .sheet') || (event.key === ' ' && target.closest('button'))
  if (isPrintable && !isSpokenFor) focusScan()
}

function onScanInput(): void {
  inputCount++
  isSearchOver = false
  searches.drop()
  const text = scanField.value.trim()
  const isTooShort = text.length < MIN_SEARCH_LENGTH
  if (!isTooShort && !UNFINISHED_BARCODE.test(text)) {
    searches.afterPause(() => runSearch(text))
  }
  if (state.unknown !== null || (isTooShort && state.results)) showAll()
}

async function submitScan(): Promise<void> {
  const text = scanField.value.trim()
  const list = state.view
  if (!text || list === 'recent') return
  const isBarcode = BARCODE.test(text)
  const wasTypedSince = watchTyping()
  searches.drop()
  if (isBarcode) scanField.value = ''
  else scanField.select()

  let isAnswered = false
  const onRefusal = (status: number) => {
    isAnswered = true
    if (status !== 404) return false
    message.show('')
    if (isBarcode) offerDefinition(text)
    else if (!wasTypedSince()) runSearch(text)
    return true
  }
  state.lookUpCount++
  const answer = await call<ProductAnswer>(`/api/shop/barcode/${encodeURIComponent(text)}`, { onRefusal })
  state.lookUpCount--
  noteMissing(list, text, !answer && !isAnswered)
  if (!answer) return state.redraw()
  if (wasTypedSince()) addProduct(list, answer.product)
  else pickProduct(list, answer.product)
}

/** Whoever scans on has not read that one article had no answer. So the list says it until that is scanned again. */
function noteMissing(list: ListName, text: string, isMissing: boolean): void {
  const product = state.allProducts.find(({ barcode }) => barcode === text)
  const name = product?.name ?? text
  const others = state.missing[list].filter(other => other !== name)
  state.missing[list] = isMissing && (product || BARCODE.test(text)) ? [...others, name] : others
}

function offerDefinition(barcode: string): void {
  Object.assign(state, { results: null, unknown: barcode })
  state.redraw()
  // The rest of a code that has begun must not become the product's name.
  if (!scanField.value) document.getElementById('product-name')?.focus()
}

async function runSearch(text: string): Promise<void> {
  const path = `/api/shop/products?search=${encodeURIComponent(text)}`
  const answer = await call<ProductsAnswer>(path, { series: searches })
  if (!answer) return
  Object.assign(state, { results: answer.products, unknown: null })
  state.redraw()
}

function addProduct(list: ListName, product: ShopProduct): void {
  message.show('')
  state.flashId = product.id
  changeList(list, withOneMore(state.lists[list], product, MAX_QUANTITIES[list]))
}
