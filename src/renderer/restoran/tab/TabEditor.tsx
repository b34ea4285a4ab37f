import { useEffect } from 'react'
import type { OpenTabDetail } from '../../../shared/api/restoran'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Loading } from '../../kit/Loading'
import { MessageLine } from '../../kit/MessageLine'
import { useLatest } from '../../kit/useLatest'
import { useRequest } from '../../kit/useRequest'
import { PayButtons } from '../pay/PayButtons'
import { Deposits } from './Deposits'
import { EditorContext, useEditorState } from './editor'
import { MenuItemPicker } from './MenuItemPicker'
import { SendToKitchen } from './SendToKitchen'
import { StockWarnings } from './StockWarnings'
import { TabHeader } from './TabHeader'
import { TabLines } from './TabLines'
import { TabSums } from './TabSums'

interface TabEditorProps {
  tabId: number
  /** Gets the name of the tab's table, once that is known. */
  onBack: (table?: string) => void
}

/** The cashier's main screen: the menu on the left, the bill on the right. A tab that has ended can only be read. */
export function TabEditor({ tabId, onBack }: TabEditorProps) {
  const t = useT()
  const { editor, loadError } = useEditorState(tabId, onBack)
  const categories = useRequest(api.restoran.menu.categories.list, [], 'restoran.load_error')
  const items = useRequest(api.restoran.menu.items.list, [{ is_active: true }], 'restoran.load_error')
  const quickNotes = useRequest(api.restoran.quickNotes.get, [], 'restoran.load_error')
  useDiscardWhenLeftEmpty(editor?.tab)

  if (!editor || categories.isLoading || items.isLoading) {
    return (
      <div className="till">
        <div className="bar record">
          <button type="button" className="btn" onClick={() => onBack()}>
            {t('restoran.back_to_tables')}
          </button>
        </div>
        {loadError ? <MessageLine error={loadError} /> : <Loading />}
      </div>
    )
  }

  const { tab, action, lastSale } = editor
  const isOpen = tab.status === 'open'
  const hasEndedElsewhere = !isOpen && lastSale?.status !== 'closed'
  const labels = quickNotes.data ?? []
  return (
    <EditorContext value={editor}>
      <div className="till fit">
        <TabHeader />
        {isOpen && <MenuItemPicker categories={categories.data ?? []} items={items.data ?? []} quickNotes={labels} />}
        <section className="bill">
          <header>
            <div>
              <h3>{t('restoran.tab_items_title')}</h3>
              {tab.notes && (
                <p className="remark" title={tab.notes}>
                  {t('restoran.note_receipt_tab', { note: tab.notes })}
                </p>
              )}
            </div>
            {isOpen && <SendToKitchen />}
          </header>
          <TabLines quickNotes={labels} />
          {/* Whatever is told late, as by the printer, moves no line under the hand. */}
          <StockWarnings warnings={lastSale?.stock_warnings ?? []} />
          <MessageLine
            error={categories.error || items.error || quickNotes.error}
            warning={hasEndedElsewhere ? t('restoran.err_tab_not_open') : ''}
          />
          <MessageLine error={action.error || loadError} message={action.message} />
          {tab.payments.length > 0 && <Deposits />}
          <footer>
            <TabSums tab={tab} />
            {isOpen && <PayButtons />}
          </footer>
        </section>
      </div>
      {isOpen && editor.dialog}
    </EditorContext>
  )
}

/**
 * A table opened by mistake is free again, whichever way the editor is left. The core takes requests in their order, so
 * the grid that follows no longer sees the tab; one with a note or guests it keeps.
 */
function useDiscardWhenLeftEmpty(shown: OpenTabDetail | undefined): void {
  const latest = useLatest(shown)
  useEffect(
    () => () => {
      const tab = latest.current
      if (tab?.status === 'open' && tab.items.length === 0) api.restoran.tabs.discardEmpty(tab.id).catch(() => {})
    },
    [latest],
  )
}
