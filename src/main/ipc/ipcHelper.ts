import { desktop } from '../../desktop'
import { api, logger } from '../../shared/api'
import { type Handlers, isRequest, type Request } from '../../shared/api/contract'
import { isPlainObject } from '../../shared/api/rules'
import { whenReleased } from '../database/heldRequests'
import { t } from '../i18n'
import { LongReading } from '../reading/longReading'
import { isLocked } from '../security/appLock'
import { assertTrustedSender } from '../security/navigationPolicy'
import { log } from '../utils/logService'

type Handler = (...args: unknown[]) => unknown

/** Every request of the table by its name. */
export const CHANNEL_SCHEMAS: ReadonlyMap<string, Request> = collectRequests({ api, logger })

/** What the lock screen and the page's start need. */
export const LOCK_EXEMPT_CHANNELS = channelsOf(
  api.app.password.isSet,
  api.app.password.verify,
  api.app.currency.get,
  api.app.company.get,
  api.app.idleLock.get,
  api.app.setup.isCompleted,
  api.app.setup.setCompleted,
  api.app.setLanguage,
  api.app.setUnsavedForm,
  logger.error,
  logger.warn,
)

/** Answered also while the books are replaced: they touch none, or only the password, which stays as it is. */
const NEVER_HELD_CHANNELS = channelsOf(
  api.app.lock,
  api.app.password.isSet,
  api.app.password.verify,
  api.app.setLanguage,
  api.app.setUnsavedForm,
  api.app.getLogPath,
  api.app.showLogFile,
  api.app.copyRecentLog,
  api.backup.openFolder,
  api.backup.openDataFolder,
  logger.error,
  logger.warn,
)

const FILE_LOCKED_CODES = new Set(['EBUSY', 'EPERM', 'EACCES'])
const SYSTEM_CODE = /^(E[A-Z\d]+$|ERR_|SQLITE_)/
const UNIX_FOLDERS = 'Users|home|tmp|var|etc|usr|opt|root|mnt|private|Volumes|proc|dev'
const SYSTEM_PATH_PATTERN = new RegExp(
  [
    String.raw`[a-z]:[\\/]`,
    String.raw`\\\\[^\s\\]+\\`,
    String.raw`\w\\[\w.-]`,
    '://',
    String.raw`(?:^|[\s"'(=])/(?:${UNIX_FOLDERS})/`,
  ].join('|'),
  'i',
)
const MAX_SCAN_DEPTH = 3
const MAX_LOGGED_VALUE_CHARS = 200

/** Attaches an area's services to its requests. Each service gets the declared arguments and nothing more. */
export function handleArea<Table extends object>(table: Table, handlers: Handlers<Table>): void {
  for (const [name, entry] of Object.entries(table)) {
    const handler = (handlers as Record<string, unknown>)[name]
    if (isRequest(entry)) {
      const run = handler instanceof LongReading ? handler.handlerFor(entry.channel) : (handler as Handler)
      safeHandle(entry.channel, (...args) => run(...args.slice(0, entry.rules.length)))
    } else handleArea(entry as object, handler as Handlers<object>)
  }
}

export function safeHandle(channel: string, handler: Handler): void {
  desktop.handle(channel, async (sender, ...sent) => {
    assertTrustedSender(sender)
    assertAppUnlocked(channel)
    if (!NEVER_HELD_CHANNELS.has(channel)) await whenReleased()
    try {
      const args = fillDefaults(channel, sent)
      validateArgs(channel, args)
      return await handler(...args)
    } catch (error) {
      const { message, code = null, stack = null } = error as NodeJS.ErrnoException
      log.error(`[IPC] ${channel}`, { message, code, stack })
      throw toRendererError(error)
    }
  })
}

function assertAppUnlocked(channel: string): void {
  if (!isLocked() || LOCK_EXEMPT_CHANNELS.has(channel)) return
  log.warn(`[IPC] Kilitliyken reddedildi: ${channel}`)
  throw new Error(t('errSystem.ipc_app_locked'))
}

function validateArgs(channel: string, args: unknown[]): void {
  const request = CHANNEL_SCHEMAS.get(channel)
  if (!request) throw new Error(`[IPC] ${channel}: no schema defined for channel`)
  for (const value of args) assertSafeNumericFields(channel, value)
  for (const [index, rule] of request.rules.entries()) {
    const value = args[index]
    if (typeof rule === 'function') {
      if (!rule(value)) throw new Error(`[IPC] ${channel}: invalid arg[${index}] — ${valueForLog(channel, value)}`)
      continue
    }
    if (!isPlainObject(value)) throw new Error(`[IPC] ${channel}: arg[${index}] must be an object`)
    for (const [field, accepts] of Object.entries(rule.fields)) {
      const fieldValue = (value as Record<string, unknown>)[field]
      if (!accepts?.(fieldValue)) {
        throw new Error(`[IPC] ${channel}: invalid field '${field}' — ${valueForLog(channel, fieldValue)}`)
      }
    }
  }
}

/** Amounts are whole kuruş of zero or more, quantities whole thousandths, wherever they stand in an argument. */
export function assertSafeNumericFields(channel: string, value: unknown, depth = 0): void {
  if (depth > MAX_SCAN_DEPTH || typeof value !== 'object' || value === null) return
  if (Array.isArray(value)) {
    for (const element of value) assertSafeNumericFields(channel, element, depth + 1)
    return
  }
  for (const [field, content] of Object.entries(value)) {
    if (content === undefined || content === null) continue
    if (field.endsWith('_kurus') && !(Number.isSafeInteger(content) && content >= 0)) {
      throw new Error(`[IPC] ${channel}: invalid amount '${field}' — ${valueForLog(channel, content)}`)
    }
    if (field.endsWith('_milliunit') && !Number.isSafeInteger(content)) {
      throw new Error(`[IPC] ${channel}: invalid quantity '${field}' — ${valueForLog(channel, content)}`)
    }
    assertSafeNumericFields(channel, content, depth + 1)
  }
}

/** The failure as the page may show it: translated refusals as they are, technical ones in general words. */
export function toRendererError(error: unknown): Error {
  const failure = error instanceof Error ? (error as NodeJS.ErrnoException) : new Error(String(error))
  const code = 'code' in failure && typeof failure.code === 'string' ? failure.code : ''
  if (FILE_LOCKED_CODES.has(code)) return new Error(t('errSystem.ipc_file_locked'), { cause: error })
  if (code === 'ENOSPC') return new Error(t('errSystem.ipc_disk_full'), { cause: error })
  if (SYSTEM_CODE.test(code) || SYSTEM_PATH_PATTERN.test(failure.message)) {
    return new Error(t('errSystem.ipc_generic_error'), { cause: error })
  }
  return failure
}

function fillDefaults(channel: string, sent: unknown[]): unknown[] {
  const args = [...sent]
  for (const [index, rule] of CHANNEL_SCHEMAS.get(channel)?.rules.entries() ?? []) {
    if (typeof rule === 'function' && rule.fill) args[index] = rule.fill(sent[index])
  }
  return args
}

function channelsOf(...requests: Request[]): ReadonlySet<string> {
  return new Set(requests.map(request => request.channel))
}

function collectRequests(table: object, found = new Map<string, Request>()): Map<string, Request> {
  for (const entry of Object.values(table)) {
    if (!isRequest(entry)) collectRequests(entry, found)
    else if (found.has(entry.channel)) throw new Error(`Two requests are named ${entry.channel}`)
    else found.set(entry.channel, entry)
  }
  return found
}

function valueForLog(channel: string, value: unknown): string {
  if (CHANNEL_SCHEMAS.get(channel)?.isSecret) return '(hidden)'
  try {
    const text = typeof value === 'number' ? String(value) : (JSON.stringify(value) ?? String(value))
    return text.length > MAX_LOGGED_VALUE_CHARS ? `${text.slice(0, MAX_LOGGED_VALUE_CHARS)}…` : text
  } catch {
    return `(${typeof value} without a text form)`
  }
}
