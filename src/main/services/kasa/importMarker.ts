import { t, translationsFor } from '../../i18n'

/**
 * An imported row says so in its description. That is how a later import of the same file knows it again, also after
 * a language switch.
 */

const PLAIN_MARKERS = translationsFor('export.kasa_import_plain')
const MARKER_SUFFIXES = translationsFor('export.kasa_import_suffix')
/** Every marked description ends with one of these. */
export const IMPORT_MARKERS = [...PLAIN_MARKERS, ...MARKER_SUFFIXES]

export function addImportMarker(description: string): string {
  return description ? description + t('export.kasa_import_suffix') : t('export.kasa_import_plain')
}

export function stripImportMarker(description: string): string {
  if (PLAIN_MARKERS.includes(description)) return ''
  const suffix = MARKER_SUFFIXES.find(marker => description.endsWith(marker))
  return suffix ? description.slice(0, -suffix.length) : description
}
