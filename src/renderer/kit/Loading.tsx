import { useT } from '../i18n'

/** Stands in for what has not arrived yet. It shows only after a moment, so a quick answer doesn't flicker. */
export function Loading() {
  return <p className="loading">{useT()('common.loading')}</p>
}
