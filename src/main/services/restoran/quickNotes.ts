/*
 * Keeps the list of quick notes as JSON text under one setting. Reading is lenient and repairs or
 * drops what does not fit, while saving is strict and refuses the whole list.
 */
import { MAX_QUICK_NOTE_LENGTH, MAX_QUICK_NOTES } from '../../../shared/api/restoran/tabs'
import { t } from '../../i18n'
import { trimmedText } from '../../utils/fields'
import { getSetting, setSetting } from '../settings/settingsStore'

const QUICK_NOTES_KEY = 'restoran_quick_notes'

/** The labels offered for a line's note. Whatever is stored reads as a usable list. */
export function getQuickNotes(): string[] {
  return storedList()
    .map(label => trimmedText(label).slice(0, MAX_QUICK_NOTE_LENGTH))
    .filter(Boolean)
    .slice(0, MAX_QUICK_NOTES)
}

/**
 * Each check throws before the setting is written, so a refused list leaves the stored one as it
 * was. The answer is the list as saved, trimmed and without duplicates.
 */
export function setQuickNotes(typedLabels: string[]): string[] {
  if (!Array.isArray(typedLabels) || typedLabels.some(label => typeof label !== 'string')) {
    throw new Error(t('restoran.quicknote_err_invalid'))
  }
  // "Acele" followed by "ACELE" keeps only "Acele", in its first place, and counts once towards
  // the maximum.
  const firstSpellings = new Map<string, string>()
  for (const label of typedLabels.map(typed => typed.trim()).filter(Boolean)) {
    if (label.length > MAX_QUICK_NOTE_LENGTH) {
      throw new Error(t('restoran.quicknote_err_too_long', { max: MAX_QUICK_NOTE_LENGTH }))
    }
    const lowerCase = label.toLocaleLowerCase()
    if (!firstSpellings.has(lowerCase)) firstSpellings.set(lowerCase, label)
  }
  const labels = [...firstSpellings.values()]
  if (labels.length > MAX_QUICK_NOTES) throw new Error(t('restoran.quicknote_err_too_many', { max: MAX_QUICK_NOTES }))
  setSetting(QUICK_NOTES_KEY, JSON.stringify(labels))
  return labels
}

/**
 * The entries are still unchecked here.
 */
function storedList(): unknown[] {
  const text = getSetting(QUICK_NOTES_KEY) ?? ''
  try {
    const stored: unknown = JSON.parse(text)
    return Array.isArray(stored) ? stored : []
  } catch {
    return []
  }
}
