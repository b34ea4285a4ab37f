import { getDatabase, getDatabasePath, inTransaction } from '../../database/db'
import { clearDanglingLinks } from '../../database/migrations/danglingLinks'
import { FIND_UNKNOWN_ORPHAN } from '../../database/orphans'
import { queryFile } from '../../database/queryFile'
import { log } from '../../utils/logService'

/**
 * For before the data file becomes a backup. Another program may have left links into nothing in it, for which a
 * restore would refuse the copy.
 */
export async function settleStrayLinks(): Promise<void> {
  try {
    const [strays] = await queryFile(getDatabasePath(), [FIND_UNKNOWN_ORPHAN])
    if (strays!.length > 0) inTransaction(() => clearDanglingLinks(getDatabase()))
  } catch (error) {
    // A file that can't even be asked needs its backup, or its restore, all the more.
    log.error('[backupService] settleStrayLinks:', (error as Error).message)
  }
}
