export { ordersSignature } from '../../../shared/api/lan/kitchen'
export * from './kitchen/tickets'
export * from './settings'
