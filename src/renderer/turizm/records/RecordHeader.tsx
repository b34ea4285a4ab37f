import type { ReactNode } from 'react'
import { useT } from '../../i18n'
import { ResumeButton } from '../../kit/ResumeButton'
import { useConfirm } from '../../kit/useConfirm'
import type { TextPrefix } from './RecordList'
import type { RecordViews } from './useRecordViews'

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
      confirmText: t('common.delete'),
      onConfirm: onDelete,
    })
  return (
    <div className="bar record">
      <h2 title={title}>{title}</h2>
      <div className="push">
        <button type="button" className="btn" onClick={() => leave(() => views.showForm(id))}>
          {t('common.edit')}
        </button>
        <button type="button" className="btn danger" onClick={remove}>
          {t('common.delete')}
        </button>
        {children}
        <ResumeButton label={t('common.back_to_list')} onClick={() => leave(views.showList)} />
      </div>
      {dialog}
    </div>
  )
}
