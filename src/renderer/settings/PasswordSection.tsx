/*
 * Sets, changes or removes the app's password and can lock the app at once. Whether a password
 * exists is asked first, and the answer decides which fields and buttons the form shows. After a
 * successful change the form is emptied, the rest of the window is told and the question is asked
 * again, so the form turns into its other shape without being opened anew.
 */
import { type FormEvent, useState } from 'react'
import { api } from '../api'
import { useT } from '../i18n'
import { TextField } from '../kit/fields'
import { MessageLine } from '../kit/MessageLine'
import { useAction } from '../kit/useAction'
import { useRequest } from '../kit/useRequest'
import { notifyPasswordChanged, requestAppLock } from '../windowEvents'
import { SettingsBlock } from './SettingsBlock'

const EMPTY_FORM = { current: '', next: '', confirmation: '' }

export function PasswordSection() {
  const t = useT()
  const password = useRequest(api.app.password.isSet, [], 'ayarlar.operation_error')
  // Counts as not set while loading and after a failed request; in the latter case the form still
  // appears, without the field for the current password.
  const isSet = password.data?.isSet ?? false
  return (
    <SettingsBlock
      title={t('ayarlar.section_security')}
      description={t(isSet ? 'ayarlar.pw_set_desc' : 'ayarlar.pw_unset_desc')}
    >
      {(password.data || password.error) && <PasswordForm isSet={isSet} onChanged={password.reload} />}
    </SettingsBlock>
  )
}

function PasswordForm({ isSet, onChanged }: { isSet: boolean; onChanged: () => void }) {
  const t = useT()
  const [form, setForm] = useState(EMPTY_FORM)
  const { run, isBusy, error, message } = useAction()

  // Gives a field its type, value and change handler under one name, so a field can't read one
  // entry of the form and write another.
  const bind = (name: keyof typeof EMPTY_FORM) => ({
    type: 'password',
    value: form[name],
    onChange: (text: string) => setForm(before => ({ ...before, [name]: text })),
  })
  // Shared end of saving and removing, called only once the app has accepted the change. Emptying
  // the form keeps the typed passwords from staying in its state.
  const finish = (isNowSet: boolean) => {
    setForm(EMPTY_FORM)
    notifyPasswordChanged(isNowSet)
    onChanged()
  }
  const save = (event: FormEvent) => {
    event.preventDefault()
    void run(async () => {
      // The checks that need no request come first, so a typing mistake doesn't cost one of the
      // attempts that `verify` may limit.
      if (!form.next) throw new Error(t('ayarlar.pw_empty'))
      if (form.next !== form.confirmation) throw new Error(t('ayarlar.pw_mismatch'))
      if (isSet && !form.current) throw new Error(t('ayarlar.pw_current_required'))
      if (isSet) {
        const { valid, retryAfterSeconds: seconds } = await api.app.password.verify(form.current)
        // Must stand before the plain "wrong password" case, which would otherwise hide the
        // waiting time. The comparison is with undefined, so 0 seconds also counts as a time to
        // wait.
        if (!valid && seconds !== undefined) throw new Error(t('errSystem.app_too_many_attempts', { seconds }))
        if (!valid) throw new Error(t('ayarlar.pw_current_wrong'))
      }
      // The current password goes along even though it was just verified; null says that there was
      // none.
      await api.app.password.set(form.next, isSet ? form.current : null)
      finish(true)
      return t('ayarlar.pw_set_success')
    }, 'ayarlar.pw_set_error')
  }
  // Uses only the current password; whatever stands in the two fields for a new one is ignored and
  // emptied on success.
  const remove = () =>
    run(async () => {
      if (!form.current) throw new Error(t('ayarlar.pw_remove_enter'))
      await api.app.password.remove(form.current)
      finish(false)
      return t('ayarlar.pw_removed')
    }, 'ayarlar.pw_remove_error')

  return (
    <form className="form" noValidate onSubmit={save}>
      {isSet && (
        <TextField label={t('ayarlar.label_current_pw')} {...bind('current')} autoComplete="current-password" />
      )}
      <TextField
        label={t(isSet ? 'ayarlar.label_new_pw' : 'ayarlar.label_pw')}
        placeholder={t('ayarlar.placeholder_pw')}
        {...bind('next')}
        autoComplete="new-password"
      />
      <TextField label={t('ayarlar.label_pw_confirm')} {...bind('confirmation')} autoComplete="new-password" />
      <MessageLine error={error} message={message} />
      <div className="foot">
        <button type="submit" className="btn primary" disabled={isBusy} aria-busy={isBusy}>
          {t(isSet ? 'ayarlar.btn_change_pw' : 'ayarlar.btn_set_pw')}
        </button>
        {isSet && (
          <>
            <button type="button" className="btn" disabled={isBusy} onClick={requestAppLock}>
              {t('ayarlar.btn_lock_now')}
            </button>
            <button type="button" className="btn danger" disabled={isBusy} onClick={remove}>
              {t('ayarlar.btn_remove_pw')}
            </button>
          </>
        )}
      </div>
    </form>
  )
}
