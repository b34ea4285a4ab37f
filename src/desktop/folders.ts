import fs from 'node:fs/promises'
import path from 'node:path'
import type { Folder, FolderEntry } from './frame/types'
import { texts } from './texts'

interface FolderQuery {
  foldersOnly: boolean
  extensions: string[] | null
}

/** Hidden files, those of Windows itself, and the marks that spreadsheet programs leave beside open workbooks. */
const NOT_FOR_USERS = /^(\.|~?\$)/

/** Answers the folder's content, the file when the path names one, or nothing when it cannot be read. */
export async function readFolder(place: string, query: FolderQuery): Promise<{ folder?: Folder; file?: string }> {
  const folder = path.resolve(place)
  try {
    if (!(await fs.stat(folder)).isDirectory()) return { file: folder }
    const found = await fs.readdir(folder, { withFileTypes: true })
    const visible = found.filter(entry => !NOT_FOR_USERS.test(entry.name))
    const entries = await Promise.all(visible.map(entry => describe(path.join(folder, entry.name), query)))
    const parent = path.dirname(folder)
    return {
      folder: {
        path: folder,
        parent: parent === folder ? null : parent,
        entries: entries.filter(entry => entry !== null).sort(byKindAndName),
      },
    }
  } catch {
    return {}
  }
}

/** A stick or a cloud's folder comes to a Windows computer some day, which could not open a folder of such a name. */
const REFUSED_BY_WINDOWS = /[<>:"\\|?*]|^(con|prn|aux|nul|com\d|lpt\d)(\.|$)/i

/** Answers the new folder's path, or null when there can be none of this name. */
export async function createFolder(parent: string, name: string): Promise<string | null> {
  // Windows leaves out dots and blanks at the end as well.
  const usable = name.trim().replace(/[. ]+$/, '')
  const folder = path.join(parent, usable)
  if (REFUSED_BY_WINDOWS.test(usable) || path.dirname(folder) !== path.resolve(parent)) return null
  return fs.mkdir(folder).then(
    () => folder,
    () => null,
  )
}

async function describe(file: string, query: FolderQuery): Promise<FolderEntry | null> {
  const facts = await fs.stat(file).catch(() => null)
  if (!facts) return null
  const isFolder = facts.isDirectory()
  const extension = path.extname(file).slice(1).toLowerCase()
  if (!isFolder && (query.foldersOnly || (query.extensions && !query.extensions.includes(extension)))) return null
  const modified = isFolder
    ? ''
    : facts.mtime.toLocaleString(texts.language, { dateStyle: 'short', timeStyle: 'short' })
  return { name: path.basename(file), path: file, isFolder, modified }
}

function byKindAndName(a: FolderEntry, b: FolderEntry): number {
  return Number(b.isFolder) - Number(a.isFolder) || a.name.localeCompare(b.name, texts.language, { numeric: true })
}
