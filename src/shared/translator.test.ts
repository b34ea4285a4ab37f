/*
 * Checks fallback, plural choice and the filling of placeholders against a small mocked catalog.
 * Vitest lifts the mock above the imports, and it has to come first because the translator
 * flattens the catalogs once, while it loads.
 */
import { expect, test, vi } from 'vitest'
import { type TextKey, translate } from './translator'

// A catalog of our own, since the real Turkish one lacks nothing to fall back for.
vi.mock('../renderer/locales/catalogs', () => ({
  catalogs: {
    tr: {
      a: { saved: '{{from}} konumundan {{to}} konumuna', items_one: '{{count}} ürün', items_other: '{{count}} ürün' },
    },
    en: {
      a: {
        saved: 'from {{from}} to {{to}}',
        items_one: '{{count}} item',
        items_other: '{{count}} items',
        only_english: 'English',
        group: { deep: 'Deep' },
      },
    },
  },
}))
/**
 * The mock changes values but no types, so its keys need a cast to pass as TextKey.
 */
const text = (key: string) => key as TextKey

test('values are inserted as they are, even when they look like placeholders or patterns', () => {
  // The inserted {{to}} stays because filled-in text is not scanned again, and $& stays because a
  // replacer function's result is taken literally.
  expect(translate('en', text('a.saved'), { from: '{{to}}', to: "$& $1 $' C:\\" })).toBe("from {{to}} to $& $1 $' C:\\")
  expect(translate('en', text('a.saved'), { from: 0, other: 'x' })).toBe('from 0 to {{to}}')
})

test('a plural text follows the count and the language', () => {
  const itemsIn = (language: 'tr' | 'en') => [0, 1, 2].map(count => translate(language, text('a.items'), { count }))
  expect(itemsIn('en')).toEqual(['0 items', '1 item', '2 items'])
  expect(itemsIn('tr')).toEqual(['0 ürün', '1 ürün', '2 ürün'])
})

test('a text that a language lacks comes from English, and an unknown one shows its key', () => {
  expect(translate('tr', text('a.only_english'))).toBe('English')
  expect(translate('tr', text('a.group.deep'))).toBe('Deep')
  // With a count, the plural endings are tried too, in both languages, before the key itself is
  // shown.
  expect(translate('tr', text('a.unknown'), { count: 1 })).toBe('a.unknown')
})
