import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import type { ProductChoice } from '../../../shared/api/stok'
import { keepOtherCodesInTexts } from '../../../shared/strayScans'
import { useT } from '../../i18n'
import { TextInput } from '../../kit/inputs'
import { MessageLine } from '../../kit/MessageLine'
import type { OrderChoices } from './useOrderChoices'

export const SCAN_FIELD = 'code'

/**
 * Whoever scans looks at the articles, not at the window: the next scan must not wipe away that one before it is missing.
 * A code typed by hand is corrected at once.
 */
const isBarcode = (code: string) => /^\d{8,}$/.test(code)

interface ScanFieldProps {
  choices: OrderChoices
  disabled: boolean
  onScan: (product: ProductChoice) => void
}

/** For scanners, which end a code with Enter, and for codes typed by hand. Its keys draw nothing but itself. */
export function ScanField({ choices, disabled, onScan }: ScanFieldProps) {
  const t = useT()
  const [text, setText] = useState('')
  /** The newest first. */
  const [unknown, setUnknown] = useState<readonly string[]>([])
  const field = useRef<HTMLInputElement>(null)

  const find = (code: string) => choices.products.find(({ barcode, sku }) => barcode === code || sku === code)
  useEffect(() => keepOtherCodesInTexts(code => find(code) !== undefined))
  const close = () => {
    setUnknown([])
    field.current!.focus()
  }
  const scan = (event: KeyboardEvent) => {
    if (event.key === 'Escape') close()
    if (event.key !== 'Enter') return
    event.preventDefault()
    const code = text.trim()
    if (!code) return
    setText('')
    const product = find(code)
    if (product) onScan(product)
    else setUnknown([...new Set([code, ...unknown])])
  }

  return (
    <>
      <TextInput
        ref={field}
        name={SCAN_FIELD}
        data-codes="all"
        placeholder={t('satis.barcode_placeholder')}
        aria-label={t('satis.barcode_placeholder')}
        value={text}
        disabled={disabled}
        onKeyDown={scan}
        onChange={typed => {
          setText(typed)
          setUnknown(unknown.filter(isBarcode))
        }}
      />
      {unknown.length > 0 && (
        <>
          <MessageLine error={choices.productsError || t('common.barcode_not_found', { code: unknown.join(', ') })} />
          {/* From the field, Tab leads on to the lines, and Escape does the same. */}
          <button type="button" className="btn small" tabIndex={-1} onClick={close}>
            {t('common.close')}
          </button>
        </>
      )}
    </>
  )
}
