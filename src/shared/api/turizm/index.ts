import { request } from '../contract'
import type { CashTransaction, EntitySummary } from '../kasa'
import { isPositiveInt } from '../rules'
import { participants } from './participants'
import { reports } from './reports'
import { serviceRequests } from './services'
import { tours } from './tours'

export * from './participants'
export type * from './payments'
export type * from './reports'
export * from './services'
export type * from './tours'

/** What the airline tab shows of a cash row; whole rows would be four times as much to send. */
export type AirlineEntry = Pick<
  CashTransaction,
  | 'id'
  | 'transaction_date'
  | 'transaction_type'
  | 'provider'
  | 'ticket_no'
  | 'passenger_name'
  | 'description'
  | 'amount_kurus'
>

export const turizm = {
  tours,
  hotel: serviceRequests('hotel'),
  vehicle: serviceRequests('vehicle'),
  insurance: serviceRequests('insurance'),
  visa: serviceRequests('visa'),
  participants,
  reports,
  /** Every live cash row of an agency's account, newest first, with the totals. */
  agencyCash: request<(cariAccountId: number) => EntitySummary>('turizm:agencyCash', isPositiveInt),
  /** Every live airline row of all providers, newest first. */
  airlineEntries: request<() => AirlineEntry[]>('turizm:airlineEntries'),
}
