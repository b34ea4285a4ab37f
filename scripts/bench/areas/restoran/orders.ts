/*
 * Draws random order lines from the menu and writes them as lines of a tab. An Order carries the
 * dish, quantity and discount; the LineState carries what the lines of one tab share, such as the
 * sale and the time they were sent. Ended and open tabs use the same two functions with different
 * states.
 */
import type { LineDiscountType } from '../../../../src/shared/api/restoran'
import { discountOn, grossKurus, type PricedLine } from '../../../../src/shared/tabLineMoney'
import type { Rows } from '../../rows'
import type { Dish } from './menu'

export interface Order extends Dish, PricedLine {
  isVoided: boolean
}

/** Of a hundred lines two are voided, one is on the house and four have 10 % off. */
export function orderLines({ next }: Rows, dishes: Dish[], count: number): Order[] {
  return Array.from({ length: count }, () => {
    // One piece is listed twice, so half of the lines have one piece and a quarter each have two
    // or three.
    const line = { ...dishes[next(dishes.length)]!, quantity_milliunit: [1_000, 1_000, 2_000, 3_000][next(4)]! }
    const lot = next(100)
    // The lots do not overlap: 0 and 1 are voided, 2 is on the house and 96 to 99 get the
    // percentage, so a voided line has no discount.
    const type: LineDiscountType | null = lot === 2 ? 'comp' : lot > 95 ? 'percent' : null
    return { ...line, ...discountOn(grossKurus(line), type, 1_000), isVoided: lot < 2 }
  })
}

interface LineState {
  open_tab_id: number
  paid_sale_id: number | null
  sent_at: string
  kitchen_status: string | null
}

export function lineWriter({ into, next }: Rows): (orders: Order[], state: LineState) => void {
  const line = into('open_tab_items')
  return (orders, state) => {
    // The three fields taken out are not passed on as columns; the rest of the order is written as
    // it stands. Overrides for voided lines come after both spreads, so a voided line is never
    // linked to a sale.
    for (const { isVoided, isStocked, vatRate, ...order } of orders) {
      line({
        ...order,
        ...state,
        paid_sale_id: isVoided ? null : state.paid_sale_id,
        kitchen_status_at: state.kitchen_status && state.sent_at,
        item_note: next(10) === 0 ? 'Soğansız' : null,
        is_deleted: Number(isVoided),
        deleted_at: isVoided ? state.sent_at : null,
        delete_reason: isVoided && next(2) ? 'Yanlış girildi' : null,
        created_at: state.sent_at,
      })
    }
  }
}
