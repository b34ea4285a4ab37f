import { StringDecoder } from 'node:string_decoder'
import { crc32, createInflateRaw } from 'node:zlib'
import { CENTRAL_HEADER, DEFLATED, END_OF_DIRECTORY } from '../zipFile'
import { TooMuchData } from './limits'

const ZIP64_LOCATOR = 0x07064b50
const ZIP64_FIELD = 1
/** Stands where the true number is in the ZIP64 field. */
const SEE_ZIP64 = 0xffffffff
const PIECE_BYTES = 256 * 1024

/** A ZIP file in memory. Only the parts that are asked for are unpacked; one that points beyond the file fails. */
export class Archive {
  /** Where the directory describes each part. Names in a workbook are the same in any letter case. */
  private readonly headers = new Map<string, number>()

  constructor(private readonly bytes: Buffer) {
    let at = directoryOffset(bytes)
    while (bytes.readUInt32LE(at) === CENTRAL_HEADER) {
      const nameEnd = at + 46 + bytes.readUInt16LE(at + 28)
      this.headers.set(bytes.toString('utf8', at + 46, nameEnd).toLowerCase(), at)
      at = nameEnd + bytes.readUInt16LE(at + 30) + bytes.readUInt16LE(at + 32)
    }
  }

  has(name: string): boolean {
    return this.headers.has(name.toLowerCase())
  }

  /** A part's text, piece by piece; the part is held to the size and the checksum that the directory declares. */
  async *text(name: string, maxBytes: number): AsyncGenerator<string> {
    const header = this.headers.get(name.toLowerCase())
    if (header === undefined) throw new Error(`No part ${name}`)
    const { size, checksum, isDeflated, packed } = describePart(this.bytes, header)
    if (size > maxBytes) throw new TooMuchData(`${name} unpacks to ${size} bytes`)

    const pieces = isDeflated ? createInflateRaw({ chunkSize: PIECE_BYTES }).end(packed) : [packed]
    const decoder = new StringDecoder()
    const found = { size: 0, checksum: 0 }
    for await (const piece of pieces) {
      found.size += piece.length
      if (found.size > size) throw new Error(`${name} is larger than declared`)
      found.checksum = crc32(piece, found.checksum)
      yield decoder.write(piece)
    }
    if (found.checksum !== checksum) throw new Error(`${name} is damaged`)
  }
}

function directoryOffset(bytes: Buffer): number {
  const signature = Buffer.alloc(4)
  signature.writeUInt32LE(END_OF_DIRECTORY)
  const end = bytes.lastIndexOf(signature)
  if (end < 0) throw new Error('No archive')
  if (bytes.readUInt32LE(end - 20) !== ZIP64_LOCATOR) return bytes.readUInt32LE(end + 16)
  return readLong(bytes, readLong(bytes, end - 12) + 48)
}

function describePart(bytes: Buffer, header: number) {
  let longsRead = 0
  const readNumber = (field: number) => {
    const short = bytes.readUInt32LE(header + field)
    return short === SEE_ZIP64 ? readLong(bytes, zip64Numbers(bytes, header) + 8 * longsRead++) : short
  }
  // In the order in which the ZIP64 field has them.
  const size = readNumber(24)
  const packedSize = readNumber(20)
  const localHeader = readNumber(42)
  const start = localHeader + 30 + bytes.readUInt16LE(localHeader + 26) + bytes.readUInt16LE(localHeader + 28)
  return {
    size,
    checksum: bytes.readUInt32LE(header + 16),
    isDeflated: bytes.readUInt16LE(header + 10) === DEFLATED,
    packed: bytes.subarray(start, start + packedSize),
  }
}

function zip64Numbers(bytes: Buffer, header: number): number {
  const start = header + 46 + bytes.readUInt16LE(header + 28)
  const end = start + bytes.readUInt16LE(header + 30)
  for (let field = start; field < end; field += 4 + bytes.readUInt16LE(field + 2)) {
    if (bytes.readUInt16LE(field) === ZIP64_FIELD) return field + 4
  }
  throw new Error('A part without its size')
}

function readLong(bytes: Buffer, at: number): number {
  return Number(bytes.readBigUInt64LE(at))
}
