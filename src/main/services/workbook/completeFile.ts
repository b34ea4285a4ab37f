import { existsSync, renameSync } from 'node:fs'
import fs from 'node:fs/promises'
import path from 'node:path'
import { onceLetGo, removeFile } from '../../../desktop/heldFile'
import type { ExportResult } from '../../../shared/api/files'
import { unfinishedPathOf } from './exportFolder'

/** A file that is held for longer is open in a spreadsheet program, and the user should hear of it soon. */
const OPEN_ELSEWHERE_AFTER_MS = 2_000

export interface Target {
  folder: string
  fileName: string
  /** A file that already has the name is replaced, unless the new one shall get a number instead. */
  ifTaken?: 'replace' | 'number'
}

/** The file appears under its name only once `write` has filled it. */
export async function writeCompleteFile(
  { folder, fileName, ifTaken = 'replace' }: Target,
  write: (file: fs.FileHandle) => Promise<unknown>,
): Promise<ExportResult> {
  const unfinished = unfinishedPathOf(path.join(folder, fileName))
  await fs.mkdir(folder, { recursive: true })
  try {
    const file = await fs.open(unfinished, 'w')
    try {
      await write(file)
    } finally {
      await file.close()
    }
    const finalName = await onceLetGo(() => {
      // Without a pause between the two, or another export could take the name meanwhile.
      const name = ifTaken === 'number' ? firstFreeName(folder, fileName) : fileName
      renameSync(unfinished, path.join(folder, name))
      return name
    }, OPEN_ELSEWHERE_AFTER_MS)
    return { success: true, fileName: finalName, filePath: path.join(folder, finalName) }
  } catch (error) {
    await removeFile(unfinished).catch(() => {})
    throw error
  }
}

/** "kasa-raporu.xlsx", then "kasa-raporu-2.xlsx" and so on. */
function firstFreeName(folder: string, fileName: string): string {
  const { name, ext } = path.parse(fileName)
  let candidate = fileName
  for (let number = 2; existsSync(path.join(folder, candidate)); number++) candidate = `${name}-${number}${ext}`
  return candidate
}
