import { expect, test } from 'vitest'
import { useTestDatabase } from '../testing/testDatabase'
import { getDatabase } from './db'
import { contains, likeParam } from './likeEscape'

useTestDatabase()

test.each([
  ['100%_A\\b', 'indirim 100%_a\\B var', 'indirim 100 xa\\b var'],
  ['İNCİR', 'Kuru ıncır', 'encir'],
  ['şiş', 'Adana ŞİŞ', 'Adana sis'],
  ['ÇAY', 'Demli çay', 'Kızılay'],
  ['kg', '5 \u212aG', '5 mg'],
  ['🍕 pizza', 'Büyük 🍕 PİZZA', 'Büyük 🍔 pizza'],
  ['null', 'Nullable', null],
  ['ali veli', 'Can, Ali  Veli', 'Ali ve Veli'],
  ['ali can', 'Ali\nCan', 'Alican'],
  ['ali can', 'Ali\tCan', 'Ali Ay Can'],
  [' ALİ\tVELİ', 'Ay ali\u00a0\nveli', 'Ay aliveli'],
])('%s is found in "%s" but not in "%s"', (search, found, other) => {
  const matches = getDatabase().prepare(`SELECT value FROM json_each(@texts) WHERE ${contains('value', 'search')}`)
  expect(matches.pluck().all({ texts: JSON.stringify([found, other]), search: likeParam(search) })).toEqual([found])
})
