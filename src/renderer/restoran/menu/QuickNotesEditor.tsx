import { type FormEvent, useRef, useState } from 'react'
import { MAX_QUICK_NOTE_LENGTH, MAX_QUICK_NOTES } from '../../../shared/api/restoran/tabs'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { TextField } from '../../kit/fields'
import { MessageLine } from '../../kit/MessageLine'
import { useAction } from '../../kit/useAction'
import { useRequest } from '../../kit/useRequest'

export function QuickNotesEditor() {
  const t = useT()
  const stored = useRequest(api.restoran.quickNotes.get, [], 'restoran.quicknote_load_error')
  const action = useAction()
  const [typed, setTyped] = useState('')
  const input = useRef<HTMLInputElement>(null)
  const labels = stored.data
  // Every save sends the whole list, so adding to one that couldn't be read would wipe it.
  const canAdd = labels !== undefined && labels.length < MAX_QUICK_NOTES && typed.trim() !== ''

  const save = (next: string[]) => {
    input.current?.focus()
    return action.run(() => api.restoran.quickNotes.set(next).then(stored.setData), 'restoran.action_error')
  }
  const add = async (event: FormEvent) => {
    event.preventDefault()
    if (canAdd && (await save([...labels, typed.trim()]))) setTyped('')
  }

  return (
    <Block
      title={t('restoran.quicknote_title')}
      aside={<span className="hint">{t('restoran.quicknote_hint', { max: MAX_QUICK_NOTES })}</span>}
    >
      <MessageLine error={action.error || stored.error} />
      <div className="bar quick-notes">
        <form className="bar" onSubmit={add}>
          <TextField
            ref={input}
            label={t('restoran.quicknote_input_label')}
            maxLength={MAX_QUICK_NOTE_LENGTH}
            value={typed}
            onChange={setTyped}
          />
          <button type="submit" className="btn" disabled={!canAdd}>
            {t('restoran.quicknote_add')}
          </button>
        </form>
        {labels?.length === 0 && <p className="hint">{t('restoran.quicknote_empty')}</p>}
        {labels?.map(label => (
          <span key={label} className="chip">
            {label}
            <button
              type="button"
              className="btn quiet icon small"
              aria-label={t('restoran.quicknote_remove', { label })}
              onClick={() => save(labels.filter(other => other !== label))}
            >
              ×
            </button>
          </span>
        ))}
      </div>
    </Block>
  )
}
