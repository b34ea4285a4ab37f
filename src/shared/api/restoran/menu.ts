import { type Done, type DoneMany, request } from '../contract'
import {
  isNonEmptyArray,
  isNonEmptyString,
  isPlainObject,
  isPositiveInt,
  isRecordOrLeftOut,
  withDefault,
} from '../rules'

export const MAX_MENU_NAME_LENGTH = 80
export const MOVE_DIRECTIONS = ['up', 'down', 'top'] as const
export type MoveDirection = (typeof MOVE_DIRECTIONS)[number]

export interface MenuCategory {
  id: number
  name: string
  sort_order: number
  is_deleted: 0 | 1
  deleted_at: string | null
  created_at: string
  updated_at: string
}

export interface MenuItemRow {
  id: number
  category_id: number | null
  name: string
  /** VAT included. */
  price_kurus: number
  /** Null means the backing product's rate, else the default rate. */
  vat_rate: number | null
  /** The backing product: the linked stock product, or a service product made for this item alone. */
  product_id: number
  /** One order over the items of all categories. */
  sort_order: number
  is_active: 0 | 1
  is_deleted: 0 | 1
  deleted_at: string | null
  created_at: string
  updated_at: string
  product_name: string
  product_is_service: 0 | 1
  /** Stands in for the item's own rate; null for a service product. */
  product_vat_rate: number | null
  stock_linked: boolean
  /** The stock on hand of a linked product; it warns but never blocks a sale. */
  stock_milliunit: number | null
}

export interface MenuItemFilters {
  category_id?: number | '' | null
  /** Only `true` filters. */
  is_active?: boolean
}

export interface MenuItemInput {
  name: string
  price_kurus: number
  vat_rate?: number | string | null
  category_id?: number | null
  /** Null means no stock link. */
  stock_product_id?: number | null
}

/** A field left out keeps its stored value. */
export type MenuItemChanges = Partial<MenuItemInput> & { is_active?: boolean }

export interface MenuPriceUpdate {
  id: number
  price_kurus: number
}

export interface MenuMove extends Done {
  moved: boolean
}

export const menu = {
  categories: {
    list: request<() => MenuCategory[]>('restoran:menu:categories:list'),
    create: request<(data: { name: string }) => MenuCategory>('restoran:menu:categories:create', isPlainObject),
    update: request<(id: number, data: { name?: string }) => MenuCategory>(
      'restoran:menu:categories:update',
      isPositiveInt,
      isPlainObject,
    ),
    delete: request<(id: number) => Done>('restoran:menu:categories:delete', isPositiveInt),
  },
  items: {
    list: request<(filters?: MenuItemFilters) => MenuItemRow[]>('restoran:menu:items:list', isRecordOrLeftOut),
    create: request<(data: MenuItemInput) => MenuItemRow>('restoran:menu:items:create', isPlainObject),
    update: request<(id: number, data: MenuItemChanges) => MenuItemRow>(
      'restoran:menu:items:update',
      isPositiveInt,
      isPlainObject,
    ),
    delete: request<(id: number) => Done>('restoran:menu:items:delete', isPositiveInt),
    bulkUpdatePrices: request<(updates: MenuPriceUpdate[]) => DoneMany>(
      'restoran:menu:items:bulkUpdatePrices',
      isNonEmptyArray,
    ),
    /** The scope is the list that the user sees: "all", "none" (uncategorised) or a category's id as text. */
    move: request<(id: number, direction: MoveDirection, scope?: string) => MenuMove>(
      'restoran:menu:items:move',
      isPositiveInt,
      isNonEmptyString,
      withDefault(isNonEmptyString, sent => String(sent ?? 'all')),
    ),
  },
}
