/*
 * Defines the requests by which a display reads the tickets and changes the status of lines. Both
 * status routes share one handler and differ in how they call the service. `readOrders` is also
 * what fills the events of the open streams, so a display gets the same shape either way.
 */
import type { KitchenErrorCode, KitchenOrders } from '../../../../shared/api/lan/kitchen'
import type * as kitchenService from '../kitchenService'
import type { FeatureRoute, JsonBody } from '../server/routes'

export type TicketService = Pick<
  typeof kitchenService,
  'listKitchenOrders' | 'ordersSignature' | 'setItemsStatus' | 'setItemStatus'
>

export const ERROR_STATUS: Record<KitchenErrorCode, number> = {
  KITCHEN_ITEM_NOT_FOUND: 404,
  KITCHEN_STATUS_INVALID: 400,
  KITCHEN_ITEM_NOT_SENT: 409,
  KITCHEN_TAB_CLOSED: 409,
}

export function readOrders(service: TicketService, now: number): KitchenOrders {
  return { orders: service.listKitchenOrders({ now }), server_time: new Date(now).toISOString() }
}

export function displayRoutes(service: TicketService, now: () => number): FeatureRoute[] {
  return [
    { method: 'GET', path: '/api/orders', handler: ({ sendJson }) => sendJson(200, readOrders(service, now())) },
    statusRoute('/api/items/status', body => ({ updated: service.setItemsStatus(body.item_ids, body.status) })),
    statusRoute(/^\/api\/items\/(\d{1,12})\/status$/, (body, [id]) => service.setItemStatus(id, body.status)),
  ]
}

function statusRoute(path: FeatureRoute['path'], change: (body: JsonBody, params: string[]) => object): FeatureRoute {
  return {
    method: 'POST',
    path,
    async handler({ readJson, params, notifyChange, sendJson, handleError }) {
      // Stands outside the `try`, so a body that can't be read doesn't go through `handleError`.
      const body = await readJson()
      try {
        const answer = change(body, params)
        // Reached only when the change went through: a refusal throws past it, so the other
        // displays aren't notified.
        notifyChange()
        sendJson(200, answer)
      } catch (error) {
        handleError(error)
      }
    },
  }
}
