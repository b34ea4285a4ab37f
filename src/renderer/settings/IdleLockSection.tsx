/*
 * Lets the user pick after how many idle minutes the app locks. A choice shows at once, is then
 * stored and announced to the rest of the window, and is taken back if storing fails. Until
 * something is chosen, the stored value is shown.
 */
import { useState } from 'react'
import { api } from '../api'
import { useT } from '../i18n'
import { SelectField } from '../kit/fields'
import { MessageLine } from '../kit/MessageLine'
import { useAction } from '../kit/useAction'
import { useRequest } from '../kit/useRequest'
import { notifyIdleLockChanged } from '../windowEvents'
import { SettingsBlock } from './SettingsBlock'

/**
 * In minutes; 0 turns the lock off and 60 is labelled as an hour.
 */
const IDLE_MINUTE_OPTIONS = [0, 1, 5, 10, 15, 30, 60]

export function IdleLockSection() {
  const t = useT()
  const stored = useRequest(api.app.idleLock.get, [], 'appSettings.idle_load_error')
  const [chosen, setChosen] = useState<number | null>(null)
  const { run, isBusy, error, message } = useAction()
  // `??` and not `||`, because 0 is a real choice: with 10 stored and 0 chosen, this gives 0.
  const minutes = chosen ?? stored.data ?? 0

  const choose = async (next: number) => {
    setChosen(next)
    const isStored = await run(async () => {
      await api.app.idleLock.set(next)
      // Only after the value is stored, so that a listener that reads it again gets the new one.
      notifyIdleLockChanged()
      return t('appSettings.idle_saved')
    }, 'appSettings.idle_save_error')
    // `chosen` is still the value from the render in which the choice was made, so this goes back
    // to the earlier choice, or to null and with it the stored value.
    if (!isStored) setChosen(chosen)
  }
  const label = (value: number) => {
    if (value === 0) return t('appSettings.idle_off')
    return value === 60 ? t('appSettings.idle_hour') : t('appSettings.idle_minutes', { minutes: value })
  }

  // A value that was stored some other way stays to be seen.
  const options = stored.isLoading ? [] : [...new Set([...IDLE_MINUTE_OPTIONS, minutes])].sort((a, b) => a - b)
  return (
    <SettingsBlock title={t('appSettings.idle_title')} description={t('appSettings.idle_desc')}>
      <div className="bar">
        <SelectField
          label={t('appSettings.idle_label')}
          options={options.map(value => ({ value: String(value), label: label(value) }))}
          value={String(minutes)}
          onChange={value => void choose(Number(value))}
          disabled={isBusy}
        />
      </div>
      <MessageLine error={error || (stored.error && t('appSettings.idle_load_error'))} message={message} />
    </SettingsBlock>
  )
}
