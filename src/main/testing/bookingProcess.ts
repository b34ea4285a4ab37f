import fs from 'node:fs'
import { setDataFolder } from '../../desktop/paths'
import { getDatabase } from '../database/db'
import { createCariAccount } from '../services/cariService'
import { bulkCancelCashTransactions, createCariLinkedCashTransaction } from '../services/cashService'
import { createCheck, updateCheckStatus } from '../services/checkService'
import { todayLocal } from '../utils/dateUtils'

// Books without pause until it is killed, and says of each saved record at once that it is saved.

setDataFolder(process.argv[2]!)
getDatabase()
const today = todayLocal()
const { id: cari_account_id } = createCariAccount({ name: 'Customer' })

for (let round = 1; ; round++) {
  const entry = { transaction_type: 'income', amount_kurus: round, transaction_date: today, cari_account_id } as const
  const ids = [1, 2, 3].map(() => saved('cash_transactions', createCariLinkedCashTransaction(entry).id))
  bulkCancelCashTransactions(ids.slice(1))
  const check = createCheck({
    check_type: 'received',
    amount_kurus: round,
    issue_date: today,
    due_date: today,
    cari_account_id,
  })
  saved('checks', updateCheckStatus(check.id, 'cleared').id)
}

function saved(table: string, id: number): number {
  // Not through a stream: what waits in one would be lost with the process.
  fs.writeSync(1, `${table} ${id}\n`)
  return id
}
