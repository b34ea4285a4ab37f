import { randomUUID } from 'node:crypto'
import { gzipSync } from 'node:zlib'
import { type PackedValue, packValue } from './records'

/*
 * One pipe carries everything between core and page, a message at a time. A large answer therefore travels in pieces,
 * which the page fetches one by one, and other answers find room between them.
 */

/** The protocol is slow with long texts. */
const LONGEST_DIRECT_ANSWER = 64 * 1024
const ROWS_PER_PIECE = 2_000
const BYTES_PER_PIECE = 256 * 1024
/** A page that fetches nothing of an answer for so long has gone, or was loaded anew. */
const PATIENCE_MS = 60_000
export const PIECES_PATH = '/answer/'

/** The fields and places that lead from the top of an answer to one of its lists. */
type Path = string[]

/** More rows for the list at `path`. */
export interface RowsPiece extends PackedValue {
  path: Path
}

/** What the page gets in place of a large answer. Its pieces lie at `address` followed by their number. */
export interface Notice {
  address: string
  count: number
  /** Given when the pieces are the bytes of a Blob, and no records. */
  blobType?: string
}

/** A short answer is one text; a longer one is compressed pieces. */
export type Piece = string | Uint8Array

/** An answer that `recordPieces` has cut elsewhere: the core hands it on without looking into it. */
export class PackedAnswer {
  constructor(readonly pieces: Piece[]) {}
}

/** First the answer with its long lists left empty, then their rows. Each piece can be read by itself. */
export function* recordPieces(answer: unknown): Generator<Piece> {
  const longLists: [Path, unknown[]][] = []
  const outline = JSON.stringify(packValue(withoutLongLists(answer, [], longLists)))
  yield longLists.length === 0 && outline.length <= LONGEST_DIRECT_ANSWER ? outline : compress(outline)
  for (const [path, list] of longLists) {
    for (let start = 0; start < list.length; start += ROWS_PER_PIECE) {
      const piece: RowsPiece = { path, ...packValue(list.slice(start, start + ROWS_PER_PIECE)) }
      yield compress(JSON.stringify(piece))
    }
  }
}

/** Keeps the pieces of large answers until the page fetches them, each of them once. */
export class WaitingPieces {
  private readonly answers = new Map<string, { pieces: Map<string, Blob | Uint8Array>; patience: NodeJS.Timeout }>()

  /** The text to send to the page: the answer itself, or the notice of its pieces. */
  offer(answer: unknown): string {
    if (answer instanceof Blob) return this.keep(slices(answer), answer.type)
    const pieces = answer instanceof PackedAnswer ? answer.pieces : [...recordPieces(answer)]
    return typeof pieces[0] === 'string' ? pieces[0] : this.keep(pieces as Uint8Array[])
  }

  /** Null for a piece that was fetched before, has waited too long, or whose file has changed meanwhile. */
  async take(path: string): Promise<Uint8Array | null> {
    const address = path.slice(0, path.lastIndexOf('/') + 1)
    const answer = this.answers.get(address)
    const piece = answer?.pieces.get(path)
    if (!answer || !piece) return null
    answer.pieces.delete(path)
    answer.patience.refresh()
    return piece instanceof Blob ? piece.bytes().catch(() => null) : piece
  }

  private keep(pieces: (Blob | Uint8Array)[], blobType?: string): string {
    const address = `${PIECES_PATH}${randomUUID()}/`
    this.answers.set(address, {
      pieces: new Map(pieces.map((piece, number) => [address + number, piece])),
      patience: this.dropLater(address),
    })
    return JSON.stringify({ address, count: pieces.length, blobType } satisfies Notice)
  }

  private dropLater(address: string): NodeJS.Timeout {
    return setTimeout(() => this.answers.delete(address), PATIENCE_MS).unref()
  }
}

/** The slices of a file's Blob are read from the disk only when they are fetched. */
function slices(blob: Blob): Blob[] {
  const count = Math.ceil(blob.size / BYTES_PER_PIECE)
  return Array.from({ length: count }, (_, i) => blob.slice(i * BYTES_PER_PIECE, (i + 1) * BYTES_PER_PIECE))
}

/** Copies only what holds a long list; all else is shared with the answer. */
function withoutLongLists(value: unknown, path: Path, found: [Path, unknown[]][]): unknown {
  if (!isContainer(value)) return value
  const isList = Array.isArray(value)
  if (isList && value.length > ROWS_PER_PIECE) {
    found.push([path, value])
    return []
  }
  let copy: Record<string, unknown> | undefined
  for (const key in value) {
    if (!isContainer(value[key])) continue
    const content = withoutLongLists(value[key], [...path, key], found)
    if (content === value[key]) continue
    copy ??= Object.assign(isList ? ([] as never) : {}, value)
    copy[key] = content
  }
  return copy ?? value
}

function isContainer(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !('toJSON' in value)
}

function compress(text: string): Uint8Array {
  return gzipSync(text, { level: 1 })
}
