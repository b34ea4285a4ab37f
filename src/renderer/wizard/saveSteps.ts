import type { CashAccountInput } from '../../shared/api/kasa'
import { api } from '../api'
import { t } from '../i18n'
import {
  CURRENCY_PRESETS,
  currencyPresetId,
  hasCurrencyOverride,
  parseAmountToKurus,
  setCurrencyOverride,
} from '../utils/money'
import { addSampleData } from './sampleData'
import type { ChangeSetup, CurrencyPreset, Setup, SetupCompany } from './setup'

/**
 * What the "Next" button of each step stores. A step that fails part way notes what it has stored, and a further try
 * adds only what is missing.
 */

export function languageCurrency(): CurrencyPreset {
  const id = currencyPresetId(t('currency.symbol'), t('currency.code'))
  return CURRENCY_PRESETS.find(preset => preset.id === id) ?? CURRENCY_PRESETS[0]
}

export async function saveCurrency({ currency }: Setup): Promise<void> {
  const preset = CURRENCY_PRESETS.find(({ id }) => id === currency) ?? languageCurrency()
  if (preset.id !== languageCurrency().id) {
    const { symbol, code } = preset
    await api.app.currency.set({ symbol, code })
    setCurrencyOverride(preset)
  } else if (hasCurrencyOverride()) {
    await api.app.currency.set({ reset: true })
    setCurrencyOverride(null)
  }
}

export async function saveCompany({ company, isCompanyStored }: Setup, change: ChangeSetup): Promise<void> {
  const values = Object.fromEntries(Object.entries(company).map(([field, text]) => [field, text.trim()]))
  // Once something is stored, emptied fields must be cleared there too.
  if (!isCompanyStored && Object.values(values).every(text => text === '')) return
  await api.app.company.set(values as unknown as SetupCompany)
  change({ isCompanyStored: true })
}

export async function saveCash(setup: Setup, change: ChangeSetup): Promise<void> {
  const name = (setup.cashName ?? t('setupWizard.cash_default_name')).trim()
  if (!name) return
  if (setup.cashAccountId === null) {
    const openingKurus = setup.openingBalance.trim() ? parseAmountToKurus(setup.openingBalance) : 0
    if (openingKurus === null || openingKurus < 0) throw new Error(t('setupWizard.cash_opening_invalid'))
    change({ cashAccountId: await saveFirstAccount(name, openingKurus) })
  }
  if (setup.wantsPosAccount && !setup.hasPosAccount) {
    await api.kasa.accounts.create({ name: t('setupWizard.pos_account_name'), account_type: 'pos' })
    change({ hasPosAccount: true })
  }
  if (setup.wantsBankAccount && !setup.hasBankAccount) {
    await api.kasa.accounts.create({ name: t('setupWizard.bank_account_name'), account_type: 'banka' })
    change({ hasBankAccount: true })
  }
}

export async function saveSamples(setup: Setup, change: ChangeSetup): Promise<void> {
  if (!setup.wantsSamples || setup.hasSamples) return
  await addSampleData(setup.cashAccountId)
  change({ hasSamples: true })
}

export async function saveSetupCompleted(): Promise<void> {
  await api.app.setup.setCompleted(true)
}

/** New data already holds a default account; it takes the name and the balance. Answers its id. */
async function saveFirstAccount(name: string, openingKurus: number): Promise<number> {
  const accounts = await api.kasa.accounts.list().catch(() => {
    // Taken for "no accounts", this failure would lead to a second default account.
    throw new Error(t('setupWizard.cash_error'))
  })
  const opening: CashAccountInput = openingKurus > 0 ? { opening_balance_kurus: openingKurus } : {}
  const existing = accounts.find(account => account.is_default)
  if (existing) {
    if (name !== existing.name || openingKurus > 0) {
      await api.kasa.accounts.update(existing.id, { name, account_type: existing.account_type, ...opening })
    }
    return existing.id
  }
  const { id } = await api.kasa.accounts.create({ name, account_type: 'kasa', ...opening })
  await api.kasa.accounts.setDefault(id).catch(() => {})
  return id
}
