import { type Budget, MAX_TOKEN_CHARS } from './limits'

/** Elements are named without their prefix; one that closes itself is opened and closed. */
export interface XmlListener {
  open(name: string, attributes: string): void
  close?(name: string): void
  /** As it is written: see `unescapeXml`. */
  text?(written: string): void
  /** Once this is true, the rest is passed over. */
  isDone?(): boolean
}

const SPACE = 32
const EXCLAMATION = 33
const QUOTE = 34
const APOSTROPHE = 39
const SLASH = 47
const COLON = 58
const GREATER = 62

const ESCAPE = /&(amp|lt|gt|quot|apos);|&#(\d{1,7}|x[\dA-Fa-f]{1,6});|_x([\dA-Fa-f]{4})_|\r\n?/g
const ENTITIES: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" }
const CDATA = '<![CDATA['
const INCOMPLETE = -1

/** Goes through a document once and keeps nothing of it. Entities that the document declares itself stay as written. */
export async function scanXml(pieces: AsyncIterable<string>, budget: Budget, listener: XmlListener): Promise<void> {
  let rest = ''
  for await (const piece of pieces) {
    if (listener.isDone?.()) continue
    budget.spend('xmlChars', piece.length)
    const xml = rest + piece
    let at = 0
    let tags = 0
    for (let start = xml.indexOf('<'); start >= 0; start = xml.indexOf('<', at)) {
      if (start > at) listener.text?.(xml.slice(at, start))
      at = start
      tags++
      const isSection = xml.charCodeAt(start + 1) === EXCLAMATION
      const end = isSection ? scanSection(xml, start, listener, budget) : scanTag(xml, start, listener)
      if (end === INCOMPLETE) break
      at = end
    }
    budget.spend('tags', tags)
    rest = xml.slice(at)
    if (rest.length > MAX_TOKEN_CHARS) throw new Error('A tag or a text without an end')
  }
}

/** Makes the function that finds one attribute's value as written, whatever its prefix; a missing one is empty. */
export function attribute(name: string): (attributes: string) => string {
  const pattern = new RegExp(`[\\s:]${name}\\s*=\\s*(?:"([^"]*)"|'([^']*)')`)
  return attributes => {
    const found = pattern.exec(attributes)
    return found?.[1] ?? found?.[2] ?? ''
  }
}

/** Undoes XML's escapes, and those like "_x000D_" with which a workbook writes what XML cannot hold. */
export function unescapeXml(written: string, budget: Budget): string {
  if (!/[&_\r]/.test(written)) return written
  return written.replace(ESCAPE, (_, entity?: string, code?: string, hexCode?: string) => {
    budget.spend('escapes')
    if (entity) return ENTITIES[entity]!
    if (code) return String.fromCodePoint(Number(`0${code}`))
    return hexCode ? String.fromCharCode(Number.parseInt(hexCode, 16)) : '\n'
  })
}

/** Answers where the tag ends. */
function scanTag(xml: string, start: number, listener: XmlListener): number {
  const isClosing = xml.charCodeAt(start + 1) === SLASH
  let nameStart = start + (isClosing ? 2 : 1)
  let nameEnd = nameStart
  for (; nameEnd < xml.length; nameEnd++) {
    const code = xml.charCodeAt(nameEnd)
    if (code <= SPACE || code === SLASH || code === GREATER) break
    if (code === COLON) nameStart = nameEnd + 1
  }
  const end = tagEnd(xml, nameEnd)
  if (end === INCOMPLETE) return end
  const name = xml.slice(nameStart, nameEnd)
  if (!isClosing) listener.open(name, xml.slice(nameEnd, end))
  if (isClosing || xml.charCodeAt(end - 1) === SLASH) listener.close?.(name)
  return end + 1
}

/** A ">" between quotes ends nothing. */
function tagEnd(xml: string, from: number): number {
  let openQuote = 0
  for (let at = from; at < xml.length; at++) {
    const code = xml.charCodeAt(at)
    if (openQuote) openQuote = code === openQuote ? 0 : openQuote
    else if (code === GREATER) return at
    else if (code === QUOTE || code === APOSTROPHE) openQuote = code
  }
  return INCOMPLETE
}

/** A comment, a literal text or a declaration; answers where it ends. */
function scanSection(xml: string, start: number, listener: XmlListener, budget: Budget): number {
  const isText = xml.startsWith(CDATA, start)
  if (!isText && !xml.startsWith('<!--', start)) return scanTag(xml, start, listener)
  const end = xml.indexOf(isText ? ']]>' : '-->', start)
  if (end < 0) return INCOMPLETE
  if (isText) {
    const parts = xml.slice(start + CDATA.length, end).split('&')
    budget.spend('escapes', parts.length - 1)
    listener.text?.(parts.join('&amp;'))
  }
  return end + 3
}
