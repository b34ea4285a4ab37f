/*
 * Writes ten years of ended restaurant tabs straight into the tables, with the rows that closing a
 * tab leaves behind. For each tab a visit and its orders are drawn, seller writes the sale with
 * its money and stock movements, and then the tab, its lines and a possible deposit follow. That
 * order matters because each later row carries the id of an earlier one. The sums come from the
 * app's own line and document calculations, so the stored totals agree with what the app would
 * work out.
 */
import { statement } from '../../../../src/main/database/db'
import { recalculateSettlements } from '../../../../src/main/services/cari/cariService'
import { buildSaleNo } from '../../../../src/main/services/trade/satisService'
import { addDays, todayLocal } from '../../../../src/main/utils/dateUtils'
import { calculateDocumentAmounts, calculateLineAmounts } from '../../../../src/shared/lineAmounts'
import { TODAY } from '../../periods'
import { type Rows, TEN_YEARS_IN_DAYS } from '../../rows'
import { type Dish, TABLES } from './menu'
import { lineWriter, type Order, orderLines } from './orders'

/**
 * About 49 tabs a day over ten years.
 */
const TABS = 180_000
const MINUTE_MS = 60_000
const VAT_INCLUSIVE = { vatInclusive: true }
/** Customers of the base company who eat on account. */
const REGULARS = Array.from({ length: 50 }, (_, index) => 4 * (index + 1))

interface Visit {
  table_no: string
  opened: Date
  closed: Date
}

/**
 * Ten years of tabs up to today, with six lines on average. One in a hundred was cancelled, a fifth have a deposit,
 * and the late ones end after midnight.
 */
export function fillEndedTabs(rows: Rows, dishes: Dish[]): void {
  const { into, next } = rows
  const [tab, deposit] = [into('open_tabs'), into('open_tab_payments')]
  const writeLines = lineWriter(rows)
  const sell = seller(rows)
  for (let index = 0; index < TABS; index++) {
    // Visits are spread evenly and in order of time, so a higher tab id means a later or equal
    // opening.
    const visit = visitAt((index * TEN_YEARS_IN_DAYS) / TABS, rows)
    // Between 2 and 11 lines: 2 to 10 from the first draw, and one more in an eighth of the cases.
    const orders = orderLines(rows, dishes, 2 + next(9) + Number(next(8) === 0))
    const served = orders.filter(order => !order.isVoided)
    // Voided lines are not sold, and a tab with nothing but voided lines gets no sale at all. The
    // sale is written before the tab because the tab row stores its id.
    const sold = served.length === 0 || next(100) === 0 ? null : sell(visit, served)
    const open_tab_id = tab({
      table_no: visit.table_no,
      status: sold ? 'closed' : 'cancelled',
      opened_at: visit.opened.toISOString(),
      closed_at: visit.closed.toISOString(),
      sale_id: sold?.saleId ?? null,
      guest_count: next(7) || null,
      cancel_reason: !sold && next(2) ? 'Müşteri vazgeçti' : null,
    })
    const sent_at = visit.opened.toISOString()
    writeLines(orders, { open_tab_id, paid_sale_id: sold?.saleId ?? null, sent_at, kitchen_status: 'ready' })
    // sold.deposit is false when nothing was paid in advance. The row links tab and sale, so both
    // must exist by now.
    if (sold?.deposit) deposit({ ...sold.deposit, open_tab_id, sale_id: sold.saleId, created_at: sent_at })
  }
  // Settlement is worked out once per account after the last debt is in, not after each sale.
  for (const accountId of REGULARS) recalculateSettlements(accountId)
}

/** `days` counts from the first day; its fraction runs through the hours from 11:00 to 23:30. */
function visitAt(days: number, { next }: Rows): Visit {
  // Day 0 lands on today + 1 - TEN_YEARS_IN_DAYS, and the last whole day, TEN_YEARS_IN_DAYS - 1,
  // lands on today itself.
  const day = addDays(TODAY, Math.floor(days) + 1 - TEN_YEARS_IN_DAYS)
  // 750 minutes are twelve and a half hours, so a fraction of 0.5 opens the tab at 17:15. The text
  // has no zone and is read as local time.
  const opened = new Date(Date.parse(`${day}T11:00`) + (days % 1) * 750 * MINUTE_MS)
  // A stay lasts 20 to 89 minutes; a tab opened at 23:20 can thus close on the next day.
  const closed = new Date(opened.getTime() + (20 + next(70)) * MINUTE_MS)
  return { table_no: String(1 + next(TABLES)), opened, closed }
}

/** Writes what closing a tab writes: the sale, its lines, its stock movements and its money. */
function seller({ into, next }: Rows) {
  const [sale, saleLine, movement] = [into('sales'), into('sale_items'), into('stock_movements')]
  const [cash, debt] = [into('cash_transactions'), into('cari_transactions')]
  // Ids are handed out here because the sale number is built from the id before the row exists.
  // Counting goes on from the highest id found once at the start, so nothing else may add sales
  // while the returned function is in use.
  let lastSaleId = statement<{ id: number }>('SELECT COALESCE(MAX(id), 0) AS id FROM sales').get()!.id

  return (visit: Visit, orders: Order[]) => {
    const lines = orders.map(order => ({ ...order, vat_rate: order.vatRate }))
    const { subtotalKurus, vatTotalKurus, totalKurus } = calculateDocumentAmounts(lines, VAT_INCLUSIVE)
    // One tab in five pays half in advance, rounded down: of 12345 kurus 6172 are the deposit and
    // 6173 remain, so the two parts add up to the total.
    const depositKurus = next(5) === 0 ? Math.floor(totalKurus / 2) : 0
    const [firstDay, lastDay] = [todayLocal(visit.opened), todayLocal(visit.closed)]
    // With a deposit the sale takes the day the tab was opened, when the first money came in;
    // otherwise the day it was closed. The two differ only for tabs that run past midnight.
    const sale_date = depositKurus > 0 ? firstDay : lastDay
    const description = `Masa: ${visit.table_no}`
    const income = (amount_kurus: number, payment_type: string, transaction_date: string) =>
      cash({ ...SALE_INCOME, amount_kurus, payment_type, transaction_date, description })

    const deposit = depositKurus > 0 && {
      amount_kurus: depositKurus,
      payment_type: 'cash',
      cash_account_id: 1,
      cash_transaction_id: income(depositKurus, 'cash', firstDay),
    }
    // Zero when everything was on the house. In that case neither a cash row nor a debt is written
    // and both links of the sale stay null.
    const amount_kurus = totalKurus - depositKurus
    // One sale in thirty goes on the account of a regular, whose ids run 4, 8, 12 up to 200. Of
    // the others two thirds pay by card and one third in cash.
    const cari_account_id = next(30) === 0 ? REGULARS[next(REGULARS.length)]! : null
    const payment_type = cari_account_id ? 'cari' : next(3) ? 'card' : 'cash'
    const owed = { cari_account_id, transaction_type: 'debt', amount_kurus, transaction_date: lastDay, description }
    const id = ++lastSaleId
    // The cash or debt row is written while this object is being built, so its id is known when
    // the sale is inserted. At most one of the two is written for the remaining amount.
    sale({
      id,
      sale_no: buildSaleNo(id),
      sale_date,
      payment_type,
      cari_account_id,
      description,
      subtotal_kurus: subtotalKurus,
      vat_total_kurus: vatTotalKurus,
      total_kurus: totalKurus,
      related_cash_transaction_id:
        amount_kurus && !cari_account_id ? income(amount_kurus, payment_type, lastDay) : null,
      related_cari_transaction_id: amount_kurus && cari_account_id ? debt(owed) : null,
      created_at: visit.closed.toISOString(),
    })
    // Only stocked goods get a movement, written just before the line that stores its id. It
    // carries the date of the sale, not the moment of closing.
    for (const line of lines) {
      const { product_id, quantity_milliunit, unit_price_kurus, discount_kurus, vat_rate } = line
      const goods = { product_id, quantity_milliunit, unit: 'adet' }
      const amounts = calculateLineAmounts(line, VAT_INCLUSIVE)
      saleLine({
        ...goods,
        sale_id: id,
        unit_price_kurus,
        discount_kurus,
        vat_rate,
        is_comp: Number(line.discount_type === 'comp'),
        line_total_kurus: amounts.subtotalKurus,
        vat_amount_kurus: amounts.vatTotalKurus,
        related_stock_movement_id: line.isStocked ? movement({ ...goods, ...SOLD, movement_date: sale_date }) : null,
      })
    }
    return { saleId: id, deposit }
  }
}

const SALE_INCOME = { transaction_type: 'income', category: 'sale', cash_account_id: 1 }
const SOLD = { movement_type: 'out', source_type: 'satis' }
