import fs from 'node:fs'
import { t } from '../i18n'

const MIB = 1024 * 1024
export const MAX_IMPORT_FILE_BYTES = 25 * MIB

/** Looked up before the file is opened, so an oversized one costs nothing. */
export function assertImportFileSize(file: string, maxBytes: number = MAX_IMPORT_FILE_BYTES): void {
  if (fs.statSync(file).size > maxBytes) {
    throw new Error(t('errSystem.import_file_too_large', { max: Math.round(maxBytes / MIB) }))
  }
}
