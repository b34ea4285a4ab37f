/*
 * Switches VAT on or off and sets the default rate. The stored settings are loaded first and then
 * seed the controls, which keep their own state from there on. The switch and the rate are stored
 * by separate calls but share one action, so while either is being saved both are disabled and
 * their messages appear in the same place.
 */
import { type FormEvent, useState } from 'react'
import { api } from '../api'
import { useT } from '../i18n'
import { rateError } from '../kit/checks'
import { CheckField, RateField } from '../kit/fields'
import { MessageLine } from '../kit/MessageLine'
import { useAction } from '../kit/useAction'
import { useRequest } from '../kit/useRequest'
import { readVatSettings, type VatSettings } from '../kit/useVatSettings'
import { formatRate, parseRate } from '../utils/parseNumber'
import { SettingsBlock } from './SettingsBlock'

export function VatSection() {
  const t = useT()
  const vat = useRequest(readVatSettings, [], 'ayarlar.vat_load_error')
  // After a failed load a disabled, unticked box stands in for the controls, so nobody can
  // overwrite settings that were never read.
  return (
    <SettingsBlock
      title={t('ayarlar.section_vat')}
      description={`${t('ayarlar.vat_desc')} ${t('ayarlar.vat_desc_restoran')}`}
    >
      {vat.data && <VatControls stored={vat.data} />}
      {vat.error && (
        <>
          <CheckField label={t('ayarlar.vat_label')} value={false} onChange={() => {}} disabled />
          <MessageLine error={t('ayarlar.vat_load_error')} />
        </>
      )}
    </SettingsBlock>
  )
}

function VatControls({ stored }: { stored: VatSettings }) {
  const t = useT()
  const [isEnabled, setIsEnabled] = useState(stored.isEnabled)
  // Kept as text while typing, so that a half-written number isn't reformatted under the cursor;
  // it becomes a number only on saving.
  const [rateText, setRateText] = useState(formatRate(stored.defaultRate))
  const { run, isBusy, error, message } = useAction()

  const toggle = async (enabled: boolean) => {
    // Moves the tick, and shows or hides the rate form, before the app has answered.
    setIsEnabled(enabled)
    const isStored = await run(async () => {
      await api.app.vat.setEnabled(enabled)
      return t('ayarlar.vat_saved')
    }, 'ayarlar.vat_error')
    // Takes the tick back after a failure. The box is disabled while saving, so `!enabled` is
    // still the state before the click.
    if (!isStored) setIsEnabled(!enabled)
  }
  const saveRate = (event: FormEvent) => {
    event.preventDefault()
    void run(async () => {
      const refusal = rateError(rateText, t('ayarlar.vat_default_invalid'))
      if (refusal) throw new Error(refusal)
      // The `!` rests on the check above, which has to let through only texts that `parseRate` can
      // read.
      const rate = parseRate(rateText)!
      await api.app.vat.setDefaultRate(rate)
      // Replaces what was typed with the usual form of the stored rate, and only once it is
      // stored.
      setRateText(formatRate(rate))
      return t('ayarlar.vat_saved')
    }, 'ayarlar.vat_error')
  }

  return (
    <>
      <CheckField label={t('ayarlar.vat_label')} value={isEnabled} onChange={toggle} disabled={isBusy} />
      {isEnabled && (
        <>
          <form className="bar" noValidate onSubmit={saveRate}>
            <RateField
              label={t('ayarlar.vat_default_label')}
              size={5}
              value={rateText}
              onChange={setRateText}
              disabled={isBusy}
            />
            <button type="submit" className="btn" disabled={isBusy}>
              {t('common.save')}
            </button>
          </form>
          <p className="hint">{t('ayarlar.vat_default_hint')}</p>
        </>
      )}
      <MessageLine error={error} message={message} />
    </>
  )
}
