import type fs from 'node:fs/promises'
import { crc32, createDeflateRaw } from 'node:zlib'

const LOCAL_HEADER = 0x04034b50
export const CENTRAL_HEADER = 0x02014b50
export const END_OF_DIRECTORY = 0x06054b50
const VERSION = 20
export const DEFLATED = 8
/** 1 January 1980, the format's zero: equal contents give equal files. */
const DOS_DATE = 33

interface Entry {
  name: Buffer
  offset: number
  checksum: number
  packedSize: number
  size: number
}

/**
 * Writes an archive of texts, piece by piece: never more than a few pieces are in memory, and after each one other
 * work gets its turn, because packing runs beside the program's thread.
 */
export async function writeZip(file: fs.FileHandle, texts: Record<string, Iterable<string>>): Promise<void> {
  const entries: Entry[] = []
  let position = 0
  const append = async (bytes: Uint8Array) => {
    await writeWhole(file, bytes, position)
    position += bytes.length
  }

  for (const [path, text] of Object.entries(texts)) {
    const entry = { name: Buffer.from(path), offset: position, checksum: 0, packedSize: 0, size: 0 }
    entries.push(entry)
    // The sizes are known only afterwards; the header's place is kept for them.
    position += localHeader(entry).length
    for await (const packed of pack(text, entry)) await append(packed)
    await writeWhole(file, localHeader(entry), entry.offset)
  }

  const directoryOffset = position
  for (const entry of entries) await append(centralHeader(entry))
  await append(endOfDirectory(entries.length, position - directoryOffset, directoryOffset))
}

/** A write may stop in the middle without an error, as on a full disk; only the next one tells why. */
async function writeWhole(file: fs.FileHandle, bytes: Uint8Array, position: number): Promise<void> {
  let written = 0
  while (written < bytes.length) {
    written += (await file.write(bytes, written, bytes.length - written, position + written)).bytesWritten
  }
}

async function* pack(text: Iterable<string>, entry: Entry): AsyncGenerator<Buffer> {
  const deflate = createDeflateRaw()
  const feed = async () => {
    for (const piece of text) {
      const bytes = Buffer.from(piece)
      entry.size += bytes.length
      entry.checksum = crc32(bytes, entry.checksum)
      await new Promise<void>((resolve, reject) => {
        deflate.write(bytes, error => (error ? reject(error) : resolve()))
      })
    }
    deflate.end()
  }
  feed().catch(error => deflate.destroy(error))
  for await (const packed of deflate) {
    entry.packedSize += packed.length
    yield packed
  }
}

function localHeader(entry: Entry): Buffer {
  const header = Buffer.alloc(30)
  header.writeUInt32LE(LOCAL_HEADER, 0)
  writeDescription(header, 4, entry)
  return Buffer.concat([header, entry.name])
}

function centralHeader(entry: Entry): Buffer {
  const header = Buffer.alloc(46)
  header.writeUInt32LE(CENTRAL_HEADER, 0)
  header.writeUInt16LE(VERSION, 4)
  writeDescription(header, 6, entry)
  header.writeUInt32LE(entry.offset, 42)
  return Buffer.concat([header, entry.name])
}

/** The fields that both kinds of header share, in the same order. */
function writeDescription(header: Buffer, at: number, { name, checksum, packedSize, size }: Entry): void {
  header.writeUInt16LE(VERSION, at)
  header.writeUInt16LE(DEFLATED, at + 4)
  header.writeUInt16LE(DOS_DATE, at + 8)
  header.writeUInt32LE(checksum, at + 10)
  header.writeUInt32LE(packedSize, at + 14)
  header.writeUInt32LE(size, at + 18)
  header.writeUInt16LE(name.length, at + 22)
}

function endOfDirectory(count: number, size: number, offset: number): Buffer {
  const end = Buffer.alloc(22)
  end.writeUInt32LE(END_OF_DIRECTORY, 0)
  end.writeUInt16LE(count, 8)
  end.writeUInt16LE(count, 10)
  end.writeUInt32LE(size, 12)
  end.writeUInt32LE(offset, 16)
  return end
}
