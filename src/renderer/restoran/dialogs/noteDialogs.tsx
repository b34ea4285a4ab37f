import type { KeyboardEvent } from 'react'
import type { TabItem } from '../../../shared/api/restoran'
import {
  MAX_GUEST_COUNT,
  MAX_ITEM_NOTE_LENGTH,
  MAX_REASON_LENGTH,
  MAX_TAB_NOTE_LENGTH,
  MIN_GUEST_COUNT,
} from '../../../shared/api/restoran/tabs'
import { api } from '../../api'
import { useT } from '../../i18n'
import { wholeNumberError } from '../../kit/checks'
import { TextAreaField, WholeNumberField } from '../../kit/fields'
import { parseWholeNumber } from '../../utils/parseNumber'
import { QuickNoteChips } from '../QuickNoteChips'
import { useEditor } from '../tab/editor'
import { RestoranDialog } from './RestoranDialog'
import { useDialogForm } from './useDialogForm'

interface ReasonDialogProps {
  title: string
  message: string
  /** "Reason (optional)" when absent. */
  label?: string
  confirmText: string
  onConfirm: (reason: string | undefined) => Promise<unknown>
}

/** A confirmation with room for a reason. */
export function ReasonDialog({ title, message, label, confirmText, onConfirm }: ReasonDialogProps) {
  const t = useT()
  const form = useDialogForm({ initial: { reason: '' }, save: ({ reason }) => onConfirm(reason.trim() || undefined) })
  return (
    <RestoranDialog title={title} form={form} confirmText={confirmText}>
      <p className="wide">{message}</p>
      <TextAreaField
        {...form.field('reason')}
        label={label ?? t('restoran.void_reason_label')}
        maxLength={MAX_REASON_LENGTH}
        onKeyDown={submitOnEnter}
        isWide
      />
    </RestoranDialog>
  )
}

export function ItemNoteDialog({ line, quickNotes }: { line: TabItem; quickNotes: readonly string[] }) {
  const t = useT()
  const { action, show } = useEditor()
  const form = useDialogForm({
    initial: { note: line.item_note ?? '' },
    save: async ({ note }) => {
      const tab = await api.restoran.lines.setNote(line.id, note.trim() || null)
      show(tab)
      if (tab.note_resend_warning) action.setMessage(t('restoran.note_resend_warning'))
    },
  })
  const note = form.field('note')
  return (
    <RestoranDialog
      title={t('restoran.note_item_title', { name: line.product_name })}
      form={form}
      confirmText={t('restoran.note_save')}
    >
      <TextAreaField {...note} label={t('restoran.note_item_label')} maxLength={MAX_ITEM_NOTE_LENGTH} isWide />
      <QuickNoteChips labels={quickNotes} note={note.value} onChange={note.onChange} />
    </RestoranDialog>
  )
}

export function TabInfoDialog() {
  const t = useT()
  const { tab, show } = useEditor()
  const form = useDialogForm({
    initial: { guests: String(tab.guest_count ?? ''), notes: tab.notes ?? '' },
    check: ({ guests }) => ({
      guests: wholeNumberError(guests, {
        min: MIN_GUEST_COUNT,
        max: MAX_GUEST_COUNT,
        message: t('restoran.guest_count_invalid'),
      }),
    }),
    save: ({ guests, notes }) =>
      api.restoran.tabs
        .setInfo(tab.id, { notes: notes.trim() || null, guest_count: parseWholeNumber(guests) })
        .then(show),
  })
  return (
    <RestoranDialog title={t('restoran.guest_dialog_title')} form={form} confirmText={t('restoran.guest_save')}>
      <WholeNumberField
        {...form.field('guests')}
        label={t('restoran.guest_count_label')}
        maxLength={String(MAX_GUEST_COUNT).length}
      />
      <TextAreaField
        {...form.field('notes')}
        label={t('restoran.note_tab_label')}
        maxLength={MAX_TAB_NOTE_LENGTH}
        isWide
      />
    </RestoranDialog>
  )
}

function submitOnEnter(event: KeyboardEvent<HTMLTextAreaElement>): void {
  if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return
  event.preventDefault()
  // The Enter that opened the dialog may still be held down.
  if (!event.repeat) event.currentTarget.form!.requestSubmit()
}
