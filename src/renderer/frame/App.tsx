import { Suspense, startTransition, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { api } from '../api'
import { useT } from '../i18n'
import { RecurringPrompt } from '../kasa/recurring/RecurringPrompt'
import { takeLostFocus } from '../kit/focus'
import { Loading } from '../kit/Loading'
import { useConfirm } from '../kit/useConfirm'
import { GlobalSearch } from '../rapor/search/GlobalSearch'
import { useCurrency } from '../utils/money'
import { outdateScreens, useNewDays } from '../utils/outdated'
import { SetupWizard } from '../wizard/SetupWizard'
import { LockScreen } from './LockScreen'
import { PAGES, type PageKey } from './pages'
import { Sidebar } from './Sidebar'
import { useAppLock } from './useAppLock'

/** Decides what fills the window: the first-run wizard, the lock screen, or the pages. */
export function App() {
  const t = useT()
  // A new currency draws every amount again; nothing is mounted anew.
  useCurrency()
  useNewDays()
  const question = useConfirm()
  const [isReady, setIsReady] = useState(false)
  const [isSetupComplete, setIsSetupComplete] = useState(true)
  const arePagesOpen = isReady && isSetupComplete
  const { isLocked, setIsLocked, isPasswordSet, setIsPasswordSet, requestLock } = useAppLock(arePagesOpen, question)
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
  }, [setIsLocked, setIsPasswordSet])

  // A page starts at its top, wherever the one before it was read.
  const scroller = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (scroller.current) scroller.current.scrollTop = 0
  }, [mountCount])

  // The wizard, the lock screen and a page that is mounted anew take the focus with them; the keyboard goes on from here.
  const heading = useRef<HTMLHeadingElement>(null)
  useEffect(() => takeLostFocus(heading.current), [arePagesOpen, isLocked, mountCount])

  // The old page stays until the new one has arrived; a first visit would else show "Loading..." for a third of a second.
  const goToPage = (next: PageKey) =>
    startTransition(() => {
      setPage(next)
      setMountCount(count => count + 1)
    })
  const handleNavigate = (next: PageKey) => question.leave(() => goToPage(next))

  if (!isReady) return null
  if (!isSetupComplete) return <SetupWizard onComplete={() => setIsSetupComplete(true)} />
  if (isLocked) return <LockScreen onUnlock={() => setIsLocked(false)} />
  const Screen = PAGES[page].screen
  return (
    <>
      <div className="app">
        <Sidebar
          activePage={page}
          onNavigate={handleNavigate}
          onLock={isPasswordSet ? requestLock : undefined}
          pageHeading={heading}
        />
        <div className="main" ref={scroller}>
          <header className="head">
            <h1 ref={heading} tabIndex={-1}>
              {t(PAGES[page].title)}
            </h1>
          </header>
          <Suspense fallback={<Loading />}>
            <main className="page" key={mountCount}>
              <Screen />
            </main>
          </Suspense>
        </div>
      </div>
      {/* Whatever page lies behind the question shows figures from before. */}
      <RecurringPrompt onGenerated={outdateScreens} />
      <GlobalSearch onNavigate={handleNavigate} />
      {question.dialog}
    </>
  )
}
