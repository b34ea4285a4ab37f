import { type FormEvent, useState } from 'react'
import type { CompanyInfo } from '../../shared/api/settings'
import { api } from '../api'
import { useT } from '../i18n'
import { TextAreaField, TextField } from '../kit/fields'
import { MessageLine } from '../kit/MessageLine'
import { useAction } from '../kit/useAction'
import { useFormDirty } from '../kit/useFormDirty'
import { useRequest } from '../kit/useRequest'
import { useUnsavedChanges } from '../kit/useUnsavedChanges'
import { SettingsBlock } from './SettingsBlock'

type CompanyTexts = Omit<CompanyInfo, 'logo'>

const COMPANY_FORM_FIELDS: { name: keyof CompanyTexts; maxLength: number; isWide?: boolean; isLong?: boolean }[] = [
  { name: 'name', maxLength: 120, isWide: true },
  { name: 'address', maxLength: 300, isWide: true, isLong: true },
  { name: 'phone', maxLength: 40 },
  { name: 'taxOffice', maxLength: 80 },
  { name: 'taxNumber', maxLength: 30 },
]

export function CompanySection() {
  const t = useT()
  const company = useRequest(api.app.company.get, [], 'appSettings.company_load_error')
  return (
    <SettingsBlock title={t('appSettings.company_title')} description={t('appSettings.company_desc')}>
      {/* Without the stored texts there is no form: saving it would clear them. */}
      {company.data && <CompanyForm stored={company.data} />}
      <MessageLine error={company.error && t('appSettings.company_load_error')} />
    </SettingsBlock>
  )
}

function CompanyForm({ stored }: { stored: CompanyInfo }) {
  const t = useT()
  const [texts, setTexts] = useState(() => companyTexts(stored))
  const [logo, setLogo] = useState(stored.logo)
  const { isDirty, resetDirty } = useFormDirty(texts)
  const { run, isBusy, error, message, clear } = useAction()
  const dirty = isDirty(texts)
  useUnsavedChanges(dirty)

  const change = (changes: Partial<CompanyTexts>) => {
    setTexts(before => ({ ...before, ...changes }))
    clear()
  }
  const save = (event: FormEvent) => {
    event.preventDefault()
    if (!dirty) return
    void run(async () => {
      const { company } = await api.app.company.set(texts)
      // The core tidies the texts; the form shows what is stored.
      setTexts(companyTexts(company))
      resetDirty(companyTexts(company))
      return t('appSettings.company_saved')
    }, 'appSettings.company_save_error')
  }
  const chooseLogo = () =>
    run(async () => {
      if (dirty) resetDirty(companyTexts((await api.app.company.set(texts)).company))
      const choice = await api.app.company.chooseLogo()
      if (!choice.success) return
      setLogo(choice.company.logo)
      return t('appSettings.logo_saved')
    }, 'appSettings.company_save_error')
  const removeLogo = () =>
    run(async () => {
      await api.app.company.set({ logo: null })
      setLogo(null)
      return t('appSettings.logo_removed')
    }, 'appSettings.company_save_error')

  return (
    <>
      <form className="form" noValidate onSubmit={save}>
        {COMPANY_FORM_FIELDS.map(field => {
          const Field = field.isLong ? TextAreaField : TextField
          return (
            <Field
              key={field.name}
              label={t(`appSettings.field_${field.name}`)}
              maxLength={field.maxLength}
              isWide={field.isWide}
              value={texts[field.name]}
              onChange={(text: string) => change({ [field.name]: text })}
              disabled={isBusy}
            />
          )
        })}
        <div className="foot">
          <button type="submit" className="btn primary" disabled={isBusy || !dirty} aria-busy={isBusy}>
            {t('appSettings.company_save')}
          </button>
          {dirty && <span className="out">{t('appSettings.company_unsaved')}</span>}
        </div>
      </form>
      <h3>{t('appSettings.logo_label')}</h3>
      {!logo && <p className="muted">{t('appSettings.logo_none')}</p>}
      <div className="bar">
        {logo && <img src={logo} alt={t('appSettings.logo_alt')} style={{ maxWidth: 200, maxHeight: 64 }} />}
        <button type="button" className="btn" disabled={isBusy} onClick={chooseLogo}>
          {t(logo ? 'appSettings.logo_change' : 'appSettings.logo_select')}
        </button>
        {logo && (
          <button type="button" className="btn" disabled={isBusy} onClick={removeLogo}>
            {t('appSettings.logo_remove')}
          </button>
        )}
      </div>
      <p className="hint">{t('appSettings.logo_hint')}</p>
      <MessageLine error={error} message={message} />
    </>
  )
}

function companyTexts({ name, address, phone, taxOffice, taxNumber }: CompanyInfo): CompanyTexts {
  return { name, address, phone, taxOffice, taxNumber }
}
