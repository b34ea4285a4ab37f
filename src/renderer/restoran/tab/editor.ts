import { createContext, type ReactNode, useContext, useRef, useState } from 'react'
import type { OpenTabDetail, TabAfterSale, TabItem } from '../../../shared/api/restoran'
import { api } from '../../api'
import { type TextKey, t } from '../../i18n'
import { type ActionState, useAction } from '../../kit/useAction'
import { usePolledRequest } from '../../kit/usePolledRequest'
import { useUnsavedChanges } from '../../kit/useUnsavedChanges'
import { userErrorMessage } from '../../utils/userErrorMessage'

const POLL_MS = 5_000

/** What the parts of the editor share. It keeps no money of its own: every change is answered with the whole tab. */
interface Editor {
  tab: OpenTabDetail
  /** False when the tab on the screen came with a load or a poll. */
  isOwnAnswer: boolean
  /** Shows the tab that a request answered. */
  show: (tab: OpenTabDetail) => void
  reload: () => void
  /** The editor's error and message lines, and what must not overlap with anything else. */
  action: ActionState
  /** Sends a request and shows the tab that it answers. It waits for nothing: five quick taps are five lines. */
  change: (request: () => Promise<OpenTabDetail>, fallback?: TextKey) => Promise<boolean>
  /** The same as one of `action`'s, for a button that is disabled while that is busy. */
  changeOnce: (request: () => Promise<OpenTabDetail>) => Promise<boolean>
  /** By line id, until they are sent or dropped; a poll leaves them alone. */
  typedQuantities: Readonly<Record<number, string | undefined>>
  typeQuantity: (lineId: number, text: string | undefined) => void
  dropTypedQuantities: () => void
  /** The answer to the last payment that made a sale here. */
  lastSale: TabAfterSale | undefined
  showSale: (tab: TabAfterSale) => void
  dialog: ReactNode
  openDialog: (dialog: ReactNode) => void
  closeDialog: () => void
  /** Returns to the tables. */
  leave: () => void
}

export const EditorContext = createContext<Editor | null>(null)

export function useEditor(): Editor {
  return useContext(EditorContext)!
}

/** `editor` is there once the tab is. */
export function useEditorState(
  tabId: number,
  onBack: (table?: string) => void,
): { editor?: Editor; loadError: string } {
  const action = useAction()
  const loaded = usePolledRequest(fetchTab, [tabId], 'restoran.load_error', { everyMs: POLL_MS, isBusy: action.isBusy })
  const [typedQuantities, setTypedQuantities] = useState<Editor['typedQuantities']>({})
  // Whatever took the focus from its field would send it.
  useUnsavedChanges(
    Object.values(typedQuantities).some(text => text !== undefined),
    false,
  )
  const [lastSale, setLastSale] = useState<TabAfterSale>()
  const [dialog, setDialog] = useState<ReactNode>(null)
  const ownAnswer = useRef<OpenTabDetail>(null)

  const { data: tab, error: loadError } = loaded
  if (!tab) return { loadError }

  const show = (answer: OpenTabDetail) => {
    ownAnswer.current = answer
    loaded.setData(answer)
  }
  const editor: Editor = {
    tab,
    isOwnAnswer: tab === ownAnswer.current,
    show,
    reload: loaded.reload,
    action,
    change: async (request, fallback) => {
      action.clear()
      try {
        show(await request())
        return true
      } catch (failure) {
        action.setError(failureText(failure, fallback))
        return false
      }
    },
    changeOnce: request => action.run(() => request().then(show), 'restoran.action_error'),
    typedQuantities,
    typeQuantity: (lineId, text) => setTypedQuantities(before => ({ ...before, [lineId]: text })),
    dropTypedQuantities: () => setTypedQuantities({}),
    lastSale,
    showSale: answer => {
      show(answer)
      setLastSale(answer)
    },
    dialog,
    openDialog: next => {
      action.clear()
      setDialog(next)
    },
    closeDialog: () => setDialog(null),
    leave: () => onBack(tab.table_no),
  }
  return { editor, loadError }
}

export async function fetchTab(tabId: number): Promise<OpenTabDetail> {
  const tab = await api.restoran.tabs.get(tabId)
  if (!tab) throw new Error(t('restoran.err_tab_not_found'))
  return tab
}

export function unpaidLines(tab: OpenTabDetail): TabItem[] {
  return tab.items.filter(line => !line.is_paid)
}

export function failureText(failure: unknown, fallback: TextKey = 'restoran.action_error'): string {
  return userErrorMessage(failure, t(fallback))
}
