import type kitchenWeb from '../../../renderer/locales/en/kitchen_web.json'

/** What the LAN server and the pages of its devices agree on. The pages load this file, so it imports types only. */

/** Each role's page, built from the folder of that name in src/devices, and the prefix of its requests. */
export const ROLES = {
  kitchen: { page: '/mutfak', api: '/api' },
  waiter: { page: '/garson', api: '/api/waiter' },
  shop: { page: '/kasa', api: '/api/shop' },
} as const
export type RoleName = keyof typeof ROLES

export const MAX_PIN_LENGTH = 8

export type WebTextKey = keyof typeof kitchenWeb

export interface WebStrings {
  lang: string
  dir: string
  strings: Partial<Record<WebTextKey, string>>
  languages: { code: string; name: string }[]
}

/** What some of the till's refusals say besides their code. */
export interface RefusalDetails {
  product_name?: string
  /** In kuruş, by product id. */
  prices?: Record<number, number>
  vat_rates?: Record<number, number>
}

/** The body of every answer that is no success. */
export interface Refusal extends RefusalDetails {
  error: string
  attempts_left?: number
  /** In seconds. */
  retry_after?: number
}
