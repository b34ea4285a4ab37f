import { type RefObject, useRef } from 'react'
import { type FormOptions, type FormState, useForm } from './useForm'
import { useUnsavedChanges } from './useUnsavedChanges'

interface EntryFormOptions<Values, Saved> extends Omit<FormOptions<Values, Saved>, 'initial' | 'asksBeforeLeaving'> {
  /** The values that each entry starts with. */
  start: () => Values
  /** Leaving asks first while this one is typed; another kind or date alone is nothing that could be lost. */
  amount: keyof Values
}

/** With the refs of two of its fields. */
export interface EntryFormState<Values> extends FormState<Values> {
  kindField: RefObject<HTMLSelectElement | null>
  amountField: RefObject<HTMLInputElement | null>
}

/**
 * A form that stays open for the next entry. It is emptied at once: a quick hand types on while this one is saved, and its
 * first digits would be lost. A refusal brings the values back.
 */
export function useEntryForm<Values extends object, Saved>(
  options: EntryFormOptions<Values, Saved>,
): EntryFormState<Values> {
  const { start, amount, save } = options
  const kindField = useRef<HTMLSelectElement>(null)
  const amountField = useRef<HTMLInputElement>(null)
  const form: FormState<Values> = useForm({
    ...options,
    initial: start(),
    save: async values => {
      const next = start()
      form.reset(next)
      // Entries of one kind need no mouse, but the next amount must not become another kind, or another day's, unseen.
      const isOfItsKind = Object.entries(next).every(
        ([name, value]) => !value || value === values[name as keyof Values],
      )
      const field = isOfItsKind ? amountField : kindField
      field.current!.focus({ preventScroll: true })
      try {
        return await save(values)
      } catch (failure) {
        form.change(values)
        throw failure
      }
    },
    asksBeforeLeaving: false,
  })
  useUnsavedChanges(form.isBusy || form.values[amount] !== '')
  return { ...form, field: name => ({ ...form.field(name), disabled: false }), kindField, amountField }
}
