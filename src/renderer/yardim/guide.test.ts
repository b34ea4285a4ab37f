// @vitest-environment happy-dom
import { describe, expect, test } from 'vitest'
import { catalogs } from '../locales/catalogs'
import en from '../locales/en/yardim.json'
import tr from '../locales/tr/yardim.json'
import { HELP_SECTIONS } from './guide'

const PAGE_LABELS = ['page_title', 'subtitle', 'search_placeholder', 'no_result']

describe.each([
  { language: 'en', guide: en },
  { language: 'tr', guide: tr },
] as const)('the guide in $language', ({ language, guide }) => {
  const entries = Object.entries(guide)

  test('has words for every section, question and answer, and no text is left over', () => {
    const listed = HELP_SECTIONS.flatMap(({ title, items }) => [
      title,
      ...items.flatMap(({ question, answer }) => [question, answer]),
    ])
    const written = entries.filter(([, text]) => text.trim()).map(([key]) => key)
    expect(written.sort()).toEqual([...PAGE_LABELS, ...listed].sort())
  })

  // Whoever renames a button learns here which answers send the user to it.
  test('quotes only what a screen or another question says', () => {
    // What the program asks before its window opens, it asks in English.
    const askedAtStart = catalogs.en.errSystem
    const labels = new Set([catalogs[language], guide, askedAtStart].flatMap(textsIn).map(wordsOf))
    const strays = entries.flatMap(([key, text]) =>
      (text.match(/"[^"]+"/g) ?? []).filter(quote => !labels.has(wordsOf(quote))).map(quote => `${key}: ${quote}`),
    )
    expect(strays).toEqual([])
  })
})

function textsIn(node: object): string[] {
  return Object.values(node).flatMap(value => (typeof value === 'string' ? value : textsIn(value)))
}

/** Without signs and figures: "Running (port {{port}})" is quoted as "Running", "{{count}} ready" as "2 ready". */
function wordsOf(label: string): string {
  return label
    .replace(/\([^()]*\{\{.*?\)|\{\{.*?\}\}/g, '')
    .replace(/\P{L}+/gu, ' ')
    .trim()
}
