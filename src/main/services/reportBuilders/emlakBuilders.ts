/*
 * Turns property data and one month's rents into the sheet definitions of two reports. Each
 * `build` reads from the real estate service and hands the result to a private builder, which
 * describes a table as pairs of a header key and a function that makes the cell. The property
 * report adds a summary sheet when the list has rows. Stored codes pass through the same label
 * functions in the table, the summary and the filter line, so one code reads alike in all three.
 * Amounts stay in kurus until `lira` makes the cell.
 */
import type { Property, PropertyFilters, RentMonthReport } from '../../../shared/api/emlak'
import { sumOf } from '../../../shared/arithmetic'
import { DEAL_STATUS_KEYS, LISTING_TYPE_KEYS, labelMap, PROPERTY_TYPE_KEYS } from '../../../shared/labels'
import { t } from '../../i18n'
import { formatDateLocal } from '../../utils/dateUtils'
import { getRentMonthReport, listProperties } from '../emlak/realEstateService'
import { buildHeaderRows, lira, qty, type SheetCell, type SheetDef, tableSheet } from '../workbook/xlsxHelpers'
import type { Reports } from './report'

const PROPERTY_TYPE_LABELS = labelMap(PROPERTY_TYPE_KEYS, t)
const STATUS_LABELS = labelMap(LISTING_TYPE_KEYS, t)
const TRANSACTION_STATUS_LABELS = labelMap(DEAL_STATUS_KEYS, t)

/**
 * A code without a label is shown as stored, so an unknown value stays visible instead of leaving
 * a gap. The next two functions do the same.
 */
const typeLabel = (type: string) => PROPERTY_TYPE_LABELS[type] ?? type
const listingLabel = (listing: string) => STATUS_LABELS[listing] ?? listing
const dealLabel = (status: string) => TRANSACTION_STATUS_LABELS[status] ?? status
/**
 * Tests for null rather than falsiness, so a floor of 0 is still written as a number.
 */
const numberIfAny = (value: number | null) => (value === null ? null : qty(value))
/**
 * Zero and negative amounts give an empty cell; a property without rent or sale price doesn't show
 * a misleading 0.
 */
const moneyIfAny = (kurus: number) => (kurus > 0 ? lira(kurus) : null)

export const EMLAK_REPORTS: Reports<'emlakReport' | 'rentReport'> = {
  emlakReport: {
    filePrefix: 'emlak-raporu',
    subfolder: 'emlak',
    sheetName: 'export.sheet_rpt_emlakReport',
    build: filters => {
      // One read serves both sheets, so the summary counts exactly the rows that are listed.
      const properties = listProperties(filters)
      return {
        main: buildEmlakListSheet(properties, filters),
        extra:
          properties.length > 0 ? [{ name: t('export.sheet_summary'), sheet: buildEmlakStatsSheet(properties) }] : [],
      }
    },
  },
  rentReport: {
    filePrefix: 'kira-takip-raporu',
    subfolder: 'emlak',
    sheetName: 'export.sheet_rpt_rentReport',
    build: ({ month }) => ({ main: buildKiraTakipSheet(getRentMonthReport(month)) }),
  },
}

function buildEmlakListSheet(properties: Property[], filters: PropertyFilters): SheetDef {
  // Both partner cells depend on `is_shared`: a property that isn't shared leaves them empty even
  // if a partner is stored, and a shared one without a partner name shows the badge text instead.
  return tableSheet(buildHeaderRows(t('report.emlak_list_title'), describeFilters(filters)), properties, [
    ['report.col_title', row => row.title],
    ['report.col_property_type', row => typeLabel(row.property_type)],
    ['report.col_listing_status', row => listingLabel(row.status)],
    ['report.col_tx_status', row => dealLabel(row.transaction_status)],
    ['report.col_price_tl', row => lira(row.price_kurus)],
    ['report.col_address', row => row.address],
    ['report.col_room_count', row => numberIfAny(row.room_count)],
    ['report.col_area_m2', row => numberIfAny(row.area_m2)],
    ['report.col_floor', row => numberIfAny(row.floor)],
    ['report.col_tenant_name', row => row.tenant_name],
    ['report.col_tenant_phone', row => row.tenant_phone],
    ['report.col_rent_day', row => numberIfAny(row.rent_day)],
    ['report.col_rent_tl', row => moneyIfAny(row.rent_amount_kurus)],
    ['report.col_contract_start', row => formatDateLocal(row.lease_start_date)],
    ['report.col_contract_end', row => formatDateLocal(row.lease_end_date)],
    ['report.col_buyer_name', row => row.buyer_name],
    ['report.col_buyer_phone', row => row.buyer_phone],
    ['report.col_sale_price_tl', row => moneyIfAny(row.sale_price_kurus)],
    ['report.col_sale_date', row => formatDateLocal(row.sale_date)],
    ['report.col_partner_name', row => (row.is_shared ? row.partner_name || t('emlak.badge_shared') : null)],
    ['report.col_partner_phone', row => (row.is_shared ? row.partner_phone : null)],
    ['common.notes', row => row.notes],
  ])
}

function buildEmlakStatsSheet(properties: Property[]): SheetDef {
  const heading = buildHeaderRows(t('report.emlak_stats_title'))
  // A rented property counts here only with a rent above zero. With rents of 500000, 300000 and 0
  // kurus the count is 2 and the sum 800000, while the section by status still counts 3.
  const rented = properties.filter(row => row.transaction_status === 'kiralandi' && row.rent_amount_kurus > 0)
  // Groups by the displayed label, in the order labels first occur. Labels A, B, A give the rows A
  // 2 and B 1; two codes with the same label would share a row.
  const countsBy = (labelOf: (row: Property) => string): SheetCell[][] =>
    [...Map.groupBy(properties, labelOf)].map(([label, rows]) => [label, qty(rows.length)])
  const rows = [
    ...heading,
    [t('report.summary_label'), ''],
    [t('report.label_total_properties'), qty(properties.length)],
    [],
    [t('report.section_by_tx_status'), ''],
    ...countsBy(row => dealLabel(row.transaction_status)),
    [],
    [t('report.section_by_property_type'), ''],
    ...countsBy(row => typeLabel(row.property_type)),
    [],
    [t('report.section_rent_info'), ''],
    [t('report.label_rented_count'), qty(rented.length)],
    [t('report.label_rent_potential_tl'), lira(sumOf(rented, row => row.rent_amount_kurus))],
  ]
  // Row indexes start at 0, so the heading's length is the index of the summary label directly
  // below it.
  return { rows, headerRowIndex: heading.length }
}

function buildKiraTakipSheet(report: RentMonthReport): SheetDef {
  const sheet = tableSheet(buildHeaderRows(t('report.kira_takip_title'), report.month), report.rows, [
    ['report.col_title', row => row.title],
    ['report.col_tenant_name', row => row.tenant_name],
    ['report.col_rent_day', row => numberIfAny(row.rent_day)],
    ['report.col_contract_start', row => formatDateLocal(row.lease_start_date)],
    ['report.col_contract_end', row => formatDateLocal(row.lease_end_date)],
    ['report.col_rent_period_total_tl', row => lira(row.period_total_kurus)],
    ['report.col_collected_tl', row => lira(row.paid_kurus)],
    ['report.col_remaining_tl', row => lira(row.remaining_kurus)],
  ])
  const sums = [report.totalKurus, report.paidKurus, report.remainingKurus].map(lira)
  // The label and four blanks fill the five columns before the money columns, so the sums land
  // under period total, collected and remaining. A column added before those needs another blank
  // here. Appending at the end leaves the row indexes in `sheet` valid.
  return { ...sheet, rows: [...sheet.rows, [], [t('common.total'), '', '', '', '', ...sums]] }
}

function describeFilters(filters: PropertyFilters): string {
  const parts = [
    filters.property_type && typeLabel(filters.property_type),
    filters.status && listingLabel(filters.status),
    filters.transaction_status && dealLabel(filters.transaction_status),
    filters.shared && t('emlak.filter_shared_only'),
    filters.search && t('export.search_filter', { term: filters.search }),
  ]
  // Unset filters leave undefined, false or an empty string in `parts`, and all of these drop out
  // before joining. No filters at all give an empty string.
  return parts.filter(Boolean).join(', ')
}
