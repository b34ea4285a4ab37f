import { Fragment, type RefObject, useId } from 'react'
import { useT } from '../i18n'
import { UnprintedSlips } from '../restoran/print/UnprintedSlips'
import { NavIcon } from './NavIcon'
import { groupNavPages, PAGE_KEYS, PAGES, type PageKey } from './pages'

interface SidebarProps {
  activePage: PageKey
  onNavigate: (page: PageKey) => void
  /** Given only while a password is set. */
  onLock?: () => void
  pageHeading: RefObject<HTMLElement | null>
}

const SYSTEM_PAGES = PAGE_KEYS.filter(key => PAGES[key].group === 'system')
const SCROLLING_GROUPS = groupNavPages(PAGE_KEYS.filter(key => PAGES[key].group !== 'system'))

export function Sidebar({ activePage, onNavigate, onLock, pageHeading }: SidebarProps) {
  const t = useT()
  const titleId = useId()
  const entry = (key: PageKey) => (
    <button
      key={key}
      type="button"
      aria-current={key === activePage ? 'page' : undefined}
      onClick={() => onNavigate(key)}
    >
      <NavIcon name={key} />
      {t(PAGES[key].label)}
    </button>
  )
  return (
    <nav className="side" aria-labelledby={titleId}>
      <h2 id={titleId} className="side-title">
        {t('components.sidebar_title')}
      </h2>
      <div className="side-list scroll">
        {SCROLLING_GROUPS.map((group, index) => (
          <Fragment key={group[0]}>
            {index > 0 && <hr />}
            {group.map(entry)}
          </Fragment>
        ))}
      </div>
      <UnprintedSlips focusAfter={pageHeading} />
      <div className="side-list">
        <hr />
        {SYSTEM_PAGES.map(entry)}
        {onLock && (
          <button type="button" title={t('components.lock_now')} onClick={onLock}>
            <NavIcon name="lock" />
            {t('components.lock_now')}
          </button>
        )}
      </div>
    </nav>
  )
}
