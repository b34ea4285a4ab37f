import { MAX_ITEM_NOTE_LENGTH } from '../../shared/api/restoran/tabs'

interface QuickNoteChipsProps {
  labels: readonly string[]
  note: string
  onChange: (note: string) => void
}

/** Each chip adds its label to an item's note. */
export function QuickNoteChips({ labels, note, onChange }: QuickNoteChipsProps) {
  if (labels.length === 0) return null
  return (
    <div className="chips wide">
      {labels.map(label => (
        <button
          key={label}
          type="button"
          className="chip"
          onClick={() => onChange(appendQuickNote(note, label, MAX_ITEM_NOTE_LENGTH))}
        >
          {label}
        </button>
      ))}
    </div>
  )
}

/** A label is added once, and only while the whole of it fits. */
export function appendQuickNote(note: string, label: string, maxLength: number): string {
  const text = note.trim()
  if (!label) return text
  if (!text) return label.slice(0, maxLength)
  if (text.split(',').some(piece => piece.trim() === label)) return text
  const joined = `${text}, ${label}`
  return joined.length > maxLength ? text : joined
}
