/*
 * Translates print operations into the byte stream of a given printer. A table holds the commands
 * of each printer type, mostly as differences from Epson's. renderBuffer selects the code page,
 * encodes each line in that same page, has styled wrap it in its commands, and ends with feed, cut
 * and reset.
 */
import type { Charset, PrinterSettings, PrinterType } from '../../../../shared/api/restoran'
import { textEncoder } from './codePages'
import { type Alignment, lineOf, type ReceiptOp, WIDTHS } from './receiptOps'

/** The bytes that a thermal printer takes. */

interface CommandSet {
  /** Followed by the number that the maker gives the code page. */
  selectCodePage: number[]
  /**
   * PC857_TURKISH is required because renderBuffer falls back to it; without it the lookup of the
   * number could come back undefined.
   */
  codePages: Partial<Record<Charset, number>> & { PC857_TURKISH: number }
  boldOn: number[]
  boldOff: number[]
  doubleHeight: number[]
  normalSize: number[]
  align: Record<Alignment, number[]>
  /** Moves the last line towards the knife. */
  advance: number[]
  cut: number[]
}

const LF = 0x0a
const VT = 0x0b
const ESC = 0x1b
const GS = 0x1d
const RESET = [ESC, 0x40]

const EPSON: CommandSet = {
  selectCodePage: [ESC, 0x74],
  codePages: {
    PC437_USA: 0,
    PC850_MULTILINGUAL: 2,
    PC857_TURKISH: 13,
    WPC1252: 16,
    PC852_LATIN2: 18,
    PC858_EURO: 19,
    WPC1254_TURKISH: 48,
  },
  boldOn: [ESC, 0x45, 1],
  boldOff: [ESC, 0x45, 0],
  doubleHeight: [ESC, 0x21, 0x10],
  normalSize: [ESC, 0x21, 0],
  align: { left: [ESC, 0x61, 0], center: [ESC, 0x61, 1] },
  advance: [ESC, 0x64, 4],
  cut: [GS, 0x56, 0],
}

/**
 * The spread comes first, so that these two numbers replace Epson's 13 and 48.
 */
const RONGTA_CODE_PAGES = { ...EPSON.codePages, PC857_TURKISH: 29, WPC1254_TURKISH: 32 }

const COMMAND_SETS: Record<PrinterType, CommandSet> = {
  epson: EPSON,
  rongta: { ...EPSON, codePages: RONGTA_CODE_PAGES },
  tanca: EPSON,
  custom: { ...EPSON, cut: [ESC, 0x69] },
  daruma: {
    ...EPSON,
    boldOn: [ESC, 0x45],
    boldOff: [ESC, 0x46],
    doubleHeight: [ESC, 0x77, 1],
    normalSize: [ESC, 0x21, 0, 0x12],
    align: { left: [ESC, 0x6a, 0], center: [ESC, 0x6a, 1] },
    advance: [VT],
    cut: [ESC, 0x6d],
  },
  star: {
    selectCodePage: [ESC, GS, 0x74],
    codePages: { PC850_MULTILINGUAL: 0, PC437_USA: 1, PC858_EURO: 4, PC852_LATIN2: 5, PC857_TURKISH: 12, WPC1252: 32 },
    boldOn: [ESC, 0x45],
    boldOff: [ESC, 0x46],
    doubleHeight: [ESC, 0x69, 1, 0],
    normalSize: [ESC, 0x69, 0, 0],
    align: { left: [ESC, GS, 0x61, 0], center: [ESC, GS, 0x61, 1] },
    advance: [VT],
    cut: [ESC, 0x64, 2],
  },
}

export function renderBuffer(ops: ReceiptOp[], printer: Pick<PrinterSettings, 'type' | 'width' | 'charset'>): Buffer {
  const set = COMMAND_SETS[printer.type]
  // Star has no table for Windows-1254; its other Turkish one holds the same letters.
  const charset = printer.charset in set.codePages ? printer.charset : 'PC857_TURKISH'
  const encode = textEncoder(charset)
  // For Epson with PC857_TURKISH the stream starts with 0x1b, 0x74, 13. The reset at the end keeps
  // this slip's settings from reaching the next one.
  return Buffer.from([
    ...set.selectCodePage,
    set.codePages[charset]!,
    ...ops.flatMap(op => styled(set, op, [...encode(lineOf(op, WIDTHS[printer.width])), LF])),
    ...[set.align.left, LF, set.advance, set.advance, set.cut, RESET].flat(),
  ])
}

function styled(set: CommandSet, op: ReceiptOp, line: number[]): number[] {
  if (op.op === 'blank') return line
  // The alignment of the line before is still in force, so a rule after a centered title would
  // otherwise inherit it.
  if (op.op === 'line') return [...set.align.left, ...line]
  // A pair is already padded to the full width, so it is set from the left.
  const aligned = [...set.align[op.op === 'text' ? op.align : 'left'], ...line]
  const sized = op.big ? [...set.doubleHeight, ...aligned, ...set.normalSize] : aligned
  // Bold is set explicitly either way, and both size and bold are taken back after the line, so no
  // operation depends on the one before.
  return [...(op.bold ? set.boldOn : set.boldOff), ...sized, ...set.boldOff]
}
