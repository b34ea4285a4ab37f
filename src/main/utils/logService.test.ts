import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { setLogFolder } from '../../desktop/paths'
import { log, logFilePath } from './logService'

test('a full log file is moved aside, and one older file is kept', () => {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'velmo-log-'))
  onTestFinished(() => fs.rmSync(folder, { recursive: true }))
  setLogFolder(path.join(folder, 'logs'))
  const olderFile = path.join(folder, 'logs', 'main.old.log')

  log.info('[A] first', { count: 1 })
  expect(fs.readFileSync(logFilePath(), 'utf8')).toMatch(
    /^\[\d{4}-\d\d-\d\d \d\d:\d\d:\d\d\] \[info\] \[A\] first \{ count: 1 \}\n$/,
  )
  for (const line of ['second', 'third']) {
    fs.truncateSync(logFilePath(), 10 * 1024 * 1024)
    log.warn(line)
    expect(fs.readFileSync(logFilePath(), 'utf8')).toMatch(new RegExp(`^\\[.*\\] \\[warn\\] ${line}\\n$`))
    expect(fs.statSync(olderFile).size).toBe(10 * 1024 * 1024)
  }
  expect(fs.readdirSync(path.dirname(olderFile))).toEqual(['main.log', 'main.old.log'])
})
