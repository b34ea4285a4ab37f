import { Children, type CSSProperties, cloneElement, type ReactElement, type ReactNode, useId } from 'react'
import { HelpTip } from './HelpTip'

export interface FormFieldProps {
  label: string
  required?: boolean
  error?: string
  /** A longer explanation behind a "?". */
  help?: string
  /** A short explanation that always shows. */
  hint?: string
  /** The field takes the whole row of the form. */
  isWide?: boolean
  className?: string
  style?: CSSProperties
}

/** A label over one control, with its error and hint. The first child is the control; others follow it as they are. */
export function FormField(props: FormFieldProps & { children: ReactNode }) {
  const { label, required, error, help, hint, isWide, className = '', style } = props
  const id = useId()
  const labelId = `${id}-label`
  const errorId = `${id}-error`
  const hintId = `${id}-hint`
  const [control, ...others] = Children.toArray(props.children) as [
    ReactElement<Record<string, unknown>>,
    ...ReactNode[],
  ]
  const describedBy = [error && errorId, hint && hintId].filter(Boolean).join(' ') || undefined
  return (
    <div className={['field', isWide && 'wide', className].filter(Boolean).join(' ')} style={style}>
      <label htmlFor={id}>
        <span id={labelId}>{label}</span>
        {required && <span aria-hidden="true"> *</span>}
        <HelpTip text={help} />
      </label>
      {cloneElement(control, {
        id,
        // The explanation stands inside the label, but is no part of the field's name.
        'aria-labelledby': help ? labelId : undefined,
        'aria-required': required || undefined,
        'aria-invalid': error ? true : undefined,
        'aria-describedby': describedBy,
      })}
      {error && (
        <p className="error" id={errorId} role="alert">
          {error}
        </p>
      )}
      {hint && (
        <p className="hint" id={hintId}>
          {hint}
        </p>
      )}
      {others}
    </div>
  )
}
