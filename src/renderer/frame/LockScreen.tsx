import { type FormEvent, useRef, useState } from 'react'
import { api } from '../api'
import { useT } from '../i18n'
import { userErrorMessage } from '../utils/userErrorMessage'
import { NavIcon } from './NavIcon'

export function LockScreen({ onUnlock }: { onUnlock: () => void }) {
  const t = useT()
  const [password, setPassword] = useState('')
  const [error, setError] = useState('')
  const [isChecking, setIsChecking] = useState(false)
  const input = useRef<HTMLInputElement>(null)

  async function submit(event: FormEvent) {
    event.preventDefault()
    if (!password || isChecking) return
    // Not on the button, which can't keep it while disabled.
    input.current?.focus()
    setIsChecking(true)
    setError('')
    try {
      const { valid, retryAfterSeconds } = await api.app.password.verify(password)
      if (valid) return onUnlock()
      setPassword('')
      setError(
        retryAfterSeconds === undefined
          ? t('components.lock_error')
          : t('errSystem.app_too_many_attempts', { seconds: retryAfterSeconds }),
      )
    } catch (failure) {
      setError(userErrorMessage(failure, t('components.lock_generic_error')))
    } finally {
      setIsChecking(false)
    }
  }

  return (
    <div className="cover">
      <main className="plate lock">
        <form onSubmit={submit}>
          <NavIcon name="lock" />
          <h1>{t('components.lock_title')}</h1>
          <p>{t('components.lock_subtitle')}</p>
          <input
            ref={input}
            type="password"
            autoComplete="current-password"
            // biome-ignore lint/a11y/noAutofocus: the only thing to do here is to type the password
            autoFocus
            placeholder={t('components.lock_placeholder')}
            aria-label={t('components.lock_placeholder')}
            aria-invalid={error ? true : undefined}
            value={password}
            onChange={event => setPassword(event.target.value)}
          />
          <p className="out" role="alert">
            {error}
          </p>
          <button type="submit" className="btn primary" disabled={isChecking || !password} aria-busy={isChecking}>
            {t(isChecking ? 'components.lock_checking' : 'components.lock_submit')}
          </button>
        </form>
      </main>
    </div>
  )
}
