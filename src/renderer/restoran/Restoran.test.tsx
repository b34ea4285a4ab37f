// @vitest-environment happy-dom
import { act, fireEvent, render, screen } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import type { OpenTabDetail } from '../../shared/api/restoran'
import { api } from '../api'
import { setLanguage, t } from '../i18n'
import { chooseTab, press, pressInDialog, type } from '../testing/user'
import { Restoran } from './Restoran'
import { loadTables } from './tables/loadTables'
import { core, dish, line, settle, tabOf, useFakeRestaurant } from './testing'

vi.mock('../api', () => import('../testing/fakeApi'))
useFakeRestaurant()

const tablesNamed = (...names: string[]) => names.map((name, index) => ({ id: index + 1, name, sort_order: index }))

beforeEach(() => {
  core.tables.list.mockResolvedValue(tablesNamed('1', '2', '4'))
  core.tabs.list.mockResolvedValue([])
  vi.mocked(api.stok.products.listChoices).mockResolvedValue([])
})

async function showSection(name: string): Promise<void> {
  render(<Restoran />)
  chooseTab(name)
  await settle()
}

test.each([
  ['["Bahçe"," 2"]', '5', ['Bahçe', ' 2']],
  ['["Bahçe"," "]', '2', ['1', '2']],
  ['no JSON', '2', []],
  ['[]', '61', []],
  ['[]', '2.5', []],
  ['[]', '-1', []],
])('the earlier names %s with the count %s are taken over as %j, and forgotten', async (names, count, expected) => {
  localStorage.setItem('restoran_table_names', names)
  localStorage.setItem('restoran_table_count', count)
  core.tables.list.mockResolvedValue([])
  core.tables.import.mockRejectedValueOnce(new Error('Disk full')).mockResolvedValue({ imported: true, tables: [] })
  await expect(loadTables()).rejects.toThrow()
  await loadTables()
  expect(core.tables.import).toHaveBeenLastCalledWith(expected)
  expect(localStorage.getItem('restoran_table_names') ?? localStorage.getItem('restoran_table_count')).toBeNull()
})

test('tabs stand on their tables or after them, and a new table takes the first free number', async () => {
  const tab = (id: number, table_no: string) => ({ id, table_no, remaining_kurus: 75_00, item_count: 1 })
  core.tabs.list.mockResolvedValue([tab(1, 'Takeaway'), tab(2, ' 2 ')] as never)
  await showSection('Tables')
  const tiles = [...document.querySelectorAll('.tile')].map(tile => [
    tile.firstChild!.textContent,
    tile.matches('.busy'),
  ])
  expect(tiles).toEqual([
    ['1', false],
    [' 2 ', true],
    ['4', false],
    ['Takeaway', true],
    ['+', false],
  ])
  screen.getByText('Free: 2 · Occupied: 2')
  press('Add Table')
  await settle()
  expect(core.tables.create).toHaveBeenCalledExactlyOnceWith('3')
})

test('a table that opens late does not take the place of the one that was tapped after it', async () => {
  core.tabs.list.mockResolvedValue([{ id: 7, table_no: '4', remaining_kurus: 75_00, item_count: 1 }] as never)
  core.tabs.get.mockResolvedValue(tabOf([line(1, 'Kebab', 320_00)]))
  let open = (_tab: OpenTabDetail) => {}
  core.tabs.open.mockReturnValue(new Promise(resolve => (open = resolve)))
  await showSection('Tables')
  press(/^1 ?Free/)
  press(/^4/)
  await settle()
  await act(async () => open(tabOf([], { id: 8, table_no: '1' })))
  screen.getByRole('heading', { name: 'Tab: 4' })
  expect(core.tabs.discardEmpty).toHaveBeenCalledExactlyOnceWith(8)
})

test('a tab that is cancelled late does not close the next one', async () => {
  const open = [
    { id: 7, table_no: '4' },
    { id: 8, table_no: '2' },
  ]
  core.tabs.list.mockResolvedValue(open.map(tab => ({ ...tab, remaining_kurus: 75_00, item_count: 1 })) as never)
  core.tabs.get.mockImplementation(async id =>
    tabOf(
      [line(1, 'Kebab', 320_00)],
      open.find(tab => tab.id === id),
    ),
  )
  let answer = (_: { success: true }) => {}
  core.tabs.cancel.mockReturnValue(new Promise(resolve => (answer = resolve)))
  await showSection('Tables')
  press(/^4/)
  await settle()
  press('Tab actions')
  fireEvent.click(screen.getByRole('menuitem', { name: 'Cancel Tab' }))
  pressInDialog('Cancel Tab')
  fireEvent.keyDown(document, { key: 'Escape' })
  press('Back to Tables')
  await settle()
  press(/^2/)
  await settle()
  await act(async () => answer({ success: true }))
  screen.getByRole('heading', { name: 'Tab: 2' })
})

test('a refused table name stays in its field; the old one sends nothing', async () => {
  core.tables.list.mockResolvedValue(tablesNamed('1'))
  core.tables.rename.mockRejectedValue(new Error('Name in use.'))
  await showSection('Tables')
  press('Rename table')
  expect(screen.queryByRole('button', { name: 'Delete' })).toBeNull()
  type('Table Name', ' Teras ')
  press('Save')
  await screen.findByText('Name in use.')
  type('Table Name', ' 1')
  press('Save')
  screen.getByRole('button', { name: /^1 ?Free/ })
  expect(core.tables.rename).toHaveBeenCalledExactlyOnceWith(1, 'Teras')
})

test('an item saved unchanged in Turkish keeps its fractional rate and its inactive product', async () => {
  setLanguage('tr')
  vi.mocked(api.app.vat.isEnabled).mockResolvedValue(true)
  vi.mocked(api.app.vat.getDefaultRate).mockResolvedValue(10)
  const link = { stock_linked: true, product_id: 5, product_name: 'Eski Kola' }
  core.menu.items.list.mockResolvedValue([dish(1, 'Kola', { price_kurus: 1_250_00, vat_rate: 8.125, ...link })])
  await showSection('Menü')
  press(t('common.edit'))
  screen.getByDisplayValue('8,125')
  screen.getByDisplayValue('Eski Kola')
  press(t('common.save'))
  await settle()
  expect(core.menu.items.update.mock.calls).toEqual([
    [1, { name: 'Kola', price_kurus: 1_250_00, category_id: null, stock_product_id: 5, vat_rate: 8.125 }],
  ])
})

test('an item without a rate shows the one its tab will take: of the linked product, else the default', async () => {
  vi.mocked(api.app.vat.isEnabled).mockResolvedValue(true)
  vi.mocked(api.app.vat.getDefaultRate).mockResolvedValue(1)
  const link = { stock_linked: true, product_id: 5, product_name: 'Ayran', product_vat_rate: 10 }
  core.menu.items.list.mockResolvedValue([dish(1, 'Ayran', link), dish(2, 'Soup')])
  await showSection('Menu')
  const rates = screen.getAllByRole<HTMLTableRowElement>('row').map(row => row.cells[3]!.textContent)
  expect(rates).toEqual(['VAT', '10%', 'Default (1%)'])
})

test('a new item starts in the chosen category, needs a price, and has no rate while VAT is off', async () => {
  await showSection('Menu')
  press('Mains')
  press('Add Item')
  type(/^Item name/, ' Water ')
  press('Save')
  screen.getByText('Enter a valid price.')
  type(/^Price/, '0')
  press('Save')
  await settle()
  expect(core.menu.items.create.mock.calls).toStrictEqual([
    [{ name: 'Water', price_kurus: 0, category_id: 1, stock_product_id: null }],
  ])
})

test("quick notes that couldn't be read are not overwritten", async () => {
  core.quickNotes.get.mockRejectedValue(new Error(''))
  await showSection('Menu')
  type('New label', 'hot')
  fireEvent.submit(screen.getByLabelText('New label').closest('form')!)
  screen.getByText('Could not load quick notes.')
  expect(core.quickNotes.set).not.toHaveBeenCalled()
})

test('typed prices are asked about before leaving; a bad one stops all, also in a hidden row', async () => {
  core.menu.items.bulkUpdatePrices.mockResolvedValue({ success: true, count: 1 })
  await showSection('Menu Prices')
  type('New Price Kebab', '350')
  type('New Price Çay', 'x')
  chooseTab('Tables')
  pressInDialog('Cancel')
  type('Search products...', 'keb')
  press('Save Prices')
  await screen.findByText('Invalid price: Çay')

  type('Search products...', '')
  type('New Price Çay', '320')
  press('Save Prices')
  await screen.findByText('Updated the price of 1 products.')
  expect(core.menu.items.bulkUpdatePrices).toHaveBeenCalledExactlyOnceWith([{ id: 1, price_kurus: 350_00 }])
  chooseTab('Tables')
  await screen.findByText('Free: 3 · Occupied: 0')
})
