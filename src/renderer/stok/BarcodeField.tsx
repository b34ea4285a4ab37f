import { type KeyboardEvent, useEffect } from 'react'
import { api } from '../api'
import { useT } from '../i18n'
import { FormField } from '../kit/FormField'
import { TextInput } from '../kit/inputs'
import { useAction } from '../kit/useAction'
import type { FieldBinding } from '../kit/useForm'

interface BarcodeFieldProps extends FieldBinding<string> {
  onFailure: (error: string) => void
}

/** A barcode that is typed, scanned, or proposed by the core. */
export function BarcodeField({ error, onFailure, ...input }: BarcodeFieldProps) {
  const t = useT()
  const proposal = useAction()
  useEffect(() => onFailure(proposal.error), [proposal.error, onFailure])
  const generate = () =>
    proposal.run(async () => input.onChange(await api.stok.products.proposeBarcode()), 'stok.barcode_error')

  return (
    <FormField label={t('stok.barcode')} error={error} className="stok-barcode">
      <TextInput {...input} data-codes="own" onKeyDown={goOnAtEnter} />
      <button
        type="button"
        className="btn"
        title={t('stok.barcode_generate_title')}
        disabled={input.disabled || proposal.isBusy}
        aria-busy={proposal.isBusy}
        onClick={generate}
      >
        {proposal.isBusy ? '…' : t('stok.barcode_generate')}
      </button>
    </FormField>
  )
}

/** A scanner ends with Enter, which would save half a card. */
function goOnAtEnter(event: KeyboardEvent<HTMLInputElement>): void {
  if (event.key !== 'Enter') return
  event.preventDefault()
  const fields = [...event.currentTarget.form!.querySelectorAll<HTMLElement>(':is(input, select):not(:disabled)')]
  fields[fields.indexOf(event.currentTarget) + 1]?.focus()
}
