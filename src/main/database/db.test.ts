import { expect, test } from 'vitest'
import { useTestDatabase } from '../testing/testDatabase'
import { getDatabase, inTransaction, statement } from './db'

useTestDatabase()
test('a', () => {
  expect(statement('select count(*) n from cash_accounts').get()).toEqual({ n: 1 })
  const t = performance.now()
  for (let i = 0; i < 1000; i++) inTransaction(() => inTransaction(() => 1))
  console.log(performance.now() - t)
  expect(getDatabase().pragma('user_version')).toEqual([{ user_version: 0 }])
})
test('b', () => {
  expect(statement('select value from app_settings order by id').all()).toMatchInlineSnapshot(`
    [
      {
        "value": "1",
      },
      {
        "value": "Velmo Ön Rudoreze",
      },
      {
        "value": "TRY",
      },
      {
        "value": "27",
      },
    ]
  `)
})
