const APP_LINK_HOST = 'maps.app.goo.gl'
/** These also serve searches and redirects to anywhere, so only their maps count. */
const GENERAL_HOST = /^(goo\.gl|((www|maps)\.)?google\.(com|com?\.[a-z]{2}))$/
const MAPS_PATH = /^\/maps(\/|$)/

/** Judges the address as a browser reads it, not as it is written. */
export function isAllowedMapsUrl(value: unknown): value is string {
  const url = typeof value === 'string' ? URL.parse(value) : null
  if (url?.protocol !== 'https:' || url.username || url.password || url.port) return false
  return url.hostname === APP_LINK_HOST || (GENERAL_HOST.test(url.hostname) && MAPS_PATH.test(url.pathname))
}
