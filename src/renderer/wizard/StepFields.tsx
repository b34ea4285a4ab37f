import { useT } from '../i18n'
import { CheckField, MoneyField, SelectField, TextField } from '../kit/fields'
import { LanguageChoice } from '../kit/LanguageChoice'
import { MessageLine } from '../kit/MessageLine'
import { CURRENCY_PRESETS } from '../utils/money'
import { languageCurrency } from './saveSteps'
import type { ChangeSetup, CurrencyPreset, Setup, SetupCompany } from './setup'

export interface StepFieldsProps {
  setup: Setup
  change: ChangeSetup
  disabled: boolean
}

export function LanguageFields({ disabled }: StepFieldsProps) {
  return <LanguageChoice label={useT()('setupWizard.language_label')} disabled={disabled} />
}

export function CurrencyFields({ setup, change, disabled }: StepFieldsProps) {
  const t = useT()
  return (
    <SelectField
      label={t('setupWizard.currency_label')}
      options={CURRENCY_PRESETS.map(({ id }) => ({ value: id, label: t(`currency.preset_${id}`) }))}
      value={setup.currency ?? languageCurrency().id}
      onChange={id => change({ currency: id as CurrencyPreset['id'] })}
      disabled={disabled}
    />
  )
}

const COMPANY_FIELDS = [
  { name: 'name', label: 'setupWizard.company_name', isWide: true },
  { name: 'address', label: 'setupWizard.company_address', isWide: true },
  { name: 'phone', label: 'setupWizard.company_phone', isWide: false },
  { name: 'taxOffice', label: 'setupWizard.company_tax_office', isWide: false },
  { name: 'taxNumber', label: 'setupWizard.company_tax_number', isWide: false },
] as const satisfies { name: keyof SetupCompany; label: string; isWide: boolean }[]

export function CompanyFields({ setup: { company }, change, disabled }: StepFieldsProps) {
  const t = useT()
  return (
    <div className="form" style={{ '--col': '130px' }}>
      {COMPANY_FIELDS.map(({ name, label, isWide }) => (
        <TextField
          key={name}
          label={t(label)}
          isWide={isWide}
          value={company[name]}
          onChange={text => change({ company: { ...company, [name]: text } })}
          disabled={disabled}
        />
      ))}
    </div>
  )
}

export function CashFields({ setup, change, disabled }: StepFieldsProps) {
  const t = useT()
  const isStored = setup.cashAccountId !== null
  return (
    <>
      <TextField
        label={t('setupWizard.cash_label')}
        value={setup.cashName ?? t('setupWizard.cash_default_name')}
        onChange={cashName => change({ cashName })}
        disabled={disabled || isStored}
      />
      <MoneyField
        label={t('setupWizard.cash_opening_label')}
        hint={t('setupWizard.cash_opening_hint')}
        value={setup.openingBalance}
        onChange={openingBalance => change({ openingBalance })}
        disabled={disabled || isStored}
      />
      <CheckField
        label={t('setupWizard.add_pos_account')}
        value={setup.wantsPosAccount}
        onChange={wantsPosAccount => change({ wantsPosAccount })}
        disabled={disabled || setup.hasPosAccount}
      />
      <CheckField
        label={t('setupWizard.add_bank_account')}
        value={setup.wantsBankAccount}
        onChange={wantsBankAccount => change({ wantsBankAccount })}
        disabled={disabled || setup.hasBankAccount}
      />
      <MessageLine message={isStored ? t('setupWizard.cash_created') : undefined} />
    </>
  )
}

export function SampleFields({ setup, change, disabled }: StepFieldsProps) {
  const t = useT()
  return (
    <>
      <p className="hint">{t('setupWizard.sample_note')}</p>
      <CheckField
        label={t('setupWizard.sample_checkbox')}
        value={setup.wantsSamples}
        onChange={wantsSamples => change({ wantsSamples })}
        disabled={disabled || setup.hasSamples}
      />
      <MessageLine message={setup.hasSamples ? t('setupWizard.sample_added') : undefined} />
    </>
  )
}
