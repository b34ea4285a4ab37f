import {
  type ServiceFigures,
  type ServiceFilters,
  type ServiceKind,
  type ServiceRecordView,
  type ServiceSummary,
  SUMMARY_KEYS,
} from '../../../../shared/api/turizm'
import { statement } from '../../../database/db'
import { filterList, readList, searchIn } from '../../../database/lists'
import { t } from '../../../i18n'
import { buildEntitySummary } from '../../recordMoney/entitySummaryHelper'
import { paidKurusSubquery, participantStatsSelect, paymentBalance } from '../money/paid'
import { SERVICE_REFS } from '../money/serviceRefs'
import { HOTEL, INSURANCE, VEHICLE } from './bookings'
import type { ServiceDescription } from './serviceDescription'
import { VISA } from './visa'

export const SERVICES: { readonly [Kind in ServiceKind]: ServiceDescription<Kind> } = {
  hotel: HOTEL,
  vehicle: VEHICLE,
  insurance: INSURANCE,
  visa: VISA,
}

const LINK_FILTERS = {
  cari_account_id: 'record.cari_account_id = @cari_account_id',
  tour_id: 'record.tour_id = @tour_id',
}

/** Every matching record, the latest day first. */
export function listRecords<Kind extends ServiceKind>(kind: Kind, filters: ServiceFilters): ServiceRecordView<Kind>[] {
  const { searched, filters: ownFilters, date } = SERVICES[kind]
  const named = Object.entries({ ...LINK_FILTERS, ...ownFilters }) as [keyof ServiceFilters, string][]
  const { conditions, values } = filterList({
    ...Object.fromEntries(named.map(([name, condition]) => [name, [filters[name] || null, condition]])),
    ...searchIn(
      searched.map(column => `record.${column}`),
      filters.search,
    ),
  })
  return readList<ServiceRecordView<Kind>>(
    `${viewsSql(kind)}${conditions} ORDER BY record.${date} DESC, record.id DESC`,
    values,
  ).map(row => withPaymentBalance(kind, row))
}

export function getRecord<Kind extends ServiceKind>(kind: Kind, id: number): ServiceRecordView<Kind> | null {
  const row = statement<ServiceRecordView<Kind>>(`${viewsSql(kind)} AND record.id = ?`).get(id)
  return row ? withPaymentBalance(kind, row) : null
}

export function requireRecord<Kind extends ServiceKind>(kind: Kind, id: number): ServiceRecordView<Kind> {
  const record = getRecord(kind, id)
  if (!record) throw new Error(t(SERVICES[kind].texts.notFound))
  return record
}

export function getRecordSummary<Kind extends ServiceKind>(kind: Kind, id: number): ServiceSummary<Kind> | null {
  const record = getRecord(kind, id)
  if (!record) return null
  return { [SUMMARY_KEYS[kind]]: record, ...buildEntitySummary(SERVICE_REFS[kind].column, id) } as ServiceSummary<Kind>
}

/** The record's own price, whatever its kind calls it. */
export function priceOf(kind: ServiceKind, record: object): number {
  return (record as Record<string, number>)[SERVICE_REFS[kind].price]!
}

/** The live records as `record`, with the names of their account and tour, their participants' figures and `more`. */
export function recordsSql(kind: ServiceKind, ...more: string[]): string {
  const { table, column } = SERVICE_REFS[kind]
  const figures = [participantStatsSelect(column, 'record.id'), ...more]
  return `
    SELECT record.*, cari.name AS cari_name, tour.name AS tour_name, ${figures.join(', ')}
    FROM ${table} record
    LEFT JOIN cari_accounts cari ON cari.id = record.cari_account_id
    LEFT JOIN tours tour ON tour.id = record.tour_id
    WHERE record.is_deleted = 0`
}

function viewsSql(kind: ServiceKind): string {
  return recordsSql(kind, `${paidKurusSubquery(SERVICE_REFS[kind].column, 'record.id')} AS paid_kurus`)
}

function withPaymentBalance<Row extends ServiceFigures>(kind: ServiceKind, row: Row): Row {
  const { paidKurus, remainingKurus } = paymentBalance(priceOf(kind, row), row)
  return Object.assign(row, { paid_kurus: paidKurus, remaining_kurus: remainingKurus })
}
