/*
 * Checks tours, service records and their participants against the debts and cash rows linked to
 * them. The faults are SQL queries assembled from fragments that expect the examined row under the
 * alias record. check recomputes paid, remaining and tour figures from the live cash rows and
 * compares them with what the page returns. takeBack cancels the money first, then deletes service
 * records and finally tours.
 */
import assert from 'node:assert/strict'
import type { CashTransaction } from '../../../../shared/api/kasa'
import type { Participant, ServiceKind, TourTotals } from '../../../../shared/api/turizm'
import { SERVICE_KINDS, SERVICE_REFS, type ServiceRef } from '../../../services/turizm/money/serviceRefs'
import { type Area, DETAILS } from '../../area'
import { all, isLive, shown, totalKurus } from '../../choices'
import { page } from '../../page'
import { IS_TRAVEL_ROW, steps } from './steps'

const REFS = Object.values(SERVICE_REFS)
/**
 * travel_participants is not in this list because its debt hangs on a differently named column;
 * the places that need it add it themselves.
 */
const TABLES = ['tours', ...REFS.map(({ table }) => table)]
/**
 * Adding 5000 before the integer division rounds the commission half up. Three seats at 1_005 make
 * 3_015; a commission of 1_000 basis points is 301.5, rounded to 302, which leaves 2_713.
 */
const NET_KURUS =
  'price_per_person_kurus * sold_pax - (price_per_person_kurus * sold_pax * agency_commission_bp + 5000) / 10000'

/**
 * The count also serves as a condition in IIF and OR, where 0 means that there are no
 * participants.
 */
const participantsOf = (column: string) =>
  `(SELECT COUNT(*) FROM travel_participants WHERE ${column} = record.id AND is_deleted = 0)`
/**
 * TOTAL yields 0 instead of NULL when nothing has been paid, so the comparisons built on it still
 * give an answer.
 */
const incomesOf = (column: string, condition: string) => `(
  SELECT TOTAL(amount_kurus) FROM cash_transactions
  WHERE ${column} = record.id AND is_cancelled = 0 AND transaction_type = 'income' AND ${condition})`
/**
 * Without COALESCE a payment with no category would make NOT IN yield NULL and drop out of the
 * sum.
 */
const IS_OWN_PAYMENT = `COALESCE(category, '') NOT IN ('commission', 'turizm_katilimci')`
const ownPaymentsOf = (column: string) => incomesOf(column, IS_OWN_PAYMENT)

/**
 * In the faults, a tour with an agency owes the net price through that agency. The automatic
 * income belongs only to a live tour with neither agency nor participants, and there may be one at
 * most: for three seats at 1_000 a single row of 3_000 fits, while two such rows add up to 6_000
 * and are both reported.
 */
export const turizm: Area = {
  steps,
  mixesWith: ['cari', 'kasa'],
  ledgers: Object.fromEntries([...TABLES, 'travel_participants'].map(table => [table, 'is_deleted'])),

  owns: {
    // What is paid is the sum of these rows, so the cash book may cancel them.
    cash_transactions: [
      'travel_participant_id',
      `tour_id AND category = 'turizm_acenta'`,
      `tour_id AND category = 'turizm_tur'`,
      ...REFS.map(({ column }) => `${column} AND transaction_type = 'income' AND ${IS_OWN_PAYMENT}`),
    ].map(condition => ({
      rows: `SELECT id FROM cash_transactions WHERE ${condition}`,
      allows: ['cancel', ...DETAILS, 'date', 'property', 'rentMonth'],
    })),
    cari_transactions: [
      ...TABLES.map(table => ({ rows: `SELECT related_cari_transaction_id FROM ${table} WHERE is_deleted = 0` })),
      { rows: 'SELECT debt_cari_transaction_id FROM travel_participants WHERE is_deleted = 0' },
    ],
  },

  faults: {
    ...Object.assign({}, ...REFS.map(serviceFaults)),
    'a tour and its agency’s debt differ': debtDiffers('tours', 'related_cari_transaction_id', {
      account: 'agency_cari_account_id',
      kurus: NET_KURUS,
    }),
    'an agency has paid more than it owes': `
      SELECT id FROM tours record
      WHERE ${incomesOf('tour_id', `category = 'turizm_acenta'`)} > IIF(agency_cari_account_id, ${NET_KURUS}, 0)`,
    // It may be missing: the user can cancel it.
    'an automatic income that is not the one of its tour': `
      SELECT cash.id FROM cash_transactions cash JOIN tours record ON record.id = cash.tour_id
      WHERE category = 'turizm_tur' AND is_cancelled = 0 AND (
        record.is_deleted OR agency_cari_account_id OR ${participantsOf('tour_id')}
        OR ${incomesOf('tour_id', `category = 'turizm_tur'`)} <> amount_kurus
        OR amount_kurus <> price_per_person_kurus * sold_pax)`,
    'a tour’s seats and its participants differ': `
      SELECT id FROM tours record
      WHERE agency_cari_account_id IS NULL AND ${participantsOf('tour_id')} NOT IN (0, sold_pax)`,
    'a participant and their debt differ': debtDiffers('travel_participants', 'debt_cari_transaction_id', {
      account: 'record.cari_account_id',
      kurus: 'price_kurus',
    }),
    'a participant has paid more than their price': `
      SELECT id FROM travel_participants record
      WHERE ${incomesOf('travel_participant_id', 'TRUE')} > IIF(is_deleted, 0, price_kurus)`,
  },

  async check() {
    // Loaded once and handed to both checks, so records and tours are measured against the same
    // live rows.
    const cash = all<CashTransaction>(`SELECT * FROM cash_transactions WHERE ${IS_TRAVEL_ROW}`).filter(isLive)
    for (const kind of SERVICE_KINDS) await checkRecords(kind, cash)
    await checkTourTotals(cash)
  },

  async takeBack() {
    // Money goes first because a deleted record that still has live payments of its own counts as
    // a fault. Participants are not deleted here by name; the closing assertion requires them to
    // have gone along with their records and tours.
    const rows = shown('cash_transactions', `is_cancelled = 0 AND ${IS_TRAVEL_ROW}`)
    if (rows.length > 0) await page.kasa.bulkCancel(rows)
    for (const kind of SERVICE_KINDS) {
      for (const id of shown(SERVICE_REFS[kind].table)) await page.turizm[kind].delete(id)
    }
    if (shown('tours').length > 0) await page.turizm.tours.bulkDelete(shown('tours'))
    assert.deepEqual(shown('travel_participants'), [])
  },
}

/**
 * Once a record has participants, the debts and payments lie with them. The record itself must
 * then have neither a debt nor payments of its own, which is why its price becomes 0 in these
 * queries.
 */
function serviceFaults({ table, column, price }: ServiceRef): Record<string, string> {
  return {
    [`${table}: a record and its debt differ`]: debtDiffers(table, 'related_cari_transaction_id', {
      account: 'record.cari_account_id',
      kurus: `IIF(${participantsOf(column)}, 0, ${price})`,
    }),
    [`${table}: own money beside participants, beyond the price or of a deleted record`]: `
      SELECT id FROM ${table} record
      WHERE ${ownPaymentsOf(column)} > IIF(is_deleted OR ${participantsOf(column)}, 0, ${price})`,
    [`${table}: a payment that is not on the record’s account`]: `
      SELECT id FROM ${table} record WHERE ${ownPaymentsOf(column)} <> ${incomesOf(
        column,
        `${IS_OWN_PAYMENT} AND related_cari_account_id IS record.cari_account_id`,
      )}`,
  }
}

/** Exactly one live debt of the amount where there is an account and an amount, and none where not. */
function debtDiffers(table: string, link: string, { account, kurus }: { account: string; kurus: string }): string {
  // The tests on the debt stand in the join, not in WHERE, so a record whose debt is missing or
  // cancelled stays in the result with an amount of 0. With an account and a price of 5_000, that
  // 0 differs from 5_000 and the record is reported. Without an account the expected amount is 0
  // and the last comparison is NULL, so only a leftover debt shows up. The account has to be
  // qualified where the joined table has a column of the same name.
  return `
    SELECT record.id FROM ${table} record
    LEFT JOIN cari_transactions debt ON debt.id = record.${link} AND debt.is_cancelled = 0 AND transaction_type = 'debt'
    WHERE record.is_deleted = 0 AND (
      COALESCE(debt.amount_kurus, 0) <> IIF(${account}, ${kurus}, 0) OR debt.cari_account_id <> ${account})`
}

async function checkRecords(kind: ServiceKind, cash: CashTransaction[]): Promise<void> {
  const { column, price } = SERVICE_REFS[kind]
  for (const record of await page.turizm[kind].list({})) {
    const people = all<Participant>(
      `SELECT * FROM travel_participants WHERE ${column} = ? AND is_deleted = 0`,
      record.id,
    )
    const ownKurus: number = Reflect.get(record, price)
    // Participants' prices replace the record's own price as soon as there is one participant; the
    // two are not added together.
    const dueKurus = people.length > 0 ? people.reduce((sum, person) => sum + person.price_kurus, 0) : ownKurus
    // Unlike IS_OWN_PAYMENT, this leaves out only commission, so payments made for participants
    // count towards the record as well.
    const paidKurus = totalKurus(
      cash.filter(
        row => row[column] === record.id && row.transaction_type === 'income' && row.category !== 'commission',
      ),
    )
    assert.deepEqual([record.paid_kurus, record.remaining_kurus], [paidKurus, dueKurus - paidKurus], `${kind} figures`)
    // Not every kind has a status, and when nothing is due, a payment of 0 would fit both unpaid
    // and fully paid.
    if (!('payment_status' in record) || dueKurus === 0) continue
    // With 3_000 due, 0 paid gives 'odenmedi', 1_000 gives 'kismi' and 3_000 gives 'odendi'; only
    // the last may carry a payment date.
    const status = paidKurus === 0 ? 'odenmedi' : paidKurus < dueKurus ? 'kismi' : 'odendi'
    assert.deepEqual(
      [record.payment_status, record.paid_date !== null],
      [status, status === 'odendi'],
      `${kind} status`,
    )
  }
}

async function checkTourTotals(cash: CashTransaction[]): Promise<void> {
  const totalsOf = ({ income_kurus, expense_kurus, profit_kurus }: TourTotals) => [
    income_kurus,
    expense_kurus,
    profit_kurus,
  ]
  const report = await page.turizm.reports.tourReport({})
  for (const tour of await page.turizm.tours.list({})) {
    const records = REFS.map(({ table, column }) => ({ column, ids: shown(table, `tour_id = ${tour.id}`) }))
    // A row belongs to the tour directly or through one of its service records. Testing both in
    // one filter counts a row that carries both links only once.
    const own = cash.filter(
      row => row.tour_id === tour.id || records.some(({ column, ids }) => ids.includes(row[column]!)),
    )
    const incomeKurus = totalKurus(own.filter(row => row.transaction_type === 'income'))
    // Whatever is not income counts as expense, so the two parts always add up to the tour's whole
    // cash.
    const expenseKurus = totalKurus(own) - incomeKurus
    const expected = [incomeKurus, expenseKurus, incomeKurus - expenseKurus]
    const summary = (await page.turizm.tours.summary(tour.id))!
    assert.deepEqual(totalsOf(tour), expected, 'a tour in the list')
    assert.deepEqual([summary.incomeKurus, summary.expenseKurus, summary.profitKurus], expected, 'its summary')
    // The list, the summary and the report must each arrive at the same three figures; a tour
    // absent from the report fails here too.
    assert.deepEqual(totalsOf(report.rows.find(({ id }) => id === tour.id)!), expected, 'its row of the report')
  }
}
