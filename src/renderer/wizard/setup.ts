import type { CompanyInfo } from '../../shared/api/settings'
import type { CURRENCY_PRESETS } from '../utils/money'

export type CurrencyPreset = (typeof CURRENCY_PRESETS)[number]
export type SetupCompany = Omit<CompanyInfo, 'logo'>

/** What the user has entered so far, and what of it is stored, so that a repeated step creates nothing twice. */
export interface Setup {
  /** None until the user chooses: the language's own currency. */
  currency: CurrencyPreset['id'] | null
  company: SetupCompany
  isCompanyStored: boolean
  /** None until the user types: the proposed name in the current language. */
  cashName: string | null
  openingBalance: string
  /** The first cash account, once it is stored. */
  cashAccountId: number | null
  wantsPosAccount: boolean
  hasPosAccount: boolean
  wantsBankAccount: boolean
  hasBankAccount: boolean
  wantsSamples: boolean
  hasSamples: boolean
}

export type ChangeSetup = (changes: Partial<Setup>) => void

export const NEW_SETUP: Setup = {
  currency: null,
  company: { name: '', address: '', phone: '', taxOffice: '', taxNumber: '' },
  isCompanyStored: false,
  cashName: null,
  openingBalance: '',
  cashAccountId: null,
  wantsPosAccount: false,
  hasPosAccount: false,
  wantsBankAccount: false,
  hasBankAccount: false,
  wantsSamples: false,
  hasSamples: false,
}
