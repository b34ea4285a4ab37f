/*
 * Loads the stored currency and lets the user replace it with a preset or with a symbol and code
 * of their own. The two texts are the form's whole state; the selected preset is worked out from
 * them at each render. Saving goes through the check first, then to the app's storage, then to the
 * override that the money helpers use, and last back into the fields. Resetting takes the same
 * path with the override lifted.
 */
import { type FormEvent, useState } from 'react'
import { api } from '../api'
import { t, useT } from '../i18n'
import { TextField } from '../kit/fields'
import { Select } from '../kit/inputs'
import { MessageLine } from '../kit/MessageLine'
import { useAction } from '../kit/useAction'
import { useRequest } from '../kit/useRequest'
import {
  CURRENCY_PRESETS,
  type Currency,
  currencyPresetId,
  getCurrencyCode,
  getCurrencySymbol,
  setCurrencyOverride,
} from '../utils/money'
import { SettingsBlock } from './SettingsBlock'

const MAX_SYMBOL_LENGTH = 5
const CODE_LENGTH = 3

export function CurrencySection() {
  const t = useT()
  const currency = useRequest(api.app.currency.get, [], 'currency.error')
  // The form copies `stored` into its state when it mounts and ignores later changes, so it must
  // not appear before the request has ended. After a failed load it starts from the currency that
  // amounts are shown in now.
  return (
    <SettingsBlock title={t('currency.section_title')} description={t('currency.desc')}>
      {(currency.data || currency.error) && <CurrencyForm stored={currency.data ?? shownCurrency()} />}
    </SettingsBlock>
  )
}

function CurrencyForm({ stored }: { stored: Currency }) {
  const t = useT()
  const [symbol, setSymbol] = useState(stored.symbol)
  const [code, setCode] = useState(stored.code)
  const { run, isBusy, error, message, clear } = useAction()
  const presetId = currencyPresetId(symbol, code)

  const show = (currency: Currency) => {
    setSymbol(currency.symbol)
    setCode(currency.code)
  }
  const choosePreset = (id: string) => {
    // An id without a preset, which is how "custom" gets here, empties both texts instead of
    // keeping those of the preset before.
    show(CURRENCY_PRESETS.find(preset => preset.id === id) ?? { symbol: '', code: '' })
    clear()
  }
  const save = (event: FormEvent) => {
    event.preventDefault()
    void run(async () => {
      // Throwing inside `run` turns a refusal into the form's error line, and nothing has been
      // stored by then. toUpperCase ignores the system's language, so "inr" becomes "INR" on a
      // Turkish system too, not "İNR".
      const currency = checkCurrency({ symbol: symbol.trim(), code: code.trim().toUpperCase() })
      await api.app.currency.set(currency)
      // Comes after the awaited call, so a failed save leaves the shown currency as it was.
      setCurrencyOverride(currency)
      show(currency)
      return t('currency.saved')
    }, 'currency.error')
  }
  const reset = () =>
    run(async () => {
      await api.app.currency.set({ reset: true })
      setCurrencyOverride(null)
      // Must follow the lifting of the override, or it would read back the currency that was just
      // given up.
      show(shownCurrency())
      return t('currency.saved')
    }, 'currency.error')

  return (
    <form className="bar" noValidate onSubmit={save}>
      <Select
        style={{ '--min': '170px' }}
        aria-label={t('currency.preset_label')}
        options={[...CURRENCY_PRESETS.map(({ id }) => id), 'custom' as const].map(id => ({
          value: id,
          label: t(`currency.preset_${id}`),
        }))}
        value={presetId}
        onChange={choosePreset}
        disabled={isBusy}
      />
      {presetId === 'custom' && (
        <>
          <TextField
            label={t('currency.symbol_label')}
            size={MAX_SYMBOL_LENGTH}
            maxLength={MAX_SYMBOL_LENGTH}
            value={symbol}
            onChange={setSymbol}
            disabled={isBusy}
          />
          <TextField
            label={t('currency.code_label')}
            size={CODE_LENGTH}
            maxLength={CODE_LENGTH}
            value={code}
            onChange={text => setCode(text.toUpperCase())}
            disabled={isBusy}
          />
        </>
      )}
      <button type="submit" className="btn" disabled={isBusy}>
        {t('currency.save')}
      </button>
      <button type="button" className="btn quiet" disabled={isBusy} onClick={reset}>
        {t('currency.reset')}
      </button>
      <MessageLine error={error} message={message} />
    </form>
  )
}

function checkCurrency(currency: Currency): Currency {
  // Spreading counts code points, not UTF-16 units: "😀" has a length of 2 but counts as 1 here. An
  // empty symbol gives 0 and is refused.
  const symbolLength = [...currency.symbol].length
  if (symbolLength < 1 || symbolLength > MAX_SYMBOL_LENGTH) throw new Error(t('currency.invalid_symbol'))
  if (!/^[A-Z]{3}$/.test(currency.code)) throw new Error(t('currency.invalid_code'))
  return currency
}

function shownCurrency(): Currency {
  return { symbol: getCurrencySymbol(), code: getCurrencyCode() }
}
