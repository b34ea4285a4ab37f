import {
  ACCOUNT_TYPE_KEYS,
  CARI_TRANSACTION_TYPE_KEYS,
  KASA_CATEGORY_KEYS,
  KASA_TRANSACTION_TYPE_KEYS,
  labelMap,
  MOVEMENT_TYPE_KEYS,
  PARTICIPANT_CATEGORY_KEYS,
  PAYMENT_STATUS_KEYS,
  PAYMENT_TYPE_KEYS,
  TUR_TYPE_KEYS,
  UNIT_KEYS,
  VISA_STATUS_KEYS,
} from '../../shared/labels'
import { type TextKey, t } from '../i18n'

/** Labels are looked up when they are read, so everything here follows a language switch. */
export const PAYMENT_TYPE_LABELS = labelMap(PAYMENT_TYPE_KEYS, t)
export const CASH_TRANSACTION_TYPE_LABELS = labelMap(KASA_TRANSACTION_TYPE_KEYS, t)
export const CARI_TRANSACTION_TYPE_LABELS = labelMap(CARI_TRANSACTION_TYPE_KEYS, t)
export const ACCOUNT_TYPE_LABELS = labelMap(ACCOUNT_TYPE_KEYS, t)
export const PAYMENT_STATUS_LABELS = labelMap(PAYMENT_STATUS_KEYS, t)
export const TOUR_TYPE_LABELS = labelMap(TUR_TYPE_KEYS, t)
export const VISA_STATUS_LABELS = labelMap(VISA_STATUS_KEYS, t)
export const MOVEMENT_TYPE_LABELS = labelMap(MOVEMENT_TYPE_KEYS, t)
const UNIT_LABELS = labelMap(UNIT_KEYS, t)

/** One choice of a select. */
export interface Option<Value extends string = string> {
  readonly value: Value
  readonly label: string
}

export function optionList<Value extends string>(
  entries: readonly (readonly [value: Value, label: TextKey])[],
): readonly Option<Value>[] {
  return entries.map(([value, key]) => ({
    value,
    get label() {
      return t(key)
    },
  }))
}

/** A record as a choice; the value is its id as text. */
export function recordOption({ id, name }: { id: number; name: string }): Option {
  return { value: String(id), label: name }
}

/** A stored value that is no longer offered, such as an inactive account, stays a choice where it is in use. */
export function withStoredOption(options: readonly Option[], stored: Option | undefined): readonly Option[] {
  return !stored || options.some(option => option.value === stored.value) ? options : [...options, stored]
}

export const CASH_CATEGORIES = categoryOptions('sale', 'collection', 'rent', 'purchase', 'expense', 'other')
export const CASH_CATEGORIES_TOURISM = [
  ...CASH_CATEGORIES,
  ...categoryOptions('airline_revenue', 'hotel', 'vehicle_rental', 'visa', 'insurance', 'tour', 'commission'),
]
export const TOURISM_MOVEMENT_CATEGORIES = CASH_CATEGORIES_TOURISM.filter(
  category => category.value !== 'airline_revenue' && category.value !== 'tour',
)
export const REAL_ESTATE_CASH_CATEGORIES = categoryOptions('emlak_kira', 'emlak_komisyon')

/** Stored as the provider writes its own name. */
export const AIRLINE_PROVIDERS = optionList([
  ['PGS', 'airline_provider.pgs'],
  ['THY', 'airline_provider.thy'],
  ['BİLETALL', 'airline_provider.biletall'],
  ['UCUZABILET', 'airline_provider.ucuzabilet'],
  ['other', 'airline_provider.other'],
])

/** Which cards a list shows. */
export type ActiveFilter = 'active' | 'inactive' | 'all'
export const ACTIVE_FILTER_OPTIONS = optionList<ActiveFilter>([
  ['active', 'common.active'],
  ['inactive', 'common.passive'],
  ['all', 'common.all'],
])

export const ACCOUNT_TYPE_OPTIONS = optionList(Object.entries(ACCOUNT_TYPE_KEYS))

export const UNIT_OPTIONS = optionList(Object.entries(UNIT_KEYS))
export const VISA_STATUS_OPTIONS = optionList(Object.entries(VISA_STATUS_KEYS))

export const CASH_TYPE_OPTIONS = optionList([
  ['income', 'common.income'],
  ['expense', 'common.expense'],
])

/** The choices of a cash entry; putting a sale on an account is no payment and so no choice here. */
export const PAYMENT_TYPE_OPTIONS = optionList([
  ['', 'kasa.unspecified'],
  ['cash', 'payment_type.cash'],
  ['card', 'payment_type.card'],
  ['transfer', 'payment_type.transfer'],
  ['cek', 'payment_type.check'],
  ['other', 'payment_type.other'],
])

/** For forms that can't ask what a cheque needs. */
export const PAYMENT_OPTIONS_WITHOUT_CHEQUE = PAYMENT_TYPE_OPTIONS.filter(option => option.value !== 'cek')

/** The ways in which money comes in at once. */
export const DIRECT_PAYMENT_OPTIONS = PAYMENT_OPTIONS_WITHOUT_CHEQUE.filter(option => option.value !== '')

export const SEARCH_GROUP_ORDER = [
  'cari',
  'product',
  'check',
  'sale',
  'purchase',
  'tour',
  'hotel',
  'visa',
  'property',
  'tab',
] as const

export function cashCategoryOptions(modules: { turizm?: boolean; emlak?: boolean } = {}): Option[] {
  const categories = modules.turizm ? CASH_CATEGORIES_TOURISM : CASH_CATEGORIES
  return modules.emlak ? [...categories, ...REAL_ESTATE_CASH_CATEGORIES] : [...categories]
}

/** What a form for a cash entry offers: the usual categories, and the stored one even if it was typed freely. */
export function cashCategoryChoices(stored: string | null | undefined): readonly Option[] {
  return withStoredOption(
    CASH_CATEGORIES_TOURISM,
    stored ? { value: stored, label: cashCategoryLabel(stored) } : undefined,
  )
}

/** A category that the user typed freely shows as typed. */
export function cashCategoryLabel(category: string): string {
  return CATEGORY_LABELS[category] ?? category
}

type ParticipantLinks = { readonly [Link in (typeof PARTICIPANT_CATEGORY_KEYS)[number][0]]?: number | null }

export function cashTransactionCategoryLabel(row: { category: string | null } & ParticipantLinks): string {
  const link = row.category === 'turizm_katilimci' && PARTICIPANT_CATEGORY_KEYS.find(([column]) => row[column])
  return link ? t(link[1]) : cashCategoryLabel(row.category ?? '')
}

export function paymentTypeLabel(paymentType: string | null | undefined): string {
  if (!paymentType) return ''
  return PAYMENT_TYPE_OPTIONS.find(option => option.value === paymentType)?.label ?? paymentType
}

const AUTOMATIC_DESCRIPTION = /^(?:Satış|Alış|Sale|Purchase): (?:SAT|ALS)-\d+$/

/** The description that a sale or purchase gives its cash row says nothing that the row does not show. */
export function displayDescription(description: string | null | undefined): string {
  return !description || AUTOMATIC_DESCRIPTION.test(description.trim()) ? '-' : description
}

export function unitLabel(unit: string | null | undefined): string {
  return unit ? (UNIT_LABELS[unit.trim().toLowerCase()] ?? unit) : ''
}

const CATEGORY_LABELS = labelMap(KASA_CATEGORY_KEYS, t)

function categoryOptions(...categories: (keyof typeof KASA_CATEGORY_KEYS)[]): readonly Option[] {
  return optionList(categories.map(category => [category, KASA_CATEGORY_KEYS[category]]))
}
