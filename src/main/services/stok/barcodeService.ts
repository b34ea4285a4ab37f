import { statement } from '../../database/db'

/** 200 to 299 are kept free for codes that only one shop uses. */
const EAN13_PREFIX = '200'
const EAN13_LENGTH = 13

/** The next free in-store barcode; it is only a proposal until a product is saved with it. */
export function generateEan13Barcode(): string {
  const digits = EAN13_PREFIX + String(nextEan13Serial()).padStart(EAN13_LENGTH - EAN13_PREFIX.length - 1, '0')
  return digits + ean13CheckDigit(digits)
}

function nextEan13Serial(): number {
  const highest = statement<{ barcode: string }>(
    `SELECT barcode FROM products WHERE +is_deleted = 0 AND barcode >= ? AND barcode < ? AND length(barcode) = ?
     ORDER BY barcode DESC LIMIT 1`,
  ).get(EAN13_PREFIX, '201', EAN13_LENGTH)
  const serial = Number.parseInt(highest?.barcode.slice(EAN13_PREFIX.length, -1) ?? '', 10)
  return Number.isNaN(serial) ? 1 : serial + 1
}

function ean13CheckDigit(digits: string): number {
  const sum = [...digits].reduce((total, digit, index) => total + Number(digit) * (index % 2 === 0 ? 1 : 3), 0)
  return (10 - (sum % 10)) % 10
}
