import { useEffect, useRef } from 'react'
import { useT } from '../../i18n'
import { takeLostFocus } from '../../kit/focus'
import { StatusBadge } from '../../kit/StatusBadge'
import { TabInfoDialog } from '../dialogs/noteDialogs'
import { ReceiptButtons } from '../print/ReceiptButtons'
import { useEditor } from './editor'
import { TabActionsMenu } from './TabActionsMenu'

export function TabHeader() {
  const t = useT()
  const { tab, openDialog, leave } = useEditor()
  const isOpen = tab.status === 'open'
  const title = t('restoran.tab_title', { table: tab.table_no })

  // Closing a tab takes away the button that had the focus; the way on leads back to the tables.
  const back = useRef<HTMLButtonElement>(null)
  useEffect(() => takeLostFocus(back.current), [isOpen])

  return (
    <div className="bar record">
      <button ref={back} type="button" className="btn" onClick={leave}>
        {t('restoran.back_to_tables')}
      </button>
      <h2 title={title}>{title}</h2>
      {tab.guest_count ? <StatusBadge>{t('restoran.guest_badge', { count: tab.guest_count })}</StatusBadge> : null}
      {isOpen && (
        <button type="button" className="btn quiet" onClick={() => openDialog(<TabInfoDialog />)}>
          {t('restoran.guest_edit_action')}
        </button>
      )}
      <div className="push">
        <ReceiptButtons />
        {isOpen && <TabActionsMenu />}
      </div>
    </div>
  )
}
