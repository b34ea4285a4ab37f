import { type RefObject, useEffect, useRef, useState } from 'react'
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
 * One that is refused comes back as soon as nothing else is typed there.
 */
export function useEntryForm<Values extends object, Saved>(
  options: EntryFormOptions<Values, Saved>,
): EntryFormState<Values> {
  const { start, amount, save, onSaved, failureText = 'common.save_error' } = options
  const kindField = useRef<HTMLSelectElement>(null)
  const amountField = useRef<HTMLInputElement>(null)
  const lastEntry = useRef(Promise.resolve())
  const [waiting, setWaiting] = useState(0)
  const [refused, setRefused] = useState<readonly { values: Values; error: string }[]>([])

  const form: FormState<Values> = useForm({
    ...options,
    onSaved: undefined,
    initial: start(),
    save: async values => {
      const next = start()
      form.reset(next)
      // Entries of one kind need no mouse, but the next amount must not become another kind, or another day's, unseen.
      const isOfItsKind = Object.entries(next).every(
        ([name, value]) => value.length === 0 || value === values[name as keyof Values],
      )
      const field = isOfItsKind ? amountField : kindField
      field.current!.focus({ preventScroll: true })
      setWaiting(count => count + 1)
      lastEntry.current = lastEntry.current
        .then(() => save(values))
        .then(onSaved)
        .catch(failure => {
          const error = userErrorMessage(failure, t(failureText))
          form.setError(error)
          setRefused(others => [...others, { values, error }])
        })
        .finally(() => setWaiting(count => count - 1))
    },
    asksBeforeLeaving: false,
  })

  useEffect(() => {
    const [first, ...others] = refused
    if (!first || form.isDirty) return
    setRefused(others)
    form.change(first.values)
    form.setError(first.error)
    // Whoever types on, without a look, would type over its amount.
    if (document.activeElement === amountField.current) kindField.current!.focus()
  }, [refused, form.isDirty])

  useUnsavedChanges(waiting > 0 || refused.length > 0 || form.values[amount] !== '')
  return { ...form, field: name => ({ ...form.field(name), disabled: false }), kindField, amountField }
}
