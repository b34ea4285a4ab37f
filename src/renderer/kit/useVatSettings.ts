import { api } from '../api'
import { useT } from '../i18n'
import { useRequest } from './useRequest'

export interface VatSettings {
  isEnabled: boolean
  /** In percent, for whatever has no rate of its own. */
  defaultRate: number
  /** Set when the settings couldn't be read. Nothing may be saved then: it would carry the wrong VAT. */
  error: string
}

/** The VAT settings as they were when the form opened; undefined until the core has answered. */
export function useVatSettings(): VatSettings | undefined {
  const t = useT()
  const { data, error } = useRequest(readVatSettings, [], 'common.vat_load_error')
  if (error) return { isEnabled: false, defaultRate: 0, error: t('common.vat_load_error') }
  return data
}

export async function readVatSettings(): Promise<VatSettings> {
  const [isEnabled, defaultRate] = await Promise.all([api.app.vat.isEnabled(), api.app.vat.getDefaultRate()])
  return { isEnabled, defaultRate, error: '' }
}
