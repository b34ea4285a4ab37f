import { afterEach, expect, it, vi } from 'vitest'
import { desktop } from '../../../desktop'
import { log } from '../../utils/logService'
import { normalizeListingUrl } from './listingUrl'
import { openListingUrl, openMapsUrl } from './openLinks'

afterEach(() => {
  vi.restoreAllMocks()
})

function opens(open: (url: string) => void, url: string): boolean {
  // A browser that never answers: the request must not wait for it.
  const browser = vi.spyOn(desktop, 'openExternal').mockReturnValue(new Promise(() => {}))
  try {
    open(url)
  } catch {
    expect(browser).not.toHaveBeenCalled()
  }
  return browser.mock.calls.length > 0
}

it.each([
  ['  ', null],
  [' example.com/ilan?no=1 ', 'https://example.com/ilan?no=1'],
  ['//example.com', 'https://example.com'],
  ['example.com:8080/a', 'https://example.com:8080/a'],
  ['HTTP://Example.com/ç', 'HTTP://Example.com/ç'],
])('stores the listing link %j as %j', (typed, stored) => {
  expect(normalizeListingUrl(typed)).toBe(stored)
})

it.each([
  'javascript:alert(1)',
  'file:///etc/passwd',
  'ftp://example.com',
  'https://user:secret@example.com',
  'example.com@evil.org',
  'https://localhost/a',
  `example.com/${'a'.repeat(1981)}`,
])('neither stores nor opens the listing link %.40s', link => {
  expect(() => normalizeListingUrl(link)).toThrow()
  expect(opens(openListingUrl, link)).toBe(false)
})

it.each([
  ['https://maps.app.goo.gl/abc', true],
  ['https://goo.gl/maps/abc', true],
  ['https://WWW.Google.com.tr:443/maps', true],
  ['https://maps.google.co.uk/maps/place/x', true],
  ['https://goo.gl/abc', false],
  ['https://www.goo.gl/maps/abc', false],
  ['https://google.com/mapsfoo', false],
  ['https://google.com/maps/../url?q=https://example.org', false],
  ['https://google.com.example.org/maps', false],
  ['https://notgoogle.com/maps', false],
  ['https://google.de/maps', false],
  ['https://google.com:8443/maps', false],
  ['https://a:b@google.com/maps', false],
  ['http://google.com/maps', false],
  ['javascript://google.com/maps/%0Aalert(1)', false],
  ['file://google.com/maps', false],
])('map link %s opens: %s', (link, isOpened) => {
  expect(opens(openMapsUrl, link)).toBe(isOpened)
})

it('logs a browser that fails to start', async () => {
  vi.spyOn(desktop, 'openExternal').mockRejectedValue(new Error('no browser'))
  const logged = vi.spyOn(log, 'error').mockImplementation(() => {})
  openListingUrl('https://example.com')
  await vi.waitFor(() => expect(logged).toHaveBeenCalledOnce())
})
