import { expect, test } from 'vitest'
import { useTestDatabase } from '../testing/testDatabase'
import { getDatabase } from './db'
import { likeParam } from './likeEscape'

useTestDatabase()

test.each([
  ['100%_A\\b', 'indirim 100%_a\\B var', 'indirim 100 xa\\b var'],
  ['İNCİR', 'Kuru ıncır', 'encir'],
])('%s is found in "%s" but not in "%s"', (search, found, other) => {
  const match = getDatabase().prepare("SELECT tr_lower(?) LIKE ? ESCAPE '\\'").pluck()
  expect([found, other].map(text => match.get(text, likeParam(search)))).toEqual([1, 0])
})
