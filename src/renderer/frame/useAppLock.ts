import { useEffect, useState } from 'react'
import { api } from '../api'
import { useT } from '../i18n'
import type { Confirm } from '../kit/useConfirm'
import { APP_LOCK_REQUEST_EVENT, hasUnsavedForms, notifyIdleLockChanged, PASSWORD_CHANGED_EVENT } from '../windowEvents'
import { useIdleLock } from './useIdleLock'

interface AppLock {
  isLocked: boolean
  setIsLocked: (isLocked: boolean) => void
  /** Without a password there is no lock. */
  isPasswordSet: boolean
  setIsPasswordSet: (isSet: boolean) => void
  /** Asks first while typed input would be lost. */
  requestLock: () => void
}

/** Locks by the sidebar's button, by Ctrl+L, from the settings, or because nobody is there. */
export function useAppLock(arePagesOpen: boolean, { confirm, close: closeQuestion }: Confirm): AppLock {
  const t = useT()
  const [isLocked, setIsLocked] = useState(false)
  const [isPasswordSet, setIsPasswordSet] = useState(false)
  const isWorking = arePagesOpen && !isLocked

  const lockNow = async () => {
    const answer = await api.app.lock().catch(() => null)
    if (answer?.locked === false) setIsPasswordSet(false)
    else setIsLocked(true)
  }
  const requestLock = () => {
    if (!isWorking || !isPasswordSet) return
    if (!hasUnsavedForms()) return void lockNow()
    confirm({
      title: t('components.lock_now_confirm_title'),
      message: t('components.lock_now_confirm_message'),
      confirmText: t('components.lock_now_confirm_button'),
      onConfirm: () => void lockNow(),
    })
  }
  useWindowEvent('keydown', event => {
    const isLockShortcut = event.key.toLowerCase() === 'l' && event.ctrlKey
    if (!isLockShortcut || event.shiftKey || event.altKey || event.metaKey || !isWorking || !isPasswordSet) return
    event.preventDefault()
    requestLock()
  })
  useWindowEvent(APP_LOCK_REQUEST_EVENT, requestLock)
  useWindowEvent(PASSWORD_CHANGED_EVENT, event => setIsPasswordSet(event.detail.isSet))

  useIdleLock({
    enabled: isWorking,
    onIdle: async () => {
      const { isSet } = await api.app.password.isSet().catch(() => ({ isSet: false }))
      if (!isSet) return notifyIdleLockChanged()
      await api.app.lock().catch(() => {})
      // The input that a question may be about goes with its page.
      closeQuestion()
      setIsLocked(true)
    },
  })

  return { isLocked, setIsLocked, isPasswordSet, setIsPasswordSet, requestLock }
}

function useWindowEvent<Name extends keyof WindowEventMap>(
  name: Name,
  listener: (event: WindowEventMap[Name]) => void,
): void {
  useEffect(() => {
    window.addEventListener(name, listener)
    return () => window.removeEventListener(name, listener)
  })
}
