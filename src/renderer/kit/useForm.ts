import { type FormEvent, useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { TextKey } from '../i18n'
import { useNow } from '../utils/outdated'
import { useAction } from './useAction'
import { useFormDirty } from './useFormDirty'
import { useUnsavedChanges } from './useUnsavedChanges'

export type FieldErrors<Values> = { [Name in keyof Values]?: string }

export interface FormOptions<Values, Saved> {
  /**
   * Read when the form appears, and on a new day for its dates. A form that edits a record is drawn when the record is
   * there.
   */
  initial: Values
  /** One text for each field that can't be saved as it is. What a disabled field holds is not refused. */
  check?: (values: Values) => FieldErrors<Values>
  /** Asked once the checks are passed; the form is busy already. False stops the save: `() => ask({ message })`. */
  beforeSave?: (values: Values) => boolean | Promise<boolean>
  save: (values: Values) => Promise<Saved>
  onSaved?: (saved: Saved) => void
  failureText?: TextKey
  /** Whether leaving the page asks while something is unsaved; true unless told otherwise. */
  asksBeforeLeaving?: boolean
}

export interface FieldBinding<Value> {
  name: string
  value: Value
  onChange: (value: Value) => void
  error: string | undefined
  disabled: boolean
}

export interface FormState<Values> {
  values: Values
  /** Changes some values; their errors go away. */
  change: (values: Partial<Values>) => void
  /** Binds a field: `<TextField {...form.field('name')} label={…} />`. */
  field: <Name extends keyof Values & string>(name: Name) => FieldBinding<Values[Name]>
  /** Changes some values without making the form unsaved: defaults that arrive after it was drawn. */
  fill: (values: Partial<Values>) => void
  /** Takes new values as the saved state, such as an emptied form. */
  reset: (values: Values) => void
  submit: (event: FormEvent<HTMLFormElement>) => void
  isDirty: boolean
  isBusy: boolean
  /** Why the last save failed, or a refusal that no field on the screen shows. */
  error: string
  setError: (error: string) => void
}

/** A form as a group of fields sees it that knows only some of its values. */
export type FormPart<Values> = Pick<FormState<Values>, 'values' | 'change' | 'fill' | 'field' | 'isBusy'>

/** A form's values with everything around them: checks, saving, busy state, errors and the unsaved-changes guard. */
export function useForm<Values extends object, Saved>(options: FormOptions<Values, Saved>): FormState<Values> {
  const { initial, check, beforeSave, save, onSaved } = options
  const { failureText = 'common.save_error', asksBeforeLeaving = true } = options
  const [values, setValues] = useState(initial)
  const [errors, setErrors] = useState<FieldErrors<Values>>({})
  const { run, isBusy, error, setError } = useAction()
  const { isDirty, resetDirty, acceptValues } = useFormDirty(initial)
  const dirty = isDirty(values)
  useUnsavedChanges(dirty, asksBeforeLeaving)

  const change = (changes: Partial<Values>) => {
    setValues(before => ({ ...before, ...changes }))
    setErrors(before => {
      const after = { ...before }
      for (const name of Object.keys(changes)) delete after[name as keyof Values]
      return after
    })
  }

  const fill = (defaults: Partial<Values>) => {
    change(defaults)
    acceptValues(defaults)
  }

  // Left open over midnight, an untouched form starts with the new day. `initial` was made anew for this drawing.
  const { today } = useNow()
  useEffect(() => {
    const dates = Object.entries(initial).filter(
      ([name, value]) => value === today && values[name as keyof Values] !== today,
    )
    if (!dirty && dates.length > 0) fill(Object.fromEntries(dates) as Partial<Values>)
  }, [today])

  /** A save may have reset the form for the next entry meanwhile. */
  const savedState = useRef(initial)
  const reset = (next: Values) => {
    savedState.current = next
    setValues(next)
    setErrors({})
    resetDirty(next)
  }

  const submit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    // A form inside a dialog must not submit the form around it.
    event.stopPropagation()
    if (isBusy) return
    const form = event.currentTarget
    const refusals = Object.entries<string | undefined>(check?.(values) ?? {}).filter(
      ([name, text]) => text && !isDisabled(form, name),
    )
    // Drawn at once, so that the first refused field can take the focus.
    flushSync(() => setErrors(Object.fromEntries(refusals) as FieldErrors<Values>))
    if (refusals.length > 0) {
      const refused = form.querySelector<HTMLElement>('[aria-invalid="true"]')
      refused?.focus()
      setError(refused ? '' : refusals[0]![1]!)
      return
    }
    void run(async () => {
      if (beforeSave && !(await beforeSave(values))) return
      savedState.current = values
      const saved = await save(values)
      resetDirty(savedState.current)
      onSaved?.(saved)
    }, failureText)
  }

  return {
    values,
    change,
    fill,
    field: name => ({
      name,
      value: values[name],
      onChange: value => change({ [name]: value } as unknown as Partial<Values>),
      error: errors[name],
      disabled: isBusy,
    }),
    reset,
    submit,
    isDirty: dirty,
    isBusy,
    error,
    setError,
  }
}

/** Nobody could mend what such a field holds. */
function isDisabled(form: HTMLFormElement, name: string): boolean {
  return [...form.querySelectorAll('[name]:disabled')].some(control => control.getAttribute('name') === name)
}
