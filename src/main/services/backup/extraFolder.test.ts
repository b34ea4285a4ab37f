import fs from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'
import { dataFolder } from '../../../desktop/paths'
import { useTestDatabase } from '../../testing/testDatabase'
import { setSetting } from '../settings/settingsStore'
import { createAutoBackup, createManualBackup, getBackupStatus, setExtraBackupDir } from './backupService'

useTestDatabase()

test('the extra folder gets every backup and loses only old automatic copies of this program', async () => {
  const folder = path.join(dataFolder(), 'usb', 'yedek')
  expect(await setExtraBackupDir(folder)).toEqual({ success: true, dir: folder })
  const copies = Array.from({ length: 8 }, (_, i) => `auto_velmo_on_rudoreze_backup_2024-03-0${i + 1}_09-05-03.sqlite`)
  const ofWrongClock = 'auto_velmo_on_rudoreze_backup_2999-03-01_09-05-03.sqlite'
  const abandoned = 'velmo_on_rudoreze_backup_2024-03-01_09-05-03.sqlite.tmp'
  const growing = 'auto_velmo_on_rudoreze_backup_2024-03-01_09-05-04.sqlite.tmp'
  const others = ['auto_rental.sqlite', 'velmo_on_rudoreze_backup_2020-01-01_00-00-00.sqlite', growing]
  for (const name of [...copies, ofWrongClock, abandoned, ...others]) fs.writeFileSync(path.join(folder, name), '')
  fs.utimesSync(path.join(folder, abandoned), 0, 0)

  const made = [await createAutoBackup(), await createManualBackup()].map(backup => path.basename(backup.path!))
  expect(fs.readdirSync(folder).sort()).toEqual([...copies.slice(2), ...others, ...made].sort())
  expect(getBackupStatus().extraLastCopy).toMatchObject({ ok: true })
})

test('a lost drive spoils no backup but is remembered until the folder is cleared', async () => {
  const drive = path.join(dataFolder(), 'usb')
  await setExtraBackupDir(drive)
  fs.rmdirSync(drive)
  fs.writeFileSync(drive, 'no folder any more')
  expect(await createManualBackup()).toMatchObject({ success: true })
  expect(getBackupStatus()).toMatchObject({ extraBackupDir: drive, extraLastCopy: { ok: false } })

  expect(await setExtraBackupDir(path.join(drive, 'below'))).toMatchObject({ success: false })
  expect(getBackupStatus().extraBackupDir).toBe(drive)
  setSetting('extra_backup_last', 'not JSON')
  expect(getBackupStatus().extraLastCopy).toBeNull()
  expect(await setExtraBackupDir(null)).toEqual({ success: true, dir: null })
  expect(getBackupStatus()).toMatchObject({ extraBackupDir: null, extraLastCopy: null })
})
