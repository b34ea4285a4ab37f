import type { WebTextKey } from '../../shared/api/lan/protocol'
import {
  MAX_CANCEL_REASON_LENGTH,
  MAX_ITEM_NOTE_LENGTH,
  MAX_QUANTITY_MILLIUNIT,
  type WaiterLine,
  type WaiterMenuItem,
} from '../../shared/api/lan/waiter'
import { type Child, el, textField } from '../common/dom'
import { openSheet, type Sheet } from '../common/sheet'
import { t } from '../common/texts'
import { addItem, openTable, releaseTable, requestCancel, saveNote } from './actions'
import { money, state, type TabName } from './state'

const MAX_UNITS = MAX_QUANTITY_MILLIUNIT / 1000

export function confirmOpen(table: string): void {
  ask(t('waiter_open_question', { table }), 'waiter_open', sheet => {
    sheet.close()
    openTable(table)
  })
}

export function confirmRelease(tab: TabName): void {
  ask(t('waiter_release_question', { table: tab.table_no }), 'waiter_release', sheet => {
    sheet.close()
    releaseTable(tab)
  })
}

export function editNote(tab: TabName, line: WaiterLine): void {
  // Noted at the desk, it may have several lines; this field has one.
  const note = noteInput((line.item_note ?? '').replace(/\s*\n\s*/g, ', '))
  const save = (sheet: Sheet) => {
    sheet.close()
    saveNote(tab, line, note.value.trim())
  }
  ask(line.name, 'waiter_note_save', save, { content: [note, quickNotes(note)], focus: note })
}

export function cancelRequestSheet(tab: TabName, line: WaiterLine): void {
  const reason = textField(t('waiter_cancel_reason_placeholder'), { maxLength: MAX_CANCEL_REASON_LENGTH })
  const send = (sheet: Sheet) => {
    if (!reason.value.trim()) return reason.focus()
    sheet.close()
    requestCancel(tab, line, reason.value.trim())
  }
  const title = t('waiter_cancel_request_title', { name: line.name })
  ask(title, 'waiter_cancel_request_send', send, { content: [reason], focus: reason })
}

/** It stays open after a failure, so that the next tap repeats the same order. */
export function pickItem(tab: TabName, item: WaiterMenuItem): void {
  let units = 1
  const count = el('b', { role: 'status' }, String(units))
  const stepButton = (sign: string, step: number) => {
    const onclick = () => {
      units = Math.min(MAX_UNITS, Math.max(1, units + step))
      count.textContent = String(units)
    }
    return el('button.btn.icon', { type: 'button', onclick }, sign)
  }
  const price = el('span.muted.sum', {}, money(item.price_kurus))
  const stepper = el('p.stepper', {}, stepButton('−', -1), count, stepButton('+', 1), price)
  const note = noteInput('')
  const add = async (sheet: Sheet) => {
    if (await addItem(tab, item, units, note.value.trim())) sheet.close()
  }
  ask(item.name, 'waiter_add', add, { content: [stepper, note, quickNotes(note)] })
}

function ask(
  title: string,
  confirmLabel: WebTextKey,
  confirm: (sheet: Sheet) => void | Promise<void>,
  fields: { content?: Child[]; focus?: HTMLElement } = {},
): void {
  const confirmButton = el('button.btn.primary', { type: 'submit' }, t(confirmLabel))
  const sheet = openSheet({ title, cancelLabel: t('waiter_cancel'), confirmButton, ...fields })
  confirmButton.onclick = async event => {
    event.preventDefault()
    confirmButton.disabled = true
    await confirm(sheet)
    confirmButton.disabled = false
  }
}

function noteInput(value: string): HTMLInputElement {
  return textField(t('waiter_note_placeholder'), { maxLength: MAX_ITEM_NOTE_LENGTH, value })
}

function quickNotes(note: HTMLInputElement): Child {
  const chips = (state.menu?.quick_notes ?? []).map(label => {
    const onclick = () => {
      const typed = note.value.trim()
      note.value = (typed ? `${typed}, ${label}` : label).slice(0, MAX_ITEM_NOTE_LENGTH)
    }
    return el('button.chip', { type: 'button', onclick }, label)
  })
  return chips.length > 0 && el('div.bar', {}, ...chips)
}
