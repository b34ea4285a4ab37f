import assert from 'node:assert/strict'
import fc from 'fast-check'
import { CLOSED_STATUSES, type PropertyFields } from '../../../shared/api/emlak'
import { addMonths } from '../../utils/dateUtils'
import { type Area, DETAILS, step } from '../area'
import { all, amount, chosen, dayIn, idsOf, optionalPick, pick, picks, shown } from '../choices'
import { page } from '../page'
import { saveAgain } from '../saveAgain'
import { accountOrNone } from './cari'
import { cashAccountOrNone } from './kasa'

const TABLE = 'real_estate_properties'
const { properties, rents, requests } = page.emlak

const tenant = { account: optionalPick, name: fc.constantFrom('Customer', 'İsmail', 'ISMAIL') }
const commission = { commission_kurus: amount, payer: optionalPick, paid_kurus: fc.option(amount, { freq: 2 }) }
const monthsAgo = fc.constantFrom(0, 0, 1, 1, 2, 3, 12, -1)

const receiptsOf = (category: string, condition: string) => `(
  SELECT TOTAL(amount_kurus) FROM cash_transactions
  WHERE category = '${category}' AND is_cancelled = 0 AND ${condition})`
const OF_MONTH = 'property_id = month.property_id AND rent_period = month.rent_period'
const IS_UNPAID = `${receiptsOf('emlak_kira', OF_MONTH)} = 0`
const rentDebtsOf = (condition: string) => `
  SELECT cari_transaction_id FROM real_estate_rent_periods month JOIN ${TABLE} property ON property.id = property_id
  WHERE property.is_deleted = 0 AND ${IS_MONTH} AND ${condition}`
/** The others are commissions whose deal has ended. */
const IS_MONTH = `month.rent_period NOT LIKE 'komisyon %'`
/** What was charged for the commissions of a receipt's property. */
const COMMISSION_DEBTS = `
  SELECT commission_cari_transaction_id FROM ${TABLE} WHERE id = receipt.property_id
  UNION SELECT cari_transaction_id FROM real_estate_rent_periods month
  WHERE property_id = receipt.property_id AND NOT ${IS_MONTH}`

export const emlak: Area = {
  mixesWith: ['cari', 'kasa'],
  ledgers: { [TABLE]: 'is_deleted' },

  steps: {
    listProperty: step({ status: fc.constantFrom('kiralik', 'satilik') }, ({ status }) =>
      properties.create({ title: `Flat ${shown(TABLE).length + 1}`, status }),
    ),
    letProperty: step(
      { property: optionalPick, ...tenant, ...commission, rent: amount, days: fc.constantFrom(null, -20, -100, -400) },
      ({ property, account, name, rent, days, ...earned }) => {
        const lease: PropertyFields = {
          transaction_status: 'kiralandi',
          tenant_cari_account_id: accountOrNone(account),
          tenant_name: name,
          rent_amount_kurus: rent,
          rent_day: 31,
          lease_start_date: days && dayIn(days),
          ...commissionFields(earned),
        }
        return property === null || shown(TABLE).length === 0
          ? properties.create({ title: 'Let flat', ...lease })
          : letAgain(propertyAt(property), lease)
      },
      { weight: 3 },
    ),
    collectRent: step(
      { property: pick, monthsAgo, pay_kurus: fc.option(fc.constantFrom(10_00, 40_00)), cashAccount: optionalPick },
      async ({ property, monthsAgo, pay_kurus, cashAccount }) => {
        const [id, rent_period] = [letPropertyAt(property), addMonths(dayIn(0), -monthsAgo)]
        await rents.recordPayment(id, { rent_period, pay_kurus, cash_account_id: cashAccountOrNone(cashAccount) })
        await checkAccountOwesTheRest(id, rent_period)
      },
      { weight: 6 },
    ),
    fulfilRequest: step({ property: pick }, async ({ property }) => {
      const propertyId = letPropertyAt(property)
      if ((await properties.get(propertyId))!.status !== 'kiralik') return
      await requests.linkToProperty((await requests.create({ customer_name: 'Customer' })).id, propertyId)
    }),
    changeRent: step({ property: pick, rent_amount_kurus: amount }, ({ property, ...rent }) =>
      properties.update(letPropertyAt(property), rent),
    ),
    changeTenant: step(
      { property: pick, ...tenant },
      ({ property, account, name }) =>
        properties.update(letPropertyAt(property), {
          tenant_cari_account_id: accountOrNone(account),
          tenant_name: name,
        }),
      { weight: 2 },
    ),
    openProperty: step(
      { property: pick, transaction_status: fc.constantFrom('portfoy', 'pasif') },
      ({ property, ...state }) => properties.update(propertyAt(property), state),
    ),
    sellProperty: step({ property: pick, buyer: optionalPick, ...commission }, ({ property, buyer, ...earned }) =>
      properties.update(propertyAt(property), {
        transaction_status: 'satildi',
        buyer_cari_account_id: accountOrNone(buyer),
        ...commissionFields(earned),
      }),
    ),
    editProperty: step(
      { property: pick, commission_kurus: fc.option(amount, { freq: 2 }) },
      ({ property, commission_kurus }) =>
        properties.update(propertyAt(property), {
          title: `Flat of ${dayIn(0)}`,
          ...(commission_kurus && { commission_kurus }),
        }),
    ),
    changePayer: step({ property: pick, payer: optionalPick }, ({ property, payer }) =>
      properties.update(propertyAt(property), { commission_cari_account_id: accountOrNone(payer) }),
    ),
    savePropertyAgain: saveAgain(async property => {
      const stored = (await properties.get(propertyAt(property)))!
      await properties.update(stored.id, stored)
    }),
    collectCommission: step({ property: pick, amount_kurus: amount }, ({ property, amount_kurus }) =>
      properties.recordCommissionPayment(propertyAt(property), { amount_kurus, transaction_date: dayIn(0) }),
    ),
    deleteProperties: step({ chosen: picks }, ({ chosen }) =>
      chosen.length > 2 ? properties.delete(propertyAt(chosen[0]!)) : properties.bulkDelete(chosen.map(propertyAt)),
    ),
    // The refusal of a property with cash entries sends the user to the cash book first.
    cancelCashAndDelete: step({ property: pick }, async ({ property }) => {
      const id = propertyAt(property)
      const rows = idsOf(`SELECT id FROM cash_transactions WHERE property_id = ${id} AND is_cancelled = 0`)
      if (rows.length > 0) await page.kasa.bulkCancel(rows)
      await properties.delete(id)
    }),
  },

  // A debt that no month or commission names has no owner, so none of them can have a second one.
  owns: {
    // A rent receipt names its month, so its date is free; a commission receipt has nothing but its date.
    cash_transactions: [
      {
        rows: `SELECT id FROM cash_transactions WHERE category = 'emlak_kira'`,
        allows: ['cancel', ...DETAILS, 'date', 'tour'],
      },
      {
        rows: `SELECT id FROM cash_transactions WHERE category = 'emlak_komisyon'`,
        allows: ['cancel', ...DETAILS, 'tour'],
      },
    ],
    cari_transactions: [
      { rows: `SELECT commission_cari_transaction_id FROM ${TABLE} WHERE is_deleted = 0` },
      // The property names only the newest deal's commission. One that was charged by mistake can be cancelled.
      { rows: endedCommissions('EXISTS') },
      { rows: endedCommissions('NOT EXISTS'), allows: ['cancel'] },
      { rows: rentDebtsOf(`NOT (${IS_UNPAID})`) },
      // What a tenant left behind and never began to pay can be written off on the account.
      { rows: rentDebtsOf(IS_UNPAID), allows: ['cancel'] },
      // What was paid on the account outlives its property.
      {
        rows: `
          SELECT id FROM cari_transactions WHERE id IN (
            SELECT commission_cari_transaction_id FROM ${TABLE} WHERE is_deleted = 1
            UNION SELECT cari_transaction_id FROM real_estate_rent_periods month WHERE ${IS_MONTH} AND property_id IN (
              SELECT id FROM ${TABLE} WHERE is_deleted = 1))`,
        allows: ['cancel'],
      },
    ],
  },

  faults: {
    'a fulfilled request without its let property': `
      SELECT id FROM real_estate_requests WHERE status = 'karsilandi' AND matched_property_id NOT IN (
        SELECT id FROM ${TABLE} WHERE is_deleted = 0 AND transaction_status = 'kiralandi')`,
    'an overpaid rent month': `
      SELECT id FROM real_estate_rent_periods month WHERE ${receiptsOf('emlak_kira', OF_MONTH)} > period_total_kurus`,
    'a rent receipt without its month': `
      SELECT id FROM cash_transactions month WHERE category = 'emlak_kira'
        AND NOT EXISTS (SELECT 1 FROM real_estate_rent_periods WHERE ${OF_MONTH})`,
    'a rent debt above its month': `
      SELECT month.id FROM real_estate_rent_periods month JOIN cari_transactions debt ON debt.id = cari_transaction_id
      WHERE debt.is_cancelled = 0 AND debt.amount_kurus > period_total_kurus`,
    'an overpaid commission': `
      SELECT property_id AS id FROM cash_transactions receipt
      WHERE category = 'emlak_komisyon' AND is_cancelled = 0 AND related_cari_account_id
      GROUP BY property_id, related_cari_account_id HAVING SUM(amount_kurus) > (
        SELECT TOTAL(amount_kurus) FROM cari_transactions debt
        WHERE is_cancelled = 0 AND cari_account_id = related_cari_account_id AND id IN (${COMMISSION_DEBTS}))`,
    'a commission and its debt differ': `
      SELECT property.id FROM ${TABLE} property
      LEFT JOIN cari_transactions debt ON debt.id = commission_cari_transaction_id AND debt.is_cancelled = 0
      WHERE property.is_deleted = 0 AND IIF(debt.id,
        debt.amount_kurus <> commission_kurus OR debt.cari_account_id IS NOT commission_cari_account_id,
        transaction_status IN ('kiralandi', 'satildi') AND commission_kurus > 0 AND commission_cari_account_id)`,
  },

  async check() {
    const { overdue, upcoming, future } = await page.rapor.vadeTakibi()
    const listed = new Set([...overdue, ...upcoming, ...future].map(item => item.id))
    const months = all<{ key: string; debtId: number }>(`
      SELECT 'emlak-' || property_id || '-' || rent_period AS key, cari_transaction_id AS debtId
      FROM real_estate_rent_periods`)
    const twice = months.filter(({ key, debtId }) => listed.has(key) && listed.has(debtId))
    assert.deepEqual(twice, [], 'months that stand twice in due tracking')
  },

  async takeBack() {
    const rows = shown('cash_transactions', 'is_cancelled = 0 AND property_id IS NOT NULL')
    if (rows.length > 0) await page.kasa.bulkCancel(rows)
    if (shown(TABLE).length > 0) await properties.bulkDelete(shown(TABLE))
  },
}

/** Needed, or not, to cover what its payer has paid for the property. */
function endedCommissions(isNeeded: 'EXISTS' | 'NOT EXISTS'): string {
  return `
    SELECT id FROM cari_transactions debt
    WHERE (description LIKE 'Komisyon — %' OR description LIKE 'Commission — %')
      AND id NOT IN (SELECT IFNULL(commission_cari_transaction_id, 0) FROM ${TABLE})
      AND ${isNeeded} (
        SELECT 1 FROM cash_transactions receipt
        WHERE category = 'emlak_komisyon' AND is_cancelled = 0 AND related_cari_account_id = debt.cari_account_id
          AND debt.id IN (${COMMISSION_DEBTS})
        GROUP BY property_id HAVING SUM(amount_kurus) > (
          SELECT TOTAL(amount_kurus) FROM cari_transactions other
          WHERE is_cancelled = 0 AND cari_account_id = debt.cari_account_id AND id <> debt.id
            AND id IN (${COMMISSION_DEBTS})))`
}

function propertyAt(index: number): number {
  return chosen(shown(TABLE), index)
}

function letPropertyAt(index: number): number {
  return chosen(shown(TABLE, `transaction_status = 'kiralandi'`), index)
}

/** What is owed for an empty property outlives its next letting, unless the same account now owes another commission. */
async function letAgain(id: number, lease: PropertyFields): Promise<void> {
  const { transaction_status: status } = (await properties.get(id))!
  const isAnothers = `cari_account_id IS NOT ${lease.commission_cari_account_id ?? 'NULL'}`
  const owed = idsOf(`
    SELECT id FROM cari_transactions WHERE is_cancelled = 0 AND (
      id IN (SELECT cari_transaction_id FROM real_estate_rent_periods month WHERE property_id = ${id} AND ${IS_MONTH})
      OR ${isAnothers} AND id IN (
        SELECT cari_transaction_id FROM real_estate_rent_periods WHERE property_id = ${id}
        UNION SELECT commission_cari_transaction_id FROM ${TABLE} WHERE id = ${id}))`)
  await properties.update(id, lease)
  if (CLOSED_STATUSES.includes(status)) return
  const live = shown('cari_transactions', 'is_cancelled = 0')
  assert.deepEqual(
    owed.filter(debt => !live.includes(debt)),
    [],
    'debts that the next letting has dropped',
  )
}

function commissionFields(earned: { commission_kurus: number; payer: number | null; paid_kurus: number | null }) {
  const { commission_kurus, payer, paid_kurus } = earned
  return {
    commission_kurus,
    commission_cari_account_id: accountOrNone(payer),
    commission_payment: paid_kurus ? { paid_kurus } : null,
  }
}

/** After a collection through an account, the month's debt less what that account paid for it is what remains. */
async function checkAccountOwesTheRest(propertyId: number, ym: string): Promise<void> {
  const [account] = all<{ owedKurus: number }>(
    `SELECT debt.amount_kurus - ${receiptsOf('emlak_kira', `${OF_MONTH} AND related_cari_account_id = debt.cari_account_id`)} AS owedKurus
     FROM real_estate_rent_periods month JOIN cari_transactions debt ON debt.id = cari_transaction_id
     WHERE property_id = ? AND rent_period = ?`,
    propertyId,
    ym,
  )
  const month = (await rents.monthReport(ym)).rows.find(row => row.property_id === propertyId)!
  if (account) assert.equal(account.owedKurus, month.remaining_kurus, `what the tenant owes for ${ym}`)
}
