// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setLanguage } from '../i18n'
import tr from '../locales/tr/yardim.json'
import { press } from '../testing/user'
import { Yardim } from './Yardim'

// Vitest hoists this call above the imports, so the page under test already loads the fake in
// place of the real api.
vi.mock('../api', () => import('../testing/fakeApi'))

beforeEach(() => {
  setLanguage('tr')
  render(<Yardim />)
})
afterEach(cleanup)

/**
 * Drops the arrow from the button text, so that an open section compares equal to its bare catalog
 * title.
 */
const expanded = () =>
  screen.getAllByRole('button', { expanded: true }).map(button => button.textContent?.replace(/[▲▼]/, ''))
const search = (text: string) => fireEvent.change(screen.getByRole('textbox'), { target: { value: text } })

test('a search without Turkish letters finds texts that have them, and keeps only what matches', () => {
  // Questions start closed even in sections that a search holds open, so only section titles are
  // listed as expanded.
  search('KARSILIKSIZ')
  expect(expanded()).toEqual([tr.section_cari, tr.section_alis_satis, tr.section_cek, tr.section_raporlar])
  screen.getByRole('button', { name: tr.cek_q3 })
  expect(screen.queryByRole('button', { name: tr.cek_q2 })).toBeNull()

  search('cek / senet')
  screen.getByRole('button', { name: tr.cek_q2 })

  search('zzz')
  screen.getByText(tr.no_result)
})

test('a search opens closed sections, and emptying it closes them again', () => {
  press(tr.section_genel)
  expect(screen.queryByRole('button', { name: tr.genel_q0 })).toBeNull()
  // A lone space forces sections open but trims to an empty needle, so nothing is filtered out.
  search(' ')
  press(tr.genel_q0)
  screen.getByText(tr.genel_a0)
  press('Aramayı temizle')
  expect(screen.queryByRole('button', { name: tr.genel_q0 })).toBeNull()
  expect(expanded()).not.toContain(tr.section_genel)
})
