import { type ReactNode, useEffect, useRef } from 'react'
import { useT } from '../i18n'
import { MessageLine } from './MessageLine'
import { useConfirm } from './useConfirm'
import type { FormState } from './useForm'

export interface FormProps {
  // biome-ignore lint/suspicious/noExplicitAny: the form's frame doesn't care what it holds
  form: FormState<any>
  title?: string
  /** Lets controls that stand elsewhere belong to the form, so that Enter saves there too: `<input form={id}>`. */
  id?: string
  /** Without it there is no Cancel button. Unsaved input is asked about first. */
  onCancel?: () => void
  /** "Save" when absent. */
  submitLabel?: string
  /** "Cancel" when absent. */
  cancelLabel?: string
  /** Why the stored record couldn't be read. Saving would write empty fields over it, so there is no way to. */
  loadError?: string
  /** The form opens among other things on the page, which is scrolled to show all of it. */
  isInline?: boolean
  /** On a page the main button comes first; in a dialog it comes last, as in every question. */
  isInDialog?: boolean
  /** Further buttons, beside Cancel. */
  buttons?: ReactNode
  children: ReactNode
}

const FREE_FIELD = ['input', 'select', 'textarea'].map(tag => `${tag}:not(:disabled)`).join()

/**
 * The frame of every form: title, error line, fields in columns, Save and Cancel. The focus starts on the field with
 * `data-autofocus`, else on the first one.
 */
export function Form({ title, id, isInline, children, ...foot }: FormProps) {
  const { form, onCancel, loadError } = foot
  const element = useRef<HTMLFormElement>(null)

  // A form that can be cancelled has just taken the place of a list, and the focus went with that.
  const isOwnView = onCancel !== undefined
  useEffect(() => {
    const fields = [...(element.current?.querySelectorAll<HTMLElement>(FREE_FIELD) ?? [])]
    const start = fields.find(field => field.hasAttribute('data-autofocus')) ?? fields[0]
    if (isOwnView) start?.focus()
    if (isInline) element.current?.scrollIntoView?.({ block: 'nearest' })
  }, [isOwnView, isInline])

  return (
    <>
      {title && <h2>{title}</h2>}
      <form ref={element} id={id} className="form" noValidate onSubmit={form.submit}>
        <MessageLine error={loadError} />
        {children}
        <FormFoot {...foot} error={form.error} />
      </form>
    </>
  )
}

type FormFootProps = Omit<FormProps, 'title' | 'id' | 'isInline' | 'children'> & { error?: string }

/** Save and Cancel; alone only for a form with a layout of its own. */
export function FormFoot(props: FormFootProps) {
  const { form, onCancel, submitLabel, cancelLabel, loadError, isInDialog, buttons, error } = props
  const t = useT()
  const { leave, dialog } = useConfirm()
  const cancel = onCancel && (
    <button type="button" className="btn" disabled={form.isBusy} onClick={() => leave(onCancel, form.isDirty)}>
      {cancelLabel ?? t('common.cancel')}
    </button>
  )
  return (
    <div className="foot">
      <MessageLine error={error} />
      {isInDialog && buttons}
      {isInDialog && cancel}
      <button
        type="submit"
        className="btn primary"
        disabled={form.isBusy || Boolean(loadError)}
        aria-busy={form.isBusy}
      >
        {submitLabel ?? t('common.save')}
      </button>
      {!isInDialog && cancel}
      {!isInDialog && buttons}
      {dialog}
    </div>
  )
}

/** Fields that belong together, on a quiet ground under their own heading. */
export function FieldGroup({ title, children }: { title: string; children: ReactNode }) {
  return (
    <fieldset className="group">
      <legend>{title}</legend>
      {children}
    </fieldset>
  )
}
