import type { TextKey, TextParams } from './translator'

/** Which text names a stored value; the core and the UI read the same maps, each in its own language. */
export const PAYMENT_TYPE_KEYS = {
  cash: 'payment_type.cash',
  card: 'payment_type.card',
  transfer: 'payment_type.transfer',
  cek: 'payment_type.check',
  other: 'payment_type.other',
  cari: 'payment_type.cari',
} satisfies LabelKeys

export const KASA_TRANSACTION_TYPE_KEYS = {
  income: 'kasa_transaction_type.income',
  expense: 'kasa_transaction_type.expense',
} satisfies LabelKeys

export const CARI_TRANSACTION_TYPE_KEYS = {
  debt: 'cari_transaction_type.debt',
  credit: 'cari_transaction_type.credit',
  collection: 'cari_transaction_type.collection',
  payment: 'cari_transaction_type.payment',
  opening: 'cari_transaction_type.opening',
  adjustment: 'cari_transaction_type.adjustment',
} satisfies LabelKeys

export const ACCOUNT_TYPE_KEYS = {
  customer: 'account_type.customer',
  supplier: 'account_type.supplier',
  both: 'account_type.both',
  agency: 'account_type.agency',
} satisfies LabelKeys

export const PAYMENT_STATUS_KEYS = {
  odenmedi: 'payment_status.unpaid',
  kismi: 'payment_status.partial',
  odendi: 'payment_status.paid',
} satisfies LabelKeys

export const TUR_TYPE_KEYS = {
  tur: 'tour_type.tour',
  transfer: 'tour_type.transfer',
  ozel_gezi: 'tour_type.private_trip',
  diger: 'tour_type.other',
} satisfies LabelKeys

export const VISA_STATUS_KEYS = {
  beklemede: 'visa_status.pending',
  randevu_alindi: 'visa_status.appointment',
  onaylandi: 'visa_status.approved',
  reddedildi: 'visa_status.rejected',
  teslim_edildi: 'visa_status.delivered',
} satisfies LabelKeys

export const PROPERTY_TYPE_KEYS = {
  daire: 'emlak.type_daire',
  arsa: 'emlak.type_arsa',
  is_yeri: 'emlak.type_is_yeri',
  mustakil: 'emlak.type_mustakil',
  diger: 'emlak.type_diger',
} satisfies LabelKeys

export const LISTING_TYPE_KEYS = {
  kiralik: 'emlak.listing_kiralik',
  satilik: 'emlak.listing_satilik',
} satisfies LabelKeys

export const DEAL_STATUS_KEYS = {
  portfoy: 'emlak.status_portfoy',
  kiralandi: 'emlak.status_kiralandi',
  satildi: 'emlak.status_satildi',
  pasif: 'emlak.status_pasif',
} satisfies LabelKeys

export const REQUEST_STATUS_KEYS = {
  aktif: 'emlak.req_status_aktif',
  karsilandi: 'emlak.req_status_karsilandi',
  vazgecti: 'emlak.req_status_vazgecti',
} satisfies LabelKeys

/** The categories that a user may choose, then those that modules write themselves. */
export const KASA_CATEGORY_KEYS = {
  sale: 'kasa_category.sales',
  collection: 'kasa_category.collection',
  rent: 'kasa_category.rent',
  purchase: 'kasa_category.product_purchase',
  expense: 'kasa_category.expense',
  other: 'kasa_category.other',
  airline_revenue: 'kasa_category.airline_income',
  hotel: 'kasa_category.hotel_reservation',
  vehicle_rental: 'kasa_category.vehicle_rental',
  visa: 'kasa_category.visa_process',
  insurance: 'kasa_category.travel_insurance',
  tour: 'kasa_category.tour_income',
  commission: 'kasa_category.commission',
  emlak_kira: 'kasa_category.emlak_kira',
  emlak_komisyon: 'kasa_category.emlak_komisyon',
  turizm_otel: 'kasa_category.turizm_otel',
  turizm_tur: 'kasa_category.turizm_tur',
  turizm_acenta: 'kasa_category.turizm_acenta',
  turizm_katilimci: 'kasa_category.turizm_katilimci',
  turizm_arac: 'kasa_category.turizm_arac',
  turizm_sigorta: 'kasa_category.turizm_sigorta',
} satisfies LabelKeys

/** Payments of tour participants share one category; the first of these links that is set says what they were for. */
export const PARTICIPANT_CATEGORY_KEYS = [
  ['hotel_reservation_id', 'kasa_category.katilimci_otel'],
  ['vehicle_rental_id', 'kasa_category.katilimci_arac'],
  ['insurance_id', 'kasa_category.katilimci_sigorta'],
  ['visa_application_id', 'kasa_category.katilimci_vize'],
  ['tour_id', 'kasa_category.katilimci_tur'],
] as const satisfies readonly (readonly [link: string, key: TextKey])[]

export const MOVEMENT_TYPE_KEYS = {
  in: 'movement_type.in',
  out: 'movement_type.out',
  adjustment: 'movement_type.adjustment',
  opening: 'movement_type.opening',
  fire: 'movement_type.fire',
} satisfies LabelKeys

/** The units that are offered; a card may also carry any other text. */
export const UNIT_KEYS = {
  adet: 'unit.adet',
  kg: 'unit.kg',
  gr: 'unit.gr',
  ton: 'unit.ton',
  litre: 'unit.litre',
  lt: 'unit.lt',
  ml: 'unit.ml',
  paket: 'unit.paket',
  koli: 'unit.koli',
} satisfies LabelKeys

export const KNOWN_UNITS = new Set(Object.keys(UNIT_KEYS))

export type LabelKeys = Record<string, TextKey>
type LabelMap = Readonly<Record<string, string | undefined>>

/** Each label is looked up when it is read, so a map always answers in the current language. */
export function labelMap(keys: LabelKeys, t: (key: TextKey, params?: TextParams) => string): LabelMap {
  // Without a prototype, or a freely typed "constructor" would find a label.
  const labels: LabelMap = Object.create(null)
  for (const [value, key] of Object.entries(keys)) {
    Object.defineProperty(labels, value, { enumerable: true, get: () => t(key) })
  }
  return labels
}
