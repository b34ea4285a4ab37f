import { LANGUAGES, type Language, setLanguage, useLanguage } from '../i18n'
import { ChoiceButtons } from './ChoiceButtons'

const OPTIONS = LANGUAGES.map(({ code, name }) => ({ value: code as Language, label: name }))

/** Each language under its own name, so that everybody finds theirs. */
export function LanguageChoice({ label, disabled }: { label: string; disabled?: boolean }) {
  return (
    <ChoiceButtons label={label} options={OPTIONS} value={useLanguage()} onChange={setLanguage} disabled={disabled} />
  )
}
