import { randomBytes } from 'node:crypto'
import { t } from '../i18n'

export type ChosenFiles = Map<string, { path: string; expiresAt: number }>

const TTL_MS = 10 * 60_000
let chosenFiles: ChosenFiles = new Map()

/** Stands for a file that the user chose in a dialog of the core: the page never learns or names a path. */
export function createToken(path: string, lifetimeMs: number = TTL_MS): string {
  const now = Date.now()
  for (const [token, { expiresAt }] of chosenFiles) if (now > expiresAt) chosenFiles.delete(token)
  const token = randomBytes(32).toString('hex')
  chosenFiles.set(token, { path, expiresAt: now + lifetimeMs })
  return token
}

/** The chosen file. The token stays valid, so a preview and the import after it can share one. */
export function resolveToken(token: unknown): string {
  const file = typeof token === 'string' ? chosenFiles.get(token) : undefined
  if (file && Date.now() <= file.expiresAt) return file.path
  deleteToken(token)
  throw new Error(t('errSystem.import_token_invalid'))
}

export function deleteToken(token: unknown): void {
  chosenFiles.delete(token as string)
}

/** A reader gets them with each reading, so that it can preview an import. */
export function getChosenFiles(): ChosenFiles {
  return chosenFiles
}

export function setChosenFiles(files: ChosenFiles): void {
  chosenFiles = files
}
