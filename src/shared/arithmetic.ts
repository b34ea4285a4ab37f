export function sumOf<Row>(rows: readonly Row[], figureOf: (row: Row) => number): number {
  return rows.reduce((sum, row) => sum + figureOf(row), 0)
}

/** amount × part ÷ whole, halves away from zero, so a reversed line carries exactly the reversed VAT. */
export function roundedShare(amountKurus: number, part: bigint, whole: bigint): number {
  const share = (BigInt(Math.abs(amountKurus)) * part * 2n + whole) / (whole * 2n)
  return amountKurus < 0 ? -Number(share) : Number(share)
}
