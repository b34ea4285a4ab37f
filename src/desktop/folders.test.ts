import fs from 'node:fs'
import { expect, test } from 'vitest'
import { createFolder } from './folders'
import { testFolder } from './testSystem'

test.each([
  [' Yedekler 2026 ', ['Yedekler 2026']],
  ['Deniz Ltd. Şti. .', ['Deniz Ltd. Şti']],
  ['...', []],
  ['../Yedek', []],
  ['a:b', []],
  ['a\\b', []],
  ['Con', []],
  ['lpt1.eski', []],
  ['Konya', ['Konya']],
])("a new folder called '%s' becomes %j", async (name, made) => {
  const parent = testFolder()
  expect((await createFolder(parent, name)) !== null).toBe(made.length > 0)
  expect(fs.readdirSync(parent)).toEqual(made)
})
