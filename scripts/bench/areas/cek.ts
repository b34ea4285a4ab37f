/*
 * Compares the cheque page with a plain read of its table, then saves cheques for the largest
 * account and cashes pending ones.
 */
import type { BenchArea } from '../area'
import { LARGEST_ACCOUNT } from '../baseCompany'
import { TODAY } from '../periods'
import { ROWS } from '../stopwatch'

const CHECK = { check_type: 'received', amount_kurus: 500_00, issue_date: TODAY, due_date: TODAY }

export default {
  async measure(bench) {
    await bench.page('menu.checks', ROWS, 'SELECT * FROM checks ORDER BY due_date')
    await bench.saving('save a cheque', () => ['cek.create', { ...CHECK, cari_account_id: LARGEST_ACCOUNT }])
    // Each round cashes another id, since a cleared cheque is no longer pending.
    const ids = bench.idsOf(`SELECT id FROM checks WHERE cari_account_id = ${LARGEST_ACCOUNT} AND status = 'pending'`)
    await bench.saving('cash a cheque', round => ['cek.updateStatus', ids[round], 'cleared'])
  },
} satisfies BenchArea
