import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { CariAccount } from '../../shared/api/cari'
import { api } from '../api'
import { useT } from '../i18n'
import { TextInput } from './inputs'
import { useAction } from './useAction'
import { addCariName } from './useCariNames'
import { useLatest } from './useLatest'

interface CariQuickAddProps {
  /** Chooses it, and ends the adding. */
  onCreated: (account: CariAccount) => void
  onCancel: () => void
}

/** Creates a customer from inside another form, so it is no form of its own and Enter doesn't save. */
export function CariQuickAdd({ onCreated, onCancel }: CariQuickAddProps) {
  const t = useT()
  const [name, setName] = useState('')
  const [phone, setPhone] = useState('')
  const { run, isBusy, error } = useAction()

  const save = () =>
    run(async () => {
      if (!name.trim()) throw new Error(t('components.cari_quick_name_required'))
      const account = await api.cari.create({
        name: name.trim(),
        account_type: 'customer',
        phone: phone.trim() || null,
        opening_balance_kurus: 0,
        opening_balance_type: 'none',
      })
      flushSync(() => {
        addCariName(account)
        onCreated(account)
      })
    }, 'components.cari_quick_error')

  const row = useRef<HTMLDivElement>(null)
  const latest = useLatest({ isTyped: `${name}${phone}`.trim() !== '', save })
  // The form's own Save takes along what is typed here: it is sent once the account is there and chosen.
  useEffect(() => {
    const form = row.current!.closest('form')
    const onSubmit = async (event: SubmitEvent) => {
      if (!latest.current.isTyped) return
      event.preventDefault()
      event.stopImmediatePropagation()
      if (await latest.current.save()) form!.requestSubmit()
      else row.current?.querySelector('input')?.focus()
    }
    form?.addEventListener('submit', onSubmit, true)
    return () => form?.removeEventListener('submit', onSubmit, true)
  }, [latest])

  // Neither key may reach the form or the dialog around the row.
  const onKeyDown = (event: KeyboardEvent) => {
    const isEscape = event.key === 'Escape'
    if (isEscape || (event.key === 'Enter' && event.target instanceof HTMLInputElement)) event.preventDefault()
    if (isEscape && !isBusy) onCancel()
  }

  const nameLabel = t('components.cari_quick_name')
  const phoneLabel = t('components.cari_quick_phone')
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys are those of the controls inside
    <div ref={row} className="box wide" onKeyDown={onKeyDown}>
      <div className="bar">
        <TextInput autoFocus value={name} onChange={setName} placeholder={nameLabel} aria-label={nameLabel} />
        <TextInput value={phone} onChange={setPhone} placeholder={phoneLabel} aria-label={phoneLabel} />
        <button type="button" className="btn" disabled={isBusy} aria-busy={isBusy} onClick={save}>
          {t('components.cari_quick_save')}
        </button>
        <button type="button" className="btn quiet" disabled={isBusy} onClick={onCancel}>
          {t('components.cari_quick_cancel')}
        </button>
      </div>
      {error && (
        <p className="out" role="alert">
          {error}
        </p>
      )}
    </div>
  )
}
