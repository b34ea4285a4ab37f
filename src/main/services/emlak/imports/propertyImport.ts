import type { PropertyFields } from '../../../../shared/api/emlak'
import { foldText } from '../../../../shared/textFold'
import { t, translationsFor } from '../../../i18n'
import {
  type CardImport,
  type DuplicateCheck,
  findWholeHeaderIndex,
  type ImportRow,
  type RowOutcome,
} from '../../workbook/xlsxHelpers'
import { createProperty, listProperties } from '../realEstateService'
import { AMOUNT, COUNT, LISTING_MAP, PROPERTY_TYPE_MAP, readLabel, readNumber, refuse, unlessRefused } from './cells'
import { findColumn, findColumns, type Template } from './templates'

const HEADINGS = {
  title: 'emlak.imp_col_title',
  type: 'emlak.imp_col_type',
  listing: 'emlak.imp_col_listing',
  price: 'emlak.imp_col_price',
  address: 'emlak.imp_col_address',
  rooms: 'emlak.imp_col_rooms',
  area: 'emlak.imp_col_area',
  floor: 'emlak.imp_col_floor',
  partner: 'emlak.imp_col_partner',
  partnerPhone: 'emlak.imp_col_partner_phone',
  notes: 'emlak.imp_col_notes',
} as const
type Field = keyof typeof HEADINGS
type Identity = { title: string; address: string | null }
type Card = PropertyFields & Identity

export const PROPERTY_TEMPLATE: Template<Field> = {
  fileName: 'emlak-portfoy-sablonu.xlsx',
  note: 'emlak.imp_prop_note',
  headings: HEADINGS,
  samples: () =>
    [
      {
        title: t('emlak.imp_sample_title_a'),
        type: t('emlak.type_daire'),
        listing: t('emlak.listing_kiralik'),
        price: 25_000,
        rooms: 3,
        area: 120,
        floor: 4,
      },
      {
        title: t('emlak.imp_sample_title_b'),
        type: t('emlak.type_arsa'),
        listing: t('emlak.listing_satilik'),
        price: 1_500_000,
        area: 500,
        partner: t('emlak.imp_sample_partner'),
        partnerPhone: '0312 000 00 00',
      },
    ].map(sample => ({ ...sample, address: t('emlak.imp_sample_address'), notes: t('emlak.imp_sample_note') })),
}

/** Every property comes into the portfolio, without tenant, buyer or commission: the ledgers stay untouched. */
export const PROPERTY_IMPORT: CardImport<Field, Identity, Card> = {
  columns: {
    find: findPropertyColumns,
    required: ['title'],
    missingText: 'emlak.imp_err_cols_missing_prop',
  },
  listStored: listProperties,
  nameOf: property => property.title,
  duplicateTests: [{ keyOf: ({ title, address }) => `${foldText(title).trim()}|${foldText(address).trim()}` }],
  readRow: (row, checkDuplicate) => unlessRefused(() => readProperty(row, checkDuplicate)),
  create: createProperty,
}

/** The heading of the partner's phone begins with that of the partner, and "Kategori" with that of the floor, "Kat". */
function findPropertyColumns(header: string[]): Record<Field, number> {
  const columns = findColumns(PROPERTY_TEMPLATE, header)
  const withoutPhone = header.map((heading, column) => (column === columns.partnerPhone ? '' : heading))
  const floor = findWholeHeaderIndex(header, [...translationsFor(HEADINGS.floor), 'kat no', 'floor no'])
  return {
    ...columns,
    floor,
    // The exported portfolio has other words for these two.
    listing: findColumn(header, HEADINGS.listing, 'report.col_listing_status'),
    rooms: findColumn(header, HEADINGS.rooms, 'report.col_room_count'),
    partner: findColumn(withoutPhone, HEADINGS.partner),
  }
}

function readProperty(row: ImportRow<Field>, checkDuplicate: DuplicateCheck<Identity>): RowOutcome<Card> {
  const { text } = row
  const card: Card = {
    title: text('title') || refuse('emlak.imp_err_title_empty'),
    property_type: readLabel(text('type'), PROPERTY_TYPE_MAP) ?? 'daire',
    status: readLabel(text('listing'), LISTING_MAP) ?? 'kiralik',
    transaction_status: 'portfoy',
    price_kurus: readNumber(row, 'price', AMOUNT),
    room_count: readNumber(row, 'rooms', COUNT),
    area_m2: readNumber(row, 'area', COUNT),
    floor: readNumber(row, 'floor', { ...COUNT, accepts: () => true }),
    address: text('address'),
    is_shared: text('partner') !== '',
    partner_name: text('partner'),
    partner_phone: text('partnerPhone'),
    notes: text('notes'),
  }
  return checkDuplicate(card) ?? { card }
}
