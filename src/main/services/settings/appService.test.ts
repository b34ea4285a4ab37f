/*
 * Checks three separate things against a test database: when the setup guide counts as done, which
 * part of the log is copied, and which VAT rate a line gets.
 */
import fs from 'node:fs'
import path from 'node:path'
import { expect, test, vi } from 'vitest'
import { desktop } from '../../../desktop'
import { dataFolder, setLogFolder } from '../../../desktop/paths'
import { getDatabase } from '../../database/db'
import { useTestDatabase } from '../../testing/testDatabase'
import { copyRecentLog, getSetupCompleted, setSetupCompleted } from './appService'
import { getSetting } from './settingsStore'
import { getDefaultVatRate, resolveLineVatRate, setDefaultVatRate, setVatEnabled } from './vatSettings'

useTestDatabase()

test('whoever has data needs no setup guide, unless it was asked for', () => {
  expect(getSetupCompleted()).toBe(false)
  // An empty database gives false without storing it, so data that arrives later can still change
  // the answer.
  expect(getSetting('setup_completed')).toBeNull()
  // The product is marked as deleted and still counts, since any row shows that the program has
  // been used.
  getDatabase().exec(
    `INSERT INTO products (name, unit, is_deleted, created_at, updated_at) VALUES ('Çay', 'kg', 1, '2026-01-01', '2026-01-01')`,
  )
  expect(getSetupCompleted()).toBe(true)
  expect(getSetting('setup_completed')).toBe('1')
  // The stored answer now goes before the data, which is how the guide can be asked for again.
  setSetupCompleted(false)
  expect(getSetupCompleted()).toBe(false)
})

test('the newest 50 lines of the log go to the clipboard', async () => {
  const copyText = vi.spyOn(desktop, 'copyText').mockResolvedValue()
  setLogFolder(dataFolder())
  expect(await copyRecentLog()).toEqual({ success: false, lines: 0 })
  const lines = Array.from({ length: 60 }, (_, i) => `line ${i}`)
  fs.writeFileSync(path.join(dataFolder(), 'main.log'), `${lines.join('\n')}\n`)
  expect(await copyRecentLog()).toEqual({ success: true, lines: 50 })
  expect(copyText).toHaveBeenCalledWith(lines.slice(10).join('\n'))
})

test('a line takes its product’s VAT rate, then the default, and none while VAT is off', () => {
  setDefaultVatRate(8.5)
  setVatEnabled(false)
  expect(resolveLineVatRate(18)).toBe(0)
  setVatEnabled(true)
  // A rate of 0 is a rate of its own and stays 0; only null and undefined fall back to the
  // default.
  expect([18, 0, null, undefined].map(resolveLineVatRate)).toEqual([18, 0, 8.5, 8.5])
  expect(() => setDefaultVatRate(101)).toThrow('0 ile 100')
  expect(getDefaultVatRate()).toBe(8.5)
})
