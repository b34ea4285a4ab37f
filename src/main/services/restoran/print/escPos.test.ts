/*
 * Checks the printed bytes, the text preview and the wrapping of slips. One sample slip goes
 * through renderBuffer and through node-thermal-printer, and both must give the same bytes for
 * each type, code page and paper width tried. Rongta is compared with Epson instead. Code pages
 * are read back by the system's iconv, and the remaining tests cover characters that need
 * replacing or removing.
 */
import { spawnSync } from 'node:child_process'
import { BreakLine, type CharacterSet, type PrinterTypes, ThermalPrinter } from 'node-thermal-printer'
import { expect, test } from 'vitest'
import { CHARSETS, type Charset, PAPER_WIDTHS, type PrinterType } from '../../../../shared/api/restoran/printing'
import { textEncoder } from './codePages'
import { renderBuffer } from './escPos'
import { BLANK, type ReceiptOp, RULE, renderText, WIDTHS } from './receiptOps'
import { BIG, BOLD, CENTERED, pairOp, textOp, wrapText } from './slipText'

/** Its letters are in all seven code pages. */
const SLIP = [
  textOp('Köfteci Üç', { ...CENTERED, ...BIG }),
  RULE,
  textOp('Çörek', BOLD),
  pairOp('  2 x 5,00', '10,00'),
  BLANK,
  pairOp('Ödenen', '10,00', BIG),
]

/**
 * Replays the sample slip as calls to the library. The order of the calls matters, since the
 * buffers are compared byte for byte: bold, size, alignment, text, then size and bold back.
 */
function asTheLibraryPrints(type: string, charset: Charset, width: number): Buffer {
  const printer = new ThermalPrinter({
    type: type as PrinterTypes,
    characterSet: charset as CharacterSet,
    interface: '',
    breakLine: BreakLine.NONE,
    width,
  })
  for (const op of SLIP) {
    if (op.op === 'blank') printer.newLine()
    else if (op.op === 'line') {
      // A rule follows a centered title in the sample, so the alignment has to be set again.
      printer.alignLeft()
      printer.drawLine()
    } else {
      printer.bold(op.bold)
      if (op.big) printer.setTextDoubleHeight()
      if (op.op === 'text' && op.align === 'center') printer.alignCenter()
      else printer.alignLeft()
      if (op.op === 'text') printer.println(op.text)
      else printer.leftRight(op.left, op.right)
      if (op.big) printer.setTextNormal()
      printer.bold(false)
    }
  }
  printer.alignLeft()
  printer.newLine()
  // The library's cut has to supply all that renderBuffer ends with after the empty line: two
  // advances, the cut and the reset.
  printer.cut()
  return printer.getBuffer()
}

function bytesOf(ops: ReceiptOp[], type: PrinterType = 'epson', charset: Charset = 'PC857_TURKISH'): Buffer {
  return renderBuffer(ops, { type, charset, width: 58 })
}

test.each(['epson', 'star', 'tanca', 'daruma', 'custom'] as const)('%s gets the bytes of another encoder', type => {
  for (const charset of CHARSETS) {
    // The library has nothing to say to Star about Windows-1254.
    const selected = type === 'star' && charset === 'WPC1254_TURKISH' ? 'PC857_TURKISH' : charset
    for (const width of PAPER_WIDTHS) {
      expect(renderBuffer(SLIP, { type, charset, width })).toEqual(asTheLibraryPrints(type, selected, WIDTHS[width]))
    }
  }
})

test('Rongta differs from Epson in the numbers of its code pages alone', () => {
  const numbers = CHARSETS.map(charset => {
    const [rongta, epson] = [bytesOf(SLIP, 'rongta', charset), bytesOf(SLIP, 'epson', charset)]
    // Byte 2 is the code page number, right after the two bytes of the select command. All other
    // bytes must be equal.
    expect([...rongta].toSpliced(2, 1)).toEqual([...epson].toSpliced(2, 1))
    return rongta[2]
  })
  // In the order of CHARSETS; only the first two, 29 and 32, differ from Epson's 13 and 48.
  expect(numbers).toEqual([29, 32, 18, 2, 19, 0, 16])
})

// Skipped where the iconv program is absent or doesn't know CP858, as the status is then not 0.
test.runIf(spawnSync('iconv', ['-f', 'CP858'], { input: '' }).status === 0).each([
  ['PC857_TURKISH', 'CP857', 'ÇçĞğİıÖöŞşÜü'],
  ['WPC1254_TURKISH', 'CP1254', 'ÇçĞğİıÖöŞşÜü'],
  ['PC852_LATIN2', 'CP852', 'ÇçGgIiÖöŞşÜü'],
  ['PC850_MULTILINGUAL', 'CP850', 'ÇçGgIıÖöSsÜü'],
  ['PC858_EURO', 'CP858', 'ÇçGgIiÖöSsÜü'],
  ['PC437_USA', 'CP437', 'ÇçGgIiÖöSsÜü'],
  ['WPC1252', 'CP1252', 'ÇçGgIiÖöSsÜü'],
] as const)("the system reads %s's Turkish letters back, or their base letters", (charset, name, letters) => {
  const input = Buffer.from(textEncoder(charset)('ÇçĞğİıÖöŞşÜü'))
  expect(spawnSync('iconv', ['-f', name, '-t', 'UTF-8'], { input }).stdout.toString()).toBe(letters)
})

test('a character that the code page lacks becomes exactly one other', () => {
  // Latin-1 turns each byte into one character, so the length of the result shows the number of
  // columns.
  const ascii = (text: string, charset: Charset) => Buffer.from(textEncoder(charset)(text)).toString('latin1')
  // The pizza is two UTF-16 units but gives one question mark. ≠ decomposes into = and a stroke,
  // but only a letter is accepted as a base.
  expect(ascii('“a” ‘b’ – ł 🍕 寿 ≠', 'PC437_USA')).toBe(`"a" 'b' - l ? ? ?`)
  expect(ascii('\ufffd\u009b', 'WPC1252')).toBe('??')
})

test('no text can carry a command, and an accent typed apart takes no column', () => {
  // The last string is the control character \x10 followed by the digit 5.
  const hostile = [textOp('no\x1b@ \x1dV\0salt\x7f\n'), pairOp('s\u0327is\u0327\x1b', '\x105')]
  const harmless = [textOp('no@ Vsalt'), pairOp('şiş', '5')]
  expect(bytesOf(hostile)).toEqual(bytesOf(harmless))
  // 3 letters, 28 blanks and 1 digit fill the 32 columns of 58 mm paper.
  expect(renderText(hostile, 58)).toBe(`no@ Vsalt\nşiş${' '.repeat(28)}5`)
})

test('the preview centers and pads; a pair too long keeps one blank, on paper too', () => {
  const [left, right] = ['l'.repeat(20), 'r'.repeat(12)]
  const ops = [textOp('a'.repeat(31), CENTERED), textOp('🍕'.repeat(30), CENTERED), pairOp(left, right), BLANK, RULE]
  expect(renderText(ops, 58).split('\n')).toEqual([
    'a'.repeat(31),
    ` ${'🍕'.repeat(30)}`,
    `${left} ${right}`,
    '',
    '-'.repeat(32),
  ])
  expect(bytesOf(ops).includes(`${left} ${right}\n`)).toBe(true)
})

// Runs of blanks shrink to one, an empty line survives, and a word of 12 letters is cut into 5, 5
// and 2, after which the next word still fits.
test.each([
  ['aa  bb\tcc', ['aa bb', 'cc']],
  ['a bbbbbbbbbbbb c', ['a', 'bbbbb', 'bbbbb', 'bb c']],
  ['a\n\nb', ['a', '', 'b']],
  ['🍕🍕🍕🍕🍕🍕', ['🍕🍕🍕🍕🍕', '🍕']],
])('%j wraps at five characters', (text, lines) => {
  expect(wrapText(text, 5)).toEqual(lines)
})
