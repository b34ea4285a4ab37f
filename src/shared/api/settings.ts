import type { Language } from '../translator'
import { type Done, type Rule, request, secretRequest } from './contract'
import {
  isBoolean,
  isLanguageCode,
  isLogPayload,
  isNonEmptyString,
  isOptionalString,
  isPlainObject,
  isString,
  isVatRate,
} from './rules'

export interface AppInfo {
  appName: string
  version: string
}

export interface DatabaseStatus {
  connected: boolean
  path: string
  /** Why it is not connected. */
  message?: string
}

export interface PasswordCheck {
  valid: boolean
  /** While it runs, not even the right password is tried. */
  retryAfterSeconds?: number
}

export interface CurrencySetting {
  symbol: string
  code: string
  /** No currency was chosen: the language's own is shown. */
  isDefault: boolean
}
export type CurrencyInput = { reset: true } | { symbol: string; code: string }

export interface CompanyInfo {
  name: string
  address: string
  phone: string
  taxOffice: string
  taxNumber: string
  /** A data URL of the PNG or JPEG. */
  logo: string | null
}
/** Fields that are left out keep their value; null clears one. A logo comes in through the file dialog only. */
export type CompanyInput = { [Field in Exclude<keyof CompanyInfo, 'logo'>]?: string | null } & { logo?: null }

export type LogoChoice = { success: false; canceled: true } | { success: true; company: CompanyInfo }

export const MAX_IDLE_MINUTES = 24 * 60

const isIdleMinutes: Rule<number> = value =>
  Number.isInteger(value) && (value as number) >= 0 && (value as number) <= MAX_IDLE_MINUTES

const isCurrencyInput: Rule<CurrencyInput> = value => {
  if (!isPlainObject(value)) return false
  const { reset, symbol, code } = value as Record<string, unknown>
  return reset === true || (isString(symbol) && isString(code))
}

const isCompanyInput: Rule<CompanyInput> = value => {
  if (!isPlainObject(value)) return false
  const { name, address, phone, taxOffice, taxNumber, logo } = value as Record<string, unknown>
  return [name, address, phone, taxOffice, taxNumber].every(isOptionalString) && (logo === undefined || logo === null)
}

export const app = {
  getInfo: request<() => AppInfo>('app:getInfo'),
  getDatabaseStatus: request<() => DatabaseStatus>('app:getDatabaseStatus'),
  getDatabasePath: request<() => string>('app:getDatabasePath'),
  getSchemaVersion: request<() => number | null>('app:getSchemaVersion'),
  setLanguage: request<(language: Language) => void>('app:setLanguage', isLanguageCode),
  setUnsavedForm: request<(dirty: boolean) => void>('app:setUnsavedForm', isBoolean),
  getLogPath: request<() => { path: string }>('app:getLogPath'),
  showLogFile: request<() => { path: string }>('app:showLogFile'),
  copyRecentLog: request<() => { success: boolean; lines: number }>('app:copyRecentLog'),
  lock: request<() => { locked: boolean }>('app:lock'),
  password: {
    isSet: request<() => { isSet: boolean }>('app:password:isSet'),
    set: secretRequest<(plaintext: string, currentPlaintext?: string | null) => Done>(
      'app:password:set',
      isNonEmptyString,
      isOptionalString,
    ),
    verify: secretRequest<(plaintext: string) => PasswordCheck>('app:password:verify', isNonEmptyString),
    remove: secretRequest<(currentPlaintext: string) => Done>('app:password:remove', isNonEmptyString),
  },
  vat: {
    isEnabled: request<() => boolean>('app:vat:isEnabled'),
    setEnabled: request<(enabled: boolean) => { success: true; enabled: boolean }>('app:vat:setEnabled', isBoolean),
    getDefaultRate: request<() => number>('app:vat:getDefaultRate'),
    setDefaultRate: request<(rate: number) => { success: true; rate: number }>('app:vat:setDefaultRate', isVatRate),
  },
  currency: {
    get: request<() => CurrencySetting>('app:currency:get'),
    set: request<(input: CurrencyInput) => { success: true } & CurrencySetting>('app:currency:set', isCurrencyInput),
  },
  company: {
    get: request<() => CompanyInfo>('app:company:get'),
    set: request<(data: CompanyInput) => { success: true; company: CompanyInfo }>('app:company:set', isCompanyInput),
    chooseLogo: request<() => LogoChoice>('app:company:chooseLogo'),
  },
  idleLock: {
    get: request<() => number>('app:idleLock:get'),
    set: request<(minutes: number) => { success: true; minutes: number }>('app:idleLock:set', isIdleMinutes),
  },
  setup: {
    isCompleted: request<() => boolean>('app:setup:isCompleted'),
    setCompleted: request<(completed: boolean) => { success: true; completed: boolean }>(
      'app:setup:setCompleted',
      isBoolean,
    ),
  },
}

/** The page's way into the program's log. */
export const logger = {
  error: request<(payload?: unknown) => void>('logger:error', isLogPayload),
  warn: request<(payload?: unknown) => void>('logger:warn', isLogPayload),
}
