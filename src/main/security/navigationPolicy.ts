import path from 'node:path'
import { fileURLToPath } from 'node:url'
import type { RequestSender } from '../../desktop/types'
import { t } from '../i18n'

interface NavigationPolicy {
  isDev: boolean
  devOrigin: string
  indexPath: string
}

let policy: NavigationPolicy | null = null

/** Set once at start-up, before any window exists. */
export function configureNavigationPolicy(options: NavigationPolicy): void {
  policy = options
}

/** True only for the program's own page; any other local file is a stranger. */
export function isAppUrl(address: unknown): boolean {
  if (!policy || typeof address !== 'string' || !URL.canParse(address)) return false
  const url = new URL(address)
  if (policy.isDev) return url.origin === policy.devOrigin
  if (url.protocol !== 'file:') return false
  try {
    return comparablePath(fileURLToPath(url)) === comparablePath(policy.indexPath)
  } catch {
    return false
  }
}

export function assertTrustedSender(sender: RequestSender): void {
  if (!isAppUrl(sender.url)) throw new Error(t('errSystem.ipc_untrusted_origin'))
}

function comparablePath(file: string): string {
  const normalised = path.normalize(file)
  return process.platform === 'win32' ? normalised.toLowerCase() : normalised
}
