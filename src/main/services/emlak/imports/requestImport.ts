import type { RequestWishes } from '../../../../shared/api/emlak'
import { foldText } from '../../../../shared/textFold'
import { t } from '../../../i18n'
import type { CardImport, DuplicateCheck, ImportRow, RowOutcome } from '../../workbook/xlsxHelpers'
import { createRequest, listRequests } from '../realEstateRequestService'
import { AMOUNT, COUNT, LISTING_MAP, PROPERTY_TYPE_MAP, readLabel, readNumber, refuse, unlessRefused } from './cells'
import { findColumns, type Template } from './templates'

const HEADINGS = {
  name: 'emlak.imp_req_col_name',
  phone: 'emlak.imp_req_col_phone',
  listing: 'emlak.imp_req_col_type',
  type: 'emlak.imp_col_type',
  budgetMin: 'emlak.imp_req_col_budget_min',
  budgetMax: 'emlak.imp_req_col_budget_max',
  region: 'emlak.imp_req_col_region',
  rooms: 'emlak.imp_col_rooms',
  area: 'emlak.imp_req_col_area',
  notes: 'emlak.imp_col_notes',
} as const
type Field = keyof typeof HEADINGS

export const REQUEST_TEMPLATE: Template<Field> = {
  fileName: 'emlak-talep-sablonu.xlsx',
  note: 'emlak.imp_req_note',
  headings: HEADINGS,
  samples: () =>
    [
      {
        name: t('emlak.imp_req_sample_name_a'),
        phone: '0555 000 00 00',
        listing: t('emlak.listing_kiralik'),
        type: t('emlak.type_daire'),
        budgetMin: 15_000,
        budgetMax: 25_000,
        rooms: 3,
        area: 90,
      },
      {
        name: t('emlak.imp_req_sample_name_b'),
        phone: '0532 000 00 00',
        listing: t('emlak.listing_satilik'),
        type: t('emlak.type_arsa'),
        budgetMin: 1_000_000,
        budgetMax: 2_000_000,
        area: 500,
      },
    ].map(sample => ({ ...sample, region: t('emlak.imp_sample_region'), notes: t('emlak.imp_sample_note') })),
}

export const REQUEST_IMPORT: CardImport<Field, RequestWishes, RequestWishes> = {
  columns: {
    find: header => findColumns(REQUEST_TEMPLATE, header),
    required: ['name'],
    missingText: 'emlak.imp_err_cols_missing_req',
  },
  // Who has found something, or given up, may look again.
  listStored: () => listRequests({ status: 'aktif' }),
  nameOf: request => request.customer_name,
  duplicateTests: [
    {
      keyOf: ({ customer_name: name, customer_phone: phone, request_type: type }) =>
        [foldText(name).trim(), phone?.replace(/\D/g, ''), type].join('|'),
    },
  ],
  readRow: (row, checkDuplicate) => unlessRefused(() => readRequest(row, checkDuplicate)),
  create: createRequest,
}

function readRequest(row: ImportRow<Field>, checkDuplicate: DuplicateCheck<RequestWishes>): RowOutcome<RequestWishes> {
  const { text } = row
  const card: RequestWishes = {
    customer_name: text('name') || refuse('emlak.imp_err_req_name_empty'),
    customer_phone: text('phone'),
    request_type: readLabel(text('listing'), LISTING_MAP) ?? 'kiralik',
    property_type: readLabel(text('type'), PROPERTY_TYPE_MAP),
    ...readBudget(row),
    region: text('region'),
    room_count: readNumber(row, 'rooms', COUNT),
    area_m2: readNumber(row, 'area', COUNT),
    notes: text('notes'),
  }
  return checkDuplicate(card) ?? { card }
}

function readBudget(row: ImportRow<Field>) {
  const minKurus = readNumber(row, 'budgetMin', AMOUNT) ?? 0
  const maxKurus = readNumber(row, 'budgetMax', AMOUNT) ?? 0
  if (maxKurus > 0 && minKurus > maxKurus) refuse('emlak.imp_err_budget_range')
  return { budget_min_kurus: minKurus, budget_max_kurus: maxKurus }
}
