import { describe, expect, test } from 'vitest'
import { userErrorMessage } from '../utils/userErrorMessage'
import { catalogs } from './catalogs'

const en = textsOf(catalogs.en)
const tr = textsOf(catalogs.tr)

describe('the catalogs', () => {
  test('hold the same keys, none of them without words', () => {
    expect([...tr.keys()].sort()).toEqual([...en.keys()].sort())
    expect([...en, ...tr].filter(([, text]) => text.trim() === '')).toEqual([])
  })

  test('fill the same placeholders', () => {
    const differing = [...en].filter(([key, text]) => placeholdersIn(text) !== placeholdersIn(tr.get(key) ?? ''))
    expect(differing).toEqual([])
  })

  test('word no refusal so that it passes for a technical error and is hidden from the user', () => {
    // These two are shown as they are: the title of the fatal error box and the answer to choosing a backup folder.
    const shownUnfiltered = ['errSystem.fatal_error_title', 'errSystem.backup_extra_dir_invalid']
    const hidden = [...en, ...tr].filter(
      ([key, text]) => /^err|\.err_/.test(key) && userErrorMessage(new Error(text), '') !== text.trim(),
    )
    expect(hidden.map(([key]) => key).filter(key => !shownUnfiltered.includes(key))).toEqual([])
  })
})

/** Every text by its full key; the texts of a list count by their position. */
function textsOf(node: object, prefix = ''): Map<string, string> {
  return new Map(
    Object.entries(node).flatMap(([key, value]) =>
      typeof value === 'string' ? [[prefix + key, value] as const] : [...textsOf(value, `${prefix}${key}.`)],
    ),
  )
}

function placeholdersIn(text: string): string {
  return [...new Set(text.match(/\{\{.*?\}\}/g))].sort().join(' ')
}
