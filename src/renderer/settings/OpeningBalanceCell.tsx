import { type KeyboardEvent, useState } from 'react'
import { useT } from '../i18n'
import { useFocusAfter } from '../kit/focus'
import { MoneyInput } from '../kit/inputs'
import { formatCurrency } from '../utils/money'

interface OpeningBalanceCellProps {
  openingKurus: number
  isEdited: boolean
  onEdit: () => void
  onCancel: () => void
  onSave: (text: string) => void
}

/** An amount that a click on "Edit" turns into a field, right in its row. */
export function OpeningBalanceCell({ openingKurus, isEdited, onEdit, onCancel, onSave }: OpeningBalanceCellProps) {
  const t = useT()

  // Back to where the editing began, not to the button that now stands in the place of "Save" or "Cancel".
  const editButton = useFocusAfter(isEdited)
  if (isEdited)
    return <OpeningBalanceEditor startText={plainAmount(openingKurus)} onCancel={onCancel} onSave={onSave} />
  return (
    <>
      {formatCurrency(openingKurus)}{' '}
      <button ref={editButton} type="button" className="btn" onClick={onEdit}>
        {t('ayarlar.btn_edit_opening')}
      </button>
    </>
  )
}

interface OpeningBalanceEditorProps extends Pick<OpeningBalanceCellProps, 'onCancel' | 'onSave'> {
  startText: string
}

function OpeningBalanceEditor({ startText, onCancel, onSave }: OpeningBalanceEditorProps) {
  const t = useT()
  const [text, setText] = useState(startText)
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Enter') onSave(text)
    if (event.key === 'Escape') onCancel()
  }
  return (
    <>
      <MoneyInput
        aria-label={t('ayarlar.col_opening')}
        autoFocus
        style={{ width: 80 }}
        value={text}
        onChange={setText}
        onKeyDown={onKeyDown}
      />{' '}
      <button type="button" className="btn primary small" onClick={() => onSave(text)}>
        {t('ayarlar.btn_save')}
      </button>{' '}
      <button type="button" className="btn" onClick={onCancel}>
        {t('ayarlar.btn_cancel')}
      </button>
    </>
  )
}

/** Without grouping, so that every language reads it the same way; nothing for zero. */
function plainAmount(kurus: number): string {
  return kurus === 0 ? '' : String(kurus / 100).replace('.', ',')
}
