/*
 * Holds the short settings sections for version, language, appearance and application details.
 * They share no state; two of them read their facts from the app by request, while the language
 * and theme choices take effect at once, without a save button.
 */
import { useState } from 'react'
import { api } from '../api'
import { useT } from '../i18n'
import { ChoiceButtons } from '../kit/ChoiceButtons'
import { LanguageChoice } from '../kit/LanguageChoice'
import { useRequest } from '../kit/useRequest'
import { chooseTheme, storedTheme, THEMES, type Theme } from '../theme'
import { SettingsBlock } from './SettingsBlock'
import { ValueRows } from './ValueRows'

export function VersionSection() {
  // The dots in place of the version stand while loading and also after a failed request.
  const info = useRequest(api.app.getInfo, [], 'ayarlar.operation_error')
  return (
    <SettingsBlock title={useT()('ayarlar.section_version')}>
      <p>
        <b>{info.data?.version ?? '…'}</b>
      </p>
    </SettingsBlock>
  )
}

export function LanguageSection() {
  const t = useT()
  return (
    <SettingsBlock title={t('ayarlar.section_language')} description={t('ayarlar.language_desc')}>
      <LanguageChoice label={t('ayarlar.section_language')} />
    </SettingsBlock>
  )
}

export function AppearanceSection() {
  const t = useT()
  // The function is passed without being called, so React reads the stored theme for the first
  // render and not again at each later one.
  const [theme, setTheme] = useState(storedTheme)
  const choose = (next: Theme) => {
    // This makes the choice take effect; the state below it only moves the mark to the chosen
    // button.
    chooseTheme(next)
    setTheme(next)
  }
  return (
    <SettingsBlock title={t('ayarlar.section_theme')} description={t('ayarlar.theme_desc')}>
      <ChoiceButtons
        label={t('ayarlar.section_theme')}
        options={THEMES.map(value => ({ value, label: t(`ayarlar.theme_${value}`) }))}
        value={theme}
        onChange={choose}
      />
    </SettingsBlock>
  )
}

export function AppInfoSection() {
  const t = useT()
  // While loading, the connection is left undefined and shows as a dash, so it doesn't flash
  // "disconnected" first. Once the request has ended, missing data counts as disconnected.
  const { data: database, isLoading } = useRequest(api.app.getDatabaseStatus, [], 'ayarlar.operation_error')
  return (
    <SettingsBlock title={t('ayarlar.section_app_info')}>
      <ValueRows
        rows={[
          [t('ayarlar.app_name'), t('components.sidebar_title')],
          [t('ayarlar.db_path'), database?.path],
          [
            t('ayarlar.db_connection'),
            isLoading ? undefined : t(database?.connected ? 'ayarlar.db_connected' : 'ayarlar.db_disconnected'),
          ],
        ]}
      />
    </SettingsBlock>
  )
}
