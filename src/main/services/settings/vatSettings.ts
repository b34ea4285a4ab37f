import { isVatRate } from '../../../shared/api/rules'
import { normalizeVatRate } from '../../../shared/vat'
import { t } from '../../i18n'
import { getSetting, setSetting } from './settingsStore'

const ENABLED_KEY = 'vat_enabled'
const DEFAULT_RATE_KEY = 'default_vat_rate'

export function getVatEnabled(): boolean {
  return getSetting(ENABLED_KEY) === '1'
}

export function setVatEnabled(enabled: boolean): { success: true; enabled: boolean } {
  setSetting(ENABLED_KEY, enabled ? '1' : '0')
  return { success: true, enabled }
}

/** The rate of products that have none of their own. */
export function getDefaultVatRate(): number {
  return normalizeVatRate(getSetting(DEFAULT_RATE_KEY))
}

export function setDefaultVatRate(rate: number): { success: true; rate: number } {
  if (!isVatRate(rate)) throw new Error(t('errSystem.vat_rate_range'))
  setSetting(DEFAULT_RATE_KEY, String(rate))
  return { success: true, rate }
}

/** The rate of a document line: a product's own 0 % counts, only a missing rate takes the default. */
export function resolveLineVatRate(productVatRate: number | null | undefined): number {
  if (!getVatEnabled()) return 0
  return productVatRate === null || productVatRate === undefined
    ? getDefaultVatRate()
    : normalizeVatRate(productVatRate)
}

/** `resolveLineVatRate` for one list: the settings are read once for each rate, not for each row. */
export function lineVatRateResolver(): typeof resolveLineVatRate {
  const resolved = new Map<number | null | undefined, number>()
  return ownRate => {
    if (!resolved.has(ownRate)) resolved.set(ownRate, resolveLineVatRate(ownRate))
    return resolved.get(ownRate)!
  }
}
