import { Suspense, startTransition, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { api } from '../api'
import { useT } from '../i18n'
import { RecurringPrompt } from '../kasa/recurring/RecurringPrompt'
import { useConfirm } from '../kit/useConfirm'
import { useCurrency } from '../utils/money'
import { APP_LOCK_REQUEST_EVENT, hasUnsavedForms, notifyIdleLockChanged, PASSWORD_CHANGED_EVENT } from '../windowEvents'
import { SetupWizard } from '../wizard/SetupWizard'
import { LockScreen } from './LockScreen'
import { PAGES, type PageKey } from './pages'
import { Sidebar } from './Sidebar'
import { useIdleLock } from './useIdleLock'

/** Decides what fills the window: the first-run wizard, the lock screen, or the pages. */
export function App() {
  const t = useT()
  // A new currency draws every amount again; nothing is mounted anew.
  useCurrency()
  const { confirm, close: closeQuestion, dialog } = useConfirm()
  const [isReady, setIsReady] = useState(false)
  const [isSetupComplete, setIsSetupComplete] = useState(true)
  const [isLocked, setIsLocked] = useState(false)
  const [isPasswordSet, setIsPasswordSet] = useState(false)
  const [page, setPage] = useState<PageKey>('dashboard')
  const [mountCount, setMountCount] = useState(0)

  useEffect(() => {
    const password = api.app.password.isSet().catch(() => ({ isSet: false }))
    const setup = api.app.setup.isCompleted().catch(() => true)
    void Promise.all([password, setup]).then(([{ isSet }, isCompleted]) => {
      setIsLocked(isSet)
      setIsPasswordSet(isSet)
      setIsSetupComplete(isCompleted !== false)
      setIsReady(true)
    })
  }, [])

  // A page starts at its top, wherever the one before it was read.
  const scroller = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (scroller.current) scroller.current.scrollTop = 0
  }, [mountCount])

  const isWorking = isReady && isSetupComplete && !isLocked

  const remountPage = () => setMountCount(count => count + 1)
  // The old page stays until the new one has arrived; a first visit would else show "Loading..." for a third of a second.
  const goToPage = (next: PageKey) =>
    startTransition(() => {
      setPage(next)
      remountPage()
    })
  const navigate = (next: PageKey) => {
    if (!hasUnsavedForms()) return goToPage(next)
    confirm({
      title: t('common.unsaved_title'),
      message: t('common.unsaved_message'),
      confirmText: t('common.unsaved_confirm'),
      onConfirm: () => goToPage(next),
    })
  }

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

  if (!isReady) return null
  if (!isSetupComplete) return <SetupWizard onComplete={() => setIsSetupComplete(true)} />
  if (isLocked) return <LockScreen onUnlock={() => setIsLocked(false)} />
  const Screen = PAGES[page].screen
  return (
    <>
      <div className="app">
        <Sidebar activePage={page} onNavigate={navigate} onLock={isPasswordSet ? requestLock : undefined} />
        <div className="main" ref={scroller}>
          <header className="head">
            <h1>{t(PAGES[page].title)}</h1>
          </header>
          <Suspense fallback={<p className="loading">{t('common.loading')}</p>}>
            <main className="page" key={mountCount}>
              <Screen />
            </main>
          </Suspense>
        </div>
      </div>
      {/* Whatever page lies behind the question shows figures from before. */}
      <RecurringPrompt onGenerated={remountPage} />
      {dialog}
    </>
  )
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
