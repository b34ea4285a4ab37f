import iconv from 'iconv-lite'
import type { Charset } from '../../../../shared/api/restoran'

const ENCODINGS: Record<Charset, string> = {
  PC857_TURKISH: 'cp857',
  WPC1254_TURKISH: 'cp1254',
  PC852_LATIN2: 'cp852',
  PC850_MULTILINGUAL: 'cp850',
  PC858_EURO: 'cp858',
  PC437_USA: 'cp437',
  WPC1252: 'cp1252',
}

/** The plain character, and those that it stands for although they don't decompose into it. */
const LOOK_ALIKES = Object.entries({
  i: 'ı',
  l: 'ł',
  L: 'Ł',
  d: 'đ',
  D: 'Đ',
  o: 'ø',
  O: 'Ø',
  "'": '‘’‚‛′‹›',
  '"': '“”„‟″«»',
  '-': '‐‑‒–—―−',
})

const UNASSIGNED = '\ufffd'
const EVERY_BYTE = Buffer.from(Array.from({ length: 256 }, (_, byte) => byte))

/** One byte for each character, so that columns stay where the preview shows them. */
export function textEncoder(charset: Charset): (text: string) => number[] {
  const bytes = new Map([...iconv.decode(EVERY_BYTE, ENCODINGS[charset])].map((char, byte) => [char, byte]))
  bytes.delete(UNASSIGNED)
  return text => [...text].map(char => bytes.get(char) ?? bytes.get(standInFor(char)) ?? bytes.get('?')!)
}

function standInFor(char: string): string {
  const lookAlike = LOOK_ALIKES.find(([, others]) => others.includes(char))
  return lookAlike?.[0] ?? /^\p{L}/u.exec(char.normalize('NFD'))?.[0] ?? '?'
}
