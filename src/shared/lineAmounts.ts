import { calculateVatAmount, extractVatFromGross } from './vat'

/** What lines and documents come to. Forms, tabs and the core all ask here, so what is shown is what is booked. */

export interface PricedLine {
  quantity_milliunit: number
  unit_price_kurus: number
  vat_rate?: unknown
  discount_kurus?: number | null
}

export interface Amounts {
  /** Without VAT, whether or not the prices include it. */
  subtotalKurus: number
  vatTotalKurus: number
  totalKurus: number
}

export interface VatMode {
  /** The prices include VAT, as on a menu; otherwise it comes on top. */
  vatInclusive?: boolean
}

/** Quantity × price in whole kuruş, halves up. */
export function calculateLineTotal(quantityMilliunit: number, unitPriceKurus: number): number {
  const thousandths = quantityMilliunit * unitPriceKurus
  if (Math.abs(thousandths) < 2 ** 50) return Math.round(thousandths / 1000)
  // The product loses its last digits a thousand times sooner than the total would.
  return Number((BigInt(quantityMilliunit) * BigInt(unitPriceKurus) + 500n) / 1000n)
}

export function calculateNetLineTotal(line: PricedLine): number {
  return calculateLineTotal(line.quantity_milliunit, line.unit_price_kurus) - (line.discount_kurus ?? 0)
}

export function calculateLineAmounts(line: PricedLine, { vatInclusive }: VatMode = {}): Amounts {
  const netKurus = calculateNetLineTotal(line)
  const isIncluded = vatInclusive === true
  const vatTotalKurus = (isIncluded ? extractVatFromGross : calculateVatAmount)(netKurus, line.vat_rate)
  const subtotalKurus = isIncluded ? netKurus - vatTotalKurus : netKurus
  return { subtotalKurus, vatTotalKurus, totalKurus: subtotalKurus + vatTotalKurus }
}

/** VAT is rounded line by line, so a document always equals the sum of its lines. */
export function calculateDocumentAmounts(lines: readonly PricedLine[], mode: VatMode = {}): Amounts {
  const sum = { subtotalKurus: 0, vatTotalKurus: 0, totalKurus: 0 }
  for (const line of lines) {
    const { subtotalKurus, vatTotalKurus, totalKurus } = calculateLineAmounts(line, mode)
    sum.subtotalKurus += subtotalKurus
    sum.vatTotalKurus += vatTotalKurus
    sum.totalKurus += totalKurus
  }
  return sum
}

/** A stored line as its reader sees it: with its VAT where the prices included it. */
export function shownLineKurus(
  line: { line_total_kurus: number; vat_amount_kurus: number },
  { vatInclusive }: VatMode,
): number {
  return line.line_total_kurus + (vatInclusive ? line.vat_amount_kurus : 0)
}
