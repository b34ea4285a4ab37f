/*
 * Shows a controlled box for the cash handed over and, below it, the change due or the amount that
 * is short. The text belongs to the parent through `value` and `onChange`; the amounts are derived
 * from it on each render, so no second state can drift from it. `isTenderedEnough` reads the text
 * through the same `readTendered`, so the box and the check agree on what counts as an amount.
 */
import { useT } from '../../i18n'
import { FormField } from '../../kit/FormField'
import { MoneyInput } from '../../kit/inputs'
import type { FieldBinding } from '../../kit/useForm'
import { formatCurrency, formatKurus, parseAmountToKurus } from '../../utils/money'

/**
 * Strings, because each serves as the button's label and as the text put into the box.
 */
const BANKNOTES = ['50', '100', '200']

interface TenderedFieldProps extends Omit<FieldBinding<string>, 'error'> {
  /** Null while it isn't known what is to be paid. */
  dueKurus: number | null
  hasQuickAmounts?: boolean
}

/** The cash that the guest hands over, and the change. It is worked out here only and never sent. */
export function TenderedField({ name, value, onChange, disabled, dueKurus, hasQuickAmounts }: TenderedFieldProps) {
  const t = useT()
  const tenderedKurus = readTendered(value)
  // 100.00 handed over for 62.40 gives 3760; 50.00 gives -1240, shown as short without its sign.
  const changeKurus = tenderedKurus === null || dueKurus === null ? null : tenderedKurus - dueKurus
  const isShort = changeKurus !== null && changeKurus < 0
  const quickAmount = (label: string, text: string) => (
    <button key={label} type="button" className="btn" disabled={disabled} onClick={() => onChange(text)}>
      {label}
    </button>
  )
  return (
    <>
      <FormField
        label={t('restoran.tendered_amount')}
        error={value.trim() && tenderedKurus === null ? t('restoran.tendered_invalid') : undefined}
      >
        <MoneyInput {...{ name, value, onChange, disabled }} />
        {hasQuickAmounts && (
          <div className="seg">
            {quickAmount(t('restoran.tendered_full'), formatKurus(dueKurus))}
            {BANKNOTES.map(note => quickAmount(note, note))}
          </div>
        )}
      </FormField>
      <p className={isShort ? 'change out' : 'change in'} role="status">
        {changeKurus !== null && (
          <>
            {t(isShort ? 'restoran.tendered_short' : 'restoran.change_due')}:{' '}
            <b>{formatCurrency(Math.abs(changeKurus))}</b>
          </>
        )}
      </p>
    </>
  )
}

/** A blank field stops nothing: most cashiers count the change in their heads. */
export function isTenderedEnough(text: string, dueKurus: number): boolean {
  const kurus = readTendered(text)
  // Null covers both blank and unreadable text, so the text itself decides: "" passes, "-5"
  // doesn't.
  return kurus === null ? !text.trim() : kurus >= dueKurus
}

function readTendered(text: string): number | null {
  const kurus = parseAmountToKurus(text)
  return kurus !== null && kurus >= 0 ? kurus : null
}
