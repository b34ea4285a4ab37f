/*
 * Checks the app lock against a test database: setting, changing and removing the password, taking
 * over an old hash, the growing wait after wrong passwords, and the limits of the idle time. The
 * lock state and the count of failures live in modules and outlast a single test, so tests must
 * leave no open wait behind.
 */
import { createHash } from 'node:crypto'
import { beforeEach, expect, test, vi } from 'vitest'
import { isLocked, setLocked } from '../../security/appLock'
import { useTestDatabase } from '../../testing/testDatabase'
import * as lock from './appLockService'
import { getSetting, setSetting } from './settingsStore'

useTestDatabase()

// The lock is no part of the database, so a test that ends locked would pass that on to the next.
beforeEach(() => setLocked(false))

test('the lock follows the password: set, locked, opened, removed', () => {
  expect(lock.lockApp()).toEqual({ locked: false })
  expect(lock.verifyAppPassword('anything')).toEqual({ valid: true })

  lock.setAppPassword('gizli')
  // 16 bytes of salt make 32 hex digits and a key of 64 bytes makes 128.
  expect(getSetting('app_password_hash')).toMatch(/^scrypt\$[\da-f]{32}\$[\da-f]{128}$/)
  expect(isLocked()).toBe(false)

  expect(lock.lockApp()).toEqual({ locked: true })
  expect(lock.verifyAppPassword('yanlış')).toEqual({ valid: false })
  expect(isLocked()).toBe(true)
  expect(lock.verifyAppPassword('gizli')).toEqual({ valid: true })
  expect(isLocked()).toBe(false)

  expect(() => lock.setAppPassword('yeni şifre')).toThrow('Mevcut parola yanlış.')
  expect(() => lock.removeAppPassword('yanlış')).toThrow('Mevcut parola yanlış.')
  expect(() => lock.setAppPassword('abc', 'gizli')).toThrow('en az 4')
  lock.setAppPassword('yeni şifre', 'gizli')
  lock.removeAppPassword('yeni şifre')
  expect(lock.isPasswordSet()).toEqual({ isSet: false })
})

test('the program starts locked when a password is set', () => {
  lock.setAppPassword('gizli')
  lock.initAppLock()
  expect(isLocked()).toBe(true)
})

test('a password of an early version opens and is stored anew; a wrong one leaves it', () => {
  const oldHash = createHash('sha256').update('gizli').digest('hex')
  setSetting('app_password_hash', oldHash)
  expect(lock.verifyAppPassword('yanlış')).toEqual({ valid: false })
  // A wrong password must not cause a new hash, or it would become the password.
  expect(getSetting('app_password_hash')).toBe(oldHash)
  expect(lock.verifyAppPassword('gizli')).toEqual({ valid: true })
  expect(getSetting('app_password_hash')).toMatch(/^scrypt\$/)
  expect(lock.verifyAppPassword('gizli')).toEqual({ valid: true })
})

test('from the fifth wrong password on, each doubles a wait in which nothing is tried or counted', () => {
  lock.setAppPassword('gizli')
  vi.useFakeTimers()
  try {
    const waits = []
    for (let attempt = 1; attempt <= 12; attempt++) {
      const { valid, retryAfterSeconds = 0 } = lock.verifyAppPassword('yanlış')
      expect(valid).toBe(false)
      waits.push(retryAfterSeconds)
      if (retryAfterSeconds === 0) continue
      // Even the right password is refused during the wait, with the full wait still left because
      // the faked clock stands still.
      expect(lock.verifyAppPassword('gizli')).toEqual({ valid: false, retryAfterSeconds })
      expect(() => lock.removeAppPassword('gizli')).toThrow(`${retryAfterSeconds} saniye`)
      vi.advanceTimersByTime(retryAfterSeconds * 1000)
    }
    // The fifth failure waits 1 second and the tenth 32; the eleventh would wait 64 and is held at
    // 60.
    expect(waits).toEqual([0, 0, 0, 0, 1, 2, 4, 8, 16, 32, 60, 60])
    expect(lock.verifyAppPassword('gizli')).toEqual({ valid: true })
    // The right password has set the count back to zero, so this failure brings no wait.
    expect(lock.verifyAppPassword('yanlış')).toEqual({ valid: false })
  } finally {
    vi.useRealTimers()
  }
})

test('idle minutes outside a day count as never and are refused', () => {
  const readings = ['30', '1440', '2000', 'abc', '2.5'].map(stored => {
    // Written past the setter, which would refuse some of these values.
    setSetting('idle_lock_minutes', stored)
    return lock.getIdleLockMinutes()
  })
  expect(readings).toEqual([30, 1440, 0, 0, 0])
  expect(() => lock.setIdleLockMinutes(1441)).toThrow('1440')
})
