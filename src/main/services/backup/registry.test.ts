import fs from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'
import { dataFolder } from '../../../desktop/paths'
import { useTestDatabase } from '../../testing/testDatabase'
import { getBackupFolderPath, listBackups } from './backupService'
import { addRecord, pruneAutoBackups } from './registry'

useTestDatabase()

test('the list shows what lies in the folder, and forgets automatic records that point elsewhere', async () => {
  fs.mkdirSync(getBackupFolderPath())
  const elsewhere = path.join(dataFolder(), 'auto_elsewhere.sqlite')
  fs.writeFileSync(elsewhere, '')
  const record = { backup_type: 'auto', status: 'success', file_size: 1, message: 'errSystem.backup_auto_ok' } as const
  for (let day = 10; day < 20; day++) addRecord({ ...record, backup_path: elsewhere, created_at: `2024-01-${day}` })
  await pruneAutoBackups()
  expect(listBackups(200)).toEqual([])
  expect(fs.existsSync(elsewhere)).toBe(true)

  const files = [
    ['pre_migration_v20_x.sqlite', 'manual', 'errSystem.backup_desc_pre_migration'],
    ['before_restore_x.sqlite', 'manual', 'errSystem.backup_desc_before_restore'],
    ['auto_x.sqlite', 'auto', 'errSystem.backup_desc_auto'],
    ['from a friend.sqlite', 'manual', 'errSystem.backup_desc_generic'],
    ['unfinished.sqlite.tmp'],
  ]
  files.forEach(([name], index) => {
    const file = path.join(getBackupFolderPath(), name!)
    fs.writeFileSync(file, 'four')
    fs.utimesSync(file, new Date(), new Date(Date.UTC(2025, 0, 20 - index)))
  })
  const listed = () => listBackups().map(row => [path.basename(row.backup_path), row.backup_type, row.message])
  expect(listed()).toEqual(files.slice(0, 4))
  expect(listed()).toEqual(files.slice(0, 4))
  expect(listBackups(1)).toMatchObject([{ file_size: 4, status: 'success', created_at: '2025-01-20T00:00:00.000Z' }])
})
