/*
 * Keeps the app password as a salted hash in the settings, and locks and unlocks the program by
 * it. Unlocking, changing and removing all go through one check, so they share its count of
 * failures and its wait. The lock itself is held elsewhere and only switched from here;
 * initAppLock sets it at the start according to whether a password is stored. The idle time is a
 * separate setting, read leniently and written strictly.
 */
import { createHash, randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import type { Done } from '../../../shared/api/contract'
import { MAX_IDLE_MINUTES, type PasswordCheck } from '../../../shared/api/settings'
import { t } from '../../i18n'
import { setLocked } from '../../security/appLock'
import { deleteSetting, getSetting, getSettingIfReadable, setSetting } from './settingsStore'

const PASSWORD_KEY = 'app_password_hash'
const IDLE_MINUTES_KEY = 'idle_lock_minutes'
const SCRYPT_PREFIX = 'scrypt$'
/**
 * The cost is not stored with the hash, so changing it, or the key length, would make stored
 * passwords fail to match.
 */
const SCRYPT_COST = { N: 16_384, r: 8, p: 1 }
const KEY_BYTES = 64
const MIN_PASSWORD_LENGTH = 4
const MAX_FREE_ATTEMPTS = 5
const MAX_DELAY_MS = 60_000

let failedAttempts = 0
let blockedUntil = 0

/** Must succeed before anything answers requests: a program that cannot tell whether it is locked must not open. */
export function initAppLock(): void {
  setLocked(isPasswordSet().isSet)
}

export function isPasswordSet(): { isSet: boolean } {
  return { isSet: Boolean(getSetting(PASSWORD_KEY)) }
}

export function setAppPassword(plaintext: string, currentPlaintext?: string | null): Done {
  // Comes before the check of the current password, so a new one that is too short does not count
  // as a failed attempt.
  if (!plaintext || plaintext.length < MIN_PASSWORD_LENGTH) throw new Error(t('errSystem.app_password_too_short'))
  assertCurrentPassword(currentPlaintext)
  setSetting(PASSWORD_KEY, hashPassword(plaintext))
  return { success: true }
}

export function removeAppPassword(currentPlaintext: string): Done {
  assertCurrentPassword(currentPlaintext)
  deleteSetting(PASSWORD_KEY)
  setLocked(false)
  return { success: true }
}

export function verifyAppPassword(plaintext: string): PasswordCheck {
  const check = checkPassword(plaintext)
  if (check.valid) setLocked(false)
  return check
}

export function lockApp(): { locked: boolean } {
  const { isSet } = isPasswordSet()
  if (isSet) setLocked(true)
  return { locked: isSet }
}

/** After how many minutes without input the page locks itself; 0 for never. */
export function getIdleLockMinutes(): number {
  // Text that is no number becomes NaN and fails the check, so an unusable value means never
  // instead of an error.
  const minutes = Number(getSettingIfReadable(IDLE_MINUTES_KEY))
  return isIdleMinutes(minutes) ? minutes : 0
}

export function setIdleLockMinutes(minutes: number): { success: true; minutes: number } {
  if (!isIdleMinutes(minutes)) throw new Error(t('appSettings.err_idle_invalid', { max: MAX_IDLE_MINUTES }))
  setSetting(IDLE_MINUTES_KEY, String(minutes))
  return { success: true, minutes }
}

function isIdleMinutes(minutes: number): boolean {
  return Number.isInteger(minutes) && minutes >= 0 && minutes <= MAX_IDLE_MINUTES
}

function assertCurrentPassword(plaintext: string | null | undefined): void {
  // A missing password is checked as an empty one: it passes while none is set, and otherwise
  // counts as a wrong attempt.
  const { valid, retryAfterSeconds } = checkPassword(plaintext ?? '')
  if (valid) return
  throw new Error(
    retryAfterSeconds
      ? t('errSystem.app_too_many_attempts', { seconds: retryAfterSeconds })
      : t('errSystem.app_wrong_password'),
  )
}

/** From the fifth wrong password on, each one doubles the wait, during which no password is tried. */
function checkPassword(plaintext: string): PasswordCheck {
  const stored = getSetting(PASSWORD_KEY)
  if (!stored) return { valid: true }
  // A clock that is set back must not lengthen the wait.
  const now = performance.now()
  // Returns before the hash is compared and before anything is counted, so trying during the wait
  // does not prolong it. Rounded up, so that 200 ms left is shown as 1 second and not as 0, which
  // would read as no wait.
  if (now < blockedUntil) return { valid: false, retryAfterSeconds: Math.ceil((blockedUntil - now) / 1000) }

  if (matchesStoredHash(plaintext, stored)) {
    failedAttempts = 0
    blockedUntil = 0
    if (!stored.startsWith(SCRYPT_PREFIX)) setSetting(PASSWORD_KEY, hashPassword(plaintext))
    return { valid: true }
  }
  failedAttempts += 1
  if (failedAttempts < MAX_FREE_ATTEMPTS) return { valid: false }
  // The fifth failure gives 1000 * 2 ** 0 = 1 second, the eighth 8 seconds; from the eleventh on,
  // the limit of 60 seconds holds.
  const delayMs = Math.min(1000 * 2 ** (failedAttempts - MAX_FREE_ATTEMPTS), MAX_DELAY_MS)
  blockedUntil = now + delayMs
  return { valid: false, retryAfterSeconds: Math.ceil(delayMs / 1000) }
}

function hashPassword(plaintext: string): string {
  const salt = randomBytes(16)
  return `${SCRYPT_PREFIX}${salt.toString('hex')}$${deriveKey(plaintext, salt).toString('hex')}`
}

function matchesStoredHash(plaintext: string, stored: string): boolean {
  if (!stored.startsWith(SCRYPT_PREFIX)) {
    // Files of early versions hold a plain SHA-256; it is replaced as soon as the password is known.
    return isSameKey(createHash('sha256').update(plaintext).digest(), stored)
  }
  // The stored text splits into the prefix, the salt and the key; a part that is missing becomes
  // empty, and an empty key never matches.
  const [, salt = '', key = ''] = stored.split('$')
  return isSameKey(deriveKey(plaintext, Buffer.from(salt, 'hex')), key)
}

function deriveKey(plaintext: string, salt: Buffer): Buffer {
  return scryptSync(plaintext, salt, KEY_BYTES, SCRYPT_COST)
}

function isSameKey(key: Buffer, storedHex: string): boolean {
  const stored = Buffer.from(storedHex, 'hex')
  // timingSafeEqual throws on buffers of different length, so the length is compared first; a
  // damaged hash then counts as a mismatch.
  return stored.length === key.length && timingSafeEqual(stored, key)
}
