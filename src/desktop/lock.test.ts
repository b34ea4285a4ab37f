import fs from 'node:fs'
import path from 'node:path'
import { afterEach, expect, test } from 'vitest'
import { releaseLock, takeLock } from './lock'
import { testFolder } from './testSystem'

afterEach(releaseLock)

test('a lock file that a power cut has filled stops no start, and still keeps a second one out', () => {
  const folder = testFolder()
  fs.writeFileSync(path.join(folder, 'running.lock'), Buffer.alloc(4096, 'x'))
  expect([takeLock(folder, () => {}), takeLock(folder, () => {})]).toEqual([true, false])
})
