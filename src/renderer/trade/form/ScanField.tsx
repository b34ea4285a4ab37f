import { type KeyboardEvent, useEffect, useState } from 'react'
import type { ProductChoice } from '../../../shared/api/stok'
import { keepOtherCodesInTexts } from '../../../shared/strayScans'
import { useT } from '../../i18n'
import { TextInput } from '../../kit/inputs'
import { MessageLine } from '../../kit/MessageLine'
import type { OrderChoices } from './useOrderChoices'

export const SCAN_FIELD = 'code'

interface ScanFieldProps {
  choices: OrderChoices
  disabled: boolean
  onScan: (product: ProductChoice) => void
}

/** For scanners, which end a code with Enter, and for codes typed by hand. Its keys draw nothing but itself. */
export function ScanField({ choices, disabled, onScan }: ScanFieldProps) {
  const t = useT()
  const [text, setText] = useState('')
  const [error, setError] = useState('')

  const find = (code: string) => choices.products.find(({ barcode, sku }) => barcode === code || sku === code)
  useEffect(() => keepOtherCodesInTexts(code => find(code) !== undefined))
  const scan = (event: KeyboardEvent) => {
    if (event.key !== 'Enter') return
    event.preventDefault()
    const code = text.trim()
    if (!code) return
    setText('')
    const product = find(code)
    if (product) onScan(product)
    else setError(choices.productsError || t('common.barcode_not_found', { code }))
  }

  return (
    <>
      <TextInput
        name={SCAN_FIELD}
        data-codes="all"
        placeholder={t('satis.barcode_placeholder')}
        aria-label={t('satis.barcode_placeholder')}
        value={text}
        disabled={disabled}
        onKeyDown={scan}
        onChange={typed => {
          setText(typed)
          setError('')
        }}
      />
      <MessageLine error={error} />
    </>
  )
}
