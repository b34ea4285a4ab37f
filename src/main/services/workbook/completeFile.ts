import { existsSync, renameSync } from 'node:fs'
import fs from 'node:fs/promises'
import path from 'node:path'
import type { ExportResult } from '../../../shared/api/files'
import { onceLetGo } from '../../utils/heldFile'
import { unfinishedPathOf } from './exportFolder'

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
    // Without a pause between the two, or another export could take the name meanwhile.
    const finalName = ifTaken === 'number' ? firstFreeName(folder, fileName) : fileName
    const filePath = path.join(folder, finalName)
    // Held for longer, it is open in another program, and the user is told so.
    onceLetGo(() => renameSync(unfinished, filePath), 300)
    return { success: true, fileName: finalName, filePath }
  } catch (error) {
    await fs.rm(unfinished, { force: true })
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
