import { FIND_UNKNOWN_ORPHAN } from '../../database/orphans'
import { queryFile } from '../../database/queryFile'
import { type TextKey, t } from '../../i18n'
import { validateSqliteFile } from './backupFiles'

const TELLTALE_TABLES = ['app_settings', 'cari_accounts', 'cash_transactions']

/** Answers why a file must not be restored, or null. */
export async function checkRestoreSource(file: string): Promise<string | null> {
  const refusal = await findRefusal(file)
  return refusal && t(refusal)
}

async function findRefusal(file: string): Promise<TextKey | null> {
  if (!(await validateSqliteFile(file)) || !(await looksLikeAppDatabase(file))) return 'errSystem.backup_file_invalid'
  return (await hasForeignKeyViolations(file)) ? 'errSystem.backup_file_orphans' : null
}

async function looksLikeAppDatabase(file: string): Promise<boolean> {
  try {
    const [tables] = await queryFile(file, ["SELECT name FROM sqlite_master WHERE type = 'table'"])
    const names = new Set((tables as { name: string }[]).map(table => table.name))
    return TELLTALE_TABLES.every(name => names.has(name))
  } catch {
    return false
  }
}

async function hasForeignKeyViolations(file: string): Promise<boolean> {
  try {
    const [violations] = await queryFile(file, [FIND_UNKNOWN_ORPHAN])
    return violations!.length > 0
  } catch {
    return true
  }
}
