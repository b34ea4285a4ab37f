import type { PaperWidth } from '../../../../shared/api/restoran'

/** A slip is a list of operations, one for each printed line. Preview and printer get their lines from `lineOf`. */

export interface Emphasis {
  bold: boolean
  /** Double height. */
  big: boolean
}
export type Alignment = 'left' | 'center'
export type ReceiptOp =
  | ({ op: 'text'; text: string; align: Alignment } & Emphasis)
  | ({ op: 'lr'; left: string; right: string } & Emphasis)
  | { op: 'line' }
  | { op: 'blank' }

/** Characters to a line, by the paper's width. */
export const WIDTHS: Record<PaperWidth, number> = { 80: 48, 58: 32 }

export const RULE: ReceiptOp = { op: 'line' }
export const BLANK: ReceiptOp = { op: 'blank' }

export function renderText(ops: ReceiptOp[], paperWidth: PaperWidth): string {
  const width = WIDTHS[paperWidth]
  const lines = ops.map(op => {
    const line = lineOf(op, width)
    const isCentered = op.op === 'text' && op.align === 'center'
    return isCentered ? ' '.repeat(Math.max(0, Math.floor((width - lengthOf(line)) / 2))) + line : line
  })
  return lines.join('\n')
}

/** The line without its centering, which a printer does by itself. */
export function lineOf(op: ReceiptOp, width: number): string {
  if (op.op === 'line') return '-'.repeat(width)
  if (op.op === 'blank') return ''
  if (op.op === 'text') return printable(op.text)
  const [left, right] = [printable(op.left), printable(op.right)]
  return left + ' '.repeat(Math.max(1, width - lengthOf(left) - lengthOf(right))) + right
}

/** Without control characters, which a printer would take for commands, and with each accent on its letter. */
export function printable(text: string): string {
  return [...text]
    .filter(char => char >= ' ' && char !== '\x7f')
    .join('')
    .normalize('NFC')
}

export function lengthOf(text: string): number {
  return [...text].length
}

export function cutTo(text: string, length: number): string {
  return [...text].slice(0, length).join('')
}
