import type { ReactNode } from 'react'
import { useT } from '../../i18n'
import { RecordBar } from '../../kit/RecordBar'
import { useConfirm } from '../../kit/useConfirm'
import type { RecordViews } from '../../kit/useRecordViews'
import { REMOVAL_BY_PREFIX, type TextPrefix } from './RecordList'

interface RecordHeaderProps {
  prefix: TextPrefix
  id: number
  title: string
  views: RecordViews
  /** After the user has confirmed it. */
  onDelete: () => void
  /** Further buttons. */
  children?: ReactNode
}

/** A detail's title with Edit, Delete and the way back. */
export function RecordHeader({ prefix, id, title, views, onDelete, children }: RecordHeaderProps) {
  const t = useT()
  const { confirm, leave, dialog } = useConfirm()
  const remove = () =>
    confirm({
      title: t(`turizm.${prefix}_detail_delete_title`),
      message: t(`turizm.${prefix}_detail_delete_message`),
      removes: { removal: REMOVAL_BY_PREFIX[prefix], ids: [id] },
      confirmText: t('common.delete'),
      onConfirm: onDelete,
    })
  return (
    <RecordBar title={title} onBack={views.showList}>
      <button type="button" className="btn" onClick={() => leave(() => views.showForm(id))}>
        {t('common.edit')}
      </button>
      <button type="button" className="btn danger" onClick={remove}>
        {t('common.delete')}
      </button>
      {children}
      {dialog}
    </RecordBar>
  )
}
