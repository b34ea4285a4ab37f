import { t } from '../../i18n'

const MAX_LENGTH = 2000

const SCHEME = /^[a-z][a-z\d+.-]*:/i
/** "example.com:8080" would otherwise pass for a scheme. */
const HOST_WITH_PORT = /^[^/]*\.[^/]*:\d/

/** Any web site, but nothing that would start another program or pass one site off as another. */
export function isAllowedListingUrl(value: unknown): value is string {
  const url = typeof value === 'string' && value.length <= MAX_LENGTH ? URL.parse(value) : null
  if (!url || url.username || url.password) return false
  return ['http:', 'https:'].includes(url.protocol) && url.hostname.includes('.')
}

/** A typed link as it is stored: with its scheme, otherwise as typed. */
export function normalizeListingUrl(value: unknown): string | null {
  const typed = String(value ?? '').trim()
  if (!typed) return null
  const link = SCHEME.test(typed) && !HOST_WITH_PORT.test(typed) ? typed : `https://${typed.replace(/^\/+/, '')}`
  if (!isAllowedListingUrl(link)) throw new Error(t('errTravel.realEstate_listing_url_invalid'))
  return link
}
