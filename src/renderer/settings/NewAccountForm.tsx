/*
 * Collects the name, type and opening balance of a new cash account and creates it. It holds the
 * typed texts itself but runs through the action of the section around it, which shows the
 * outcome. The balance stays text until submitting, when it is parsed into kurus.
 */
import { type FormEvent, useState } from 'react'
import type { CashAccountType } from '../../shared/api/kasa'
import { api } from '../api'
import { useT } from '../i18n'
import { MoneyField, SelectField, TextField } from '../kit/fields'
import type { ActionState } from '../kit/useAction'
import { parseOpeningBalance } from './parseOpeningBalance'

const ACCOUNT_TYPES: CashAccountType[] = ['kasa', 'banka', 'pos']
/**
 * Also what the form returns to after adding, so the type goes back to "kasa" as well.
 */
const EMPTY_FORM = { name: '', type: 'kasa' as CashAccountType, opening: '' }

interface NewAccountFormProps {
  /** The section's: its message line also tells how adding went, and its list then loads again. */
  action: ActionState
}

export function NewAccountForm({ action }: NewAccountFormProps) {
  const t = useT()
  const [form, setForm] = useState(EMPTY_FORM)
  // Merges into the latest state, so a change to one field can't overwrite another with an older
  // value.
  const change = (changes: Partial<typeof EMPTY_FORM>) => setForm(before => ({ ...before, ...changes }))

  const add = (event: FormEvent) => {
    event.preventDefault()
    void action.run(async () => {
      const name = form.name.trim()
      // Checked after trimming, so a name of nothing but spaces is refused before any request is
      // made.
      if (!name) throw new Error(t('ayarlar.account_name_required'))
      const openingKurus = parseOpeningBalance(form.opening)
      // A balance of zero leaves `opening_balance_kurus` out altogether, since spreading `false`
      // adds nothing; 12500 adds the field with 12500.
      await api.kasa.accounts.create({
        name,
        account_type: form.type,
        ...(openingKurus > 0 && { opening_balance_kurus: openingKurus }),
      })
      // Reached only when the account was created; after a failure the typed values stay for
      // another try.
      setForm(EMPTY_FORM)
      return t('ayarlar.account_added')
    }, 'ayarlar.account_add_error')
  }

  return (
    <form className="bar labels" noValidate onSubmit={add}>
      <TextField
        label={t('ayarlar.col_account_name')}
        placeholder={t('ayarlar.placeholder_account')}
        value={form.name}
        onChange={name => change({ name })}
      />
      <SelectField
        label={t('ayarlar.col_type')}
        options={ACCOUNT_TYPES.map(type => ({ value: type, label: t(`ayarlar.type_${type}`) }))}
        value={form.type}
        onChange={type => change({ type: type as CashAccountType })}
      />
      <MoneyField label={t('ayarlar.col_opening')} value={form.opening} onChange={opening => change({ opening })} />
      <button type="submit" className="btn primary" disabled={action.isBusy}>
        {t('ayarlar.btn_add')}
      </button>
    </form>
  )
}
