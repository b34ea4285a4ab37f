import { CLOSED_STATUSES } from '../../../shared/api/emlak'
import type { Removal, RemovedMoney } from '../../../shared/api/removal'
import { sumOf } from '../../../shared/arithmetic'
import { getDatabase, inTransaction } from '../../database/db'
import { isRefusal } from '../../utils/isRefusal'
import { allOrNone } from '../cari/cariService'
import { softDeleteCheck, updateCheckStatus } from '../cek/checkService'
import { deletePropertyRows, getPropertyById, listPropertyDebts, listRentDues } from '../emlak/realEstateService'
import { softDeleteRecord } from '../turizm/records/recordService'
import { softDeleteTour } from '../turizm/tours/tourService'

const REMOVE: Record<Removal, (id: number) => unknown> = {
  check: softDeleteCheck,
  checkCancelled: id => updateCheckStatus(id, 'cancelled'),
  checkBounced: id => updateCheckStatus(id, 'bounced'),
  tour: softDeleteTour,
  hotel: id => softDeleteRecord('hotel', id),
  vehicle: id => softDeleteRecord('vehicle', id),
  insurance: id => softDeleteRecord('insurance', id),
  visa: id => softDeleteRecord('visa', id),
  property: deletePropertyRows,
}

/** Notes what changes in the ledgers, and goes with the transaction. What an account has open rises with its items. */
const WATCH = `
  CREATE TEMP TABLE moved (cari_account_id INTEGER, cash_kurus INTEGER, open_kurus INTEGER);
  CREATE TEMP TRIGGER cash_row_cancelled AFTER UPDATE OF is_cancelled ON main.cash_transactions
    WHEN NEW.is_cancelled > OLD.is_cancelled
    BEGIN INSERT INTO moved VALUES (NULL, NEW.amount_kurus, 0); END;
  CREATE TEMP TRIGGER movement_cancelled AFTER UPDATE OF is_cancelled ON main.cari_transactions
    WHEN NEW.is_cancelled > OLD.is_cancelled
    BEGIN INSERT INTO moved VALUES (NEW.cari_account_id, 0, -(${openedBy('NEW')})); END;
  CREATE TEMP TRIGGER movement_written AFTER INSERT ON main.cari_transactions
    BEGIN INSERT INTO moved VALUES (NEW.cari_account_id, 0, ${openedBy('NEW')}); END;`

const MOVED = `
  SELECT COALESCE(SUM(cash_kurus), 0) AS cashKurus, COALESCE(SUM(MAX(0, -open_kurus)), 0) AS dueKurus,
    COALESCE(SUM(MAX(0, open_kurus)), 0) AS reopenedKurus
  FROM (SELECT SUM(cash_kurus) AS cash_kurus, SUM(open_kurus) AS open_kurus FROM moved GROUP BY cari_account_id)`

/** Thrown to take back what was only tried. */
const TRIED = new Error('Only tried')

/** The records are removed, the change is read and everything is taken back, so that no area tells its rules twice. */
export function getRemovedMoney(removal: Removal, ids: number[]): RemovedMoney {
  const unpostedKurus = removal === 'property' ? sumUnpostedDues(ids) : 0
  let money: RemovedMoney = { cashKurus: 0, dueKurus: 0, reopenedKurus: 0 }
  try {
    inTransaction(() => {
      const db = getDatabase()
      db.exec(WATCH)
      allOrNone(ids, REMOVE[removal])
      money = db.prepare<[], RemovedMoney>(MOVED).get()!
      if (removal === 'property') {
        const keptDebts = ids.flatMap(listPropertyDebts)
        if (keptDebts.length > 0) money.keptKurus = sumOf(keptDebts, debt => debt.amount_kurus)
      }
      throw TRIED
    })
  } catch (error) {
    if (!isRefusal(error)) throw error
    if (error !== TRIED) return { ...money, refusal: error.message }
  }
  return { ...money, dueKurus: money.dueKurus + unpostedKurus }
}

/** Rents and commissions that stand on no account. */
function sumUnpostedDues(propertyIds: readonly number[]): number {
  const rents = listRentDues(propertyIds)
  const payerless = propertyIds.map(getPropertyById).filter(property => {
    return property && CLOSED_STATUSES.includes(property.transaction_status) && !property.commission_cari_account_id
  })
  return sumOf(rents, due => due.remaining_kurus) + sumOf(payerless, property => property!.commission_remaining_kurus)
}

function openedBy(row: string): string {
  return `CASE WHEN ${row}.transaction_type IN ('collection', 'payment') THEN -1 ELSE 1 END * ${row}.amount_kurus`
}
