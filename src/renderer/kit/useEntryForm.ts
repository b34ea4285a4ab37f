import { type RefObject, useRef, useState } from 'react'
import { t } from '../i18n'
import { userErrorMessage } from '../utils/userErrorMessage'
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
 * first digits would be lost, or the whole entry if its Enter came too soon. So entries wait for each other, not the user.
 * A refusal brings the values back.
 */
export function useEntryForm<Values extends object, Saved>(
  options: EntryFormOptions<Values, Saved>,
): EntryFormState<Values> {
  const { start, amount, save, onSaved, failureText = 'common.save_error' } = options
  const kindField = useRef<HTMLSelectElement>(null)
  const amountField = useRef<HTMLInputElement>(null)
  const lastEntry = useRef(Promise.resolve())
  const [waiting, setWaiting] = useState(0)
  const form: FormState<Values> = useForm({
    ...options,
    onSaved: undefined,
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
      setWaiting(count => count + 1)
      lastEntry.current = lastEntry.current
        .then(() => save(values))
        .then(onSaved)
        .catch(failure => {
          // Whoever types on, without a look, would add to the amount that comes back.
          kindField.current?.focus()
          form.change(values)
          form.setError(userErrorMessage(failure, t(failureText)))
        })
        .finally(() => setWaiting(count => count - 1))
    },
    asksBeforeLeaving: false,
  })
  useUnsavedChanges(waiting > 0 || form.values[amount] !== '')
  return { ...form, field: name => ({ ...form.field(name), disabled: false }), kindField, amountField }
}
