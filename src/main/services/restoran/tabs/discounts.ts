import type { LineDiscountType, OpenTabDetail, TabLine } from '../../../../shared/api/restoran'
import { type CompInput, DISCOUNT_TYPES, type DiscountInput } from '../../../../shared/api/restoran/tabMoney'
import { discountOn, distributeAmount, grossKurus, WHOLE_PERCENT_VALUE } from '../../../../shared/tabLineMoney'
import { t } from '../../../i18n'
import { optionalText, REASON } from '../texts'
import { changeLine, changeTab, freshDetail } from './change'
import { assertQuantity, getEditableItem, listUnpaidLines, updateLinePart } from './tabRows'

/** A line has one discount at a time: a new discount or comp replaces the one before. */

interface Terms {
  type: LineDiscountType | null
  value: number | null
  note: string | null
}

const NO_DISCOUNT: Terms = { type: null, value: null, note: null }

export function setItemDiscount(itemId: number, input: DiscountInput): OpenTabDetail {
  return changeLine(itemId, line => grant(line, validateDiscountInput(input)))
}

export function compItem(itemId: number, input?: CompInput | null): OpenTabDetail {
  const line = getEditableItem(itemId)
  const terms = compTerms(input)
  const quantityMilliunit = input?.quantity_milliunit ?? line.quantity_milliunit
  assertQuantity(quantityMilliunit)
  if (quantityMilliunit > line.quantity_milliunit) throw new Error(t('restoran.err_split_qty_exceeds'))
  if (line.discount_type === 'comp' && quantityMilliunit < line.quantity_milliunit) return freshDetail(line.open_tab_id)
  return changeLine(itemId, () => grant(line, terms, quantityMilliunit))
}

export function clearItemDiscount(itemId: number): OpenTabDetail {
  return changeLine(itemId, line => grant(line, NO_DISCOUNT))
}

/** The discount is written on the lines, an amount in proportion to their gross; comps stay comps. */
export function applyTabDiscount(tabId: number, input: DiscountInput): OpenTabDetail {
  return changeTab(tabId, () => {
    const terms = validateDiscountInput(input)
    const lines = listUnpaidLines(tabId).filter(line => line.discount_type !== 'comp')
    if (lines.length === 0) throw new Error(t('restoran.err_tab_no_discountable'))
    const shares = terms.type === 'amount' ? distributeAmount(lines.map(grossKurus), input.value) : null
    for (const [index, line] of lines.entries()) grant(line, { ...terms, value: shares?.[index] ?? terms.value })
  })
}

export function compTab(tabId: number, input?: Pick<CompInput, 'note'> | null): OpenTabDetail {
  return changeTab(tabId, () => {
    const terms = compTerms(input)
    const lines = listUnpaidLines(tabId)
    if (lines.length === 0) throw new Error(t('restoran.err_tab_empty'))
    for (const line of lines) grant(line, terms)
  })
}

export function clearTabDiscount(tabId: number): OpenTabDetail {
  return changeTab(tabId, () => {
    for (const line of listUnpaidLines(tabId)) grant(line, NO_DISCOUNT)
  })
}

function grant(line: TabLine, { type, value, note }: Terms, quantity_milliunit = line.quantity_milliunit): void {
  const gross = grossKurus({ ...line, quantity_milliunit })
  updateLinePart(line, quantity_milliunit, { ...discountOn(gross, type, value), discount_note: note })
}

function validateDiscountInput({ type, value, note }: DiscountInput): Terms {
  if (!DISCOUNT_TYPES.includes(type) || !Number.isInteger(value) || (type === 'amount' && value < 0)) {
    throw new Error(t('restoran.err_discount_invalid'))
  }
  if (type === 'percent' && (value < 0 || value > WHOLE_PERCENT_VALUE)) {
    throw new Error(t('restoran.err_discount_percent_range'))
  }
  const terms = { type, value, note: optionalText(note, REASON) }
  return value === 0 ? NO_DISCOUNT : terms
}

function compTerms(input: Pick<CompInput, 'note'> | null | undefined): Terms {
  return { type: 'comp', value: null, note: optionalText(input?.note, REASON) }
}
