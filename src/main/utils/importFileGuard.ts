import fs from 'node:fs'
import { t } from '../i18n'

const MAX_IMPORT_MIB = 25

/** Looked up before the file is opened, so an oversized one costs nothing. */
export function assertImportFileSize(file: string): void {
  if (fs.statSync(file).size > MAX_IMPORT_MIB * 1024 * 1024) {
    throw new Error(t('errSystem.import_file_too_large', { max: MAX_IMPORT_MIB }))
  }
}
