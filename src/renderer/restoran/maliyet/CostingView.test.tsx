// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CostedRecipeDetail, IngredientListRow, MenuItemRow } from '../../../shared/api/restoran'
import { api } from '../../api'
import { setLanguage } from '../../i18n'
import { press, pressInDialog, type } from '../../testing/user'
import { CostingView } from './CostingView'

vi.mock('../../api', () => import('../../testing/fakeApi'))

const { recipes, ingredients, expenses } = api.restoran.maliyet
const workbook = api.restoran.workbooks.maliyet

const STEW: CostedRecipeDetail = {
  id: 7,
  menu_item_id: null,
  linked: false,
  name: 'Stew',
  own_price_kurus: 100_00,
  own_vat_rate: 8.5,
  price_kurus: 100_00,
  vat_rate: 0,
  vat_applied: false,
  net_price_kurus: 100_00,
  material_kurus: 150_00,
  expense_kurus: 0,
  cost_kurus: 150_00,
  profit_kurus: -50_00,
  margin_pct: -50,
  line_count: 1,
  cost_error: false,
  lines: [
    {
      id: 1,
      ingredient_id: 1,
      ingredient_name: 'Meat',
      ingredient_unit: 'kg',
      quantity_milli: 1_500_000,
      unit: 'g',
      line_kurus: 150_00,
    },
  ],
}

beforeEach(async () => {
  vi.resetAllMocks()
  await setLanguage('en')
  vi.mocked(recipes.list).mockResolvedValue([
    STEW,
    { ...STEW, id: 8, name: 'Toast', linked: true, menu_item_id: 1, cost_error: true },
  ])
  vi.mocked(recipes.get).mockResolvedValue(STEW)
  vi.mocked(recipes.save).mockResolvedValue(STEW)
  vi.mocked(ingredients.list).mockResolvedValue([
    { id: 1, name: 'Meat', unit: 'kg', price_kurus: 100_00, waste_bp: 0, last_change_pct: null },
    { id: 2, name: 'Milk', unit: 'lt', price_kurus: 30_00, waste_bp: 550, last_change_pct: -10 },
  ] as IngredientListRow[])
  vi.mocked(expenses.list).mockResolvedValue([])
  vi.mocked(api.restoran.menu.items.list).mockResolvedValue([
    { id: 1, name: 'Toast', price_kurus: 100_00 },
    { id: 2, name: 'Tea', price_kurus: 15_00 },
  ] as MenuItemRow[])
})
afterEach(cleanup)

async function show(language: 'en' | 'tr' = 'en') {
  await setLanguage(language)
  render(<CostingView />)
  await screen.findByText('Stew')
}
const rowOf = (name: RegExp) => within(screen.getByRole('row', { name }))
const cellsOf = (name: RegExp) =>
  rowOf(name)
    .getAllByRole('cell')
    .map(cell => cell.textContent?.trim())
const pressInRow = (name: RegExp, button: string) => fireEvent.click(rowOf(name).getByRole('button', { name: button }))

test('the products show each menu item once, and no figure that could not be calculated', async () => {
  await show()
  expect(cellsOf(/Stew/)).toEqual(['Stew', '$150.00', '$0.00', '$150.00', '$100.00', '-$50.00', '-50%', 'Edit'])
  expect(cellsOf(/Toast.*Could not be calculated/).slice(1)).toEqual(['—', '—', '—', '$100.00', '—', '—', 'Edit'])
  expect(cellsOf(/Tea/)).toEqual(['Tea', '—', '—', '—', '$15.00', '—', '—', 'Add recipe'])
  expect(screen.getAllByRole('row')).toHaveLength(4)
})

test("a menu item's new recipe refuses half a line, and sends each line in its ingredient's small unit", async () => {
  await show()
  press('Add recipe')
  await screen.findByDisplayValue('Tea — $15.00')
  type('Quantity 1', '200')
  press('+ Add ingredient')
  press('Save')
  await screen.findByText(/Every ingredient line needs/)
  const picker = screen.getByRole('combobox', { name: 'Ingredient 1' })
  fireEvent.change(picker, { target: { value: 'mil' } })
  press('Save')
  await screen.findByText('Recipe saved.')
  expect(vi.mocked(recipes.save).mock.calls).toEqual([
    [{ menu_item_id: 2, lines: [{ ingredient_id: 2, quantity_milli: 200_000, unit: 'ml' }] }],
  ])
})

test.each([true, false])('a stored recipe is saved as it was read, in Turkish, with VAT tracked: %s', async isOn => {
  vi.mocked(api.app.vat.isEnabled).mockResolvedValue(isOn)
  await show('tr')
  pressInRow(/Stew/, 'Düzenle')
  await screen.findByDisplayValue('1500')
  expect(screen.queryByDisplayValue('8,5') !== null).toBe(isOn)
  press('Kaydet')
  await screen.findByText('Reçete kaydedildi.')
  const lines = [{ ingredient_id: 1, quantity_milli: 1_500_000, unit: 'g' }]
  expect(recipes.save).toHaveBeenCalledWith({ id: 7, name: 'Stew', price_kurus: 100_00, vat_rate: 8.5, lines })
})

test('a line whose unit no longer fits shows that unit, and closing its form leaves the focus in the view', async () => {
  vi.mocked(recipes.get).mockResolvedValue({ ...STEW, lines: [{ ...STEW.lines[0]!, unit: 'ml' }] })
  await show()
  pressInRow(/Stew/, 'Edit')
  await screen.findByDisplayValue('ml')
  press('Close')
  expect(document.activeElement?.textContent).toBe('New Recipe')
})

test('deleting a recipe closes the form only when that shows it', async () => {
  await show()
  pressInRow(/Stew/, 'Edit')
  await screen.findByDisplayValue('Stew')
  pressInRow(/Toast/, 'Delete')
  pressInDialog('Delete')
  await waitFor(() => expect(recipes.list).toHaveBeenCalledTimes(4))
  screen.getByDisplayValue('Stew')
  pressInRow(/Stew/, 'Delete')
  pressInDialog('Delete')
  await waitFor(() => expect(screen.queryByDisplayValue('Stew')).toBeNull())
})

test.each([
  ['Ingredients', 'Add Ingredient', 'Name'],
  ['Expenses', 'Add Expense', 'Name'],
  ['Recipes', 'New Recipe', 'Quantity 1'],
])('leaving %s asks about what was typed', async (view, add, field) => {
  await show()
  press(view)
  press(add)
  fireEvent.change(await screen.findByRole('textbox', { name: field }), { target: { value: '12' } })
  press('Products')
  pressInDialog('Cancel')
  screen.getByDisplayValue('12')
  press('Products')
  pressInDialog('Yes, Leave')
  await screen.findByText('Product Costs')
})

test('an import with errors lists fifty and cannot be confirmed; one without loads the view again', async () => {
  const counts = { create: 1, update: 2, unchanged: 0 }
  const totals = { ingredients: counts, recipes: counts, expenses: counts }
  const errors = Array.from({ length: 73 }, (_, row) => ({ sheet: 'Recipes', row, message: 'wrong' }))
  const leftOut = { sheet: 'Expenses', rows: { samples: [], totals: [9], blank: [] }, columns: [] }
  vi.mocked(workbook.selectImportFile).mockResolvedValue({ success: true, token: 'token' })
  vi.mocked(workbook.previewImport)
    .mockResolvedValueOnce({ totals, errors, valid: false, totalRows: 80, leftOut: [] })
    .mockResolvedValueOnce({ totals, errors: [], valid: true, totalRows: 9, leftOut: [leftOut] })
  vi.mocked(workbook.commitImport).mockResolvedValue({ success: true, totals, created: 3, updated: 6 })
  const preview = async () => {
    press(/^Excel/)
    fireEvent.click(screen.getByRole('menuitem', { name: 'Import' }))
    return within(await screen.findByRole('dialog'))
  }
  await show()

  const refused = await preview()
  expect(refused.getAllByRole('listitem')).toHaveLength(50)
  refused.getByText('... and 23 more errors')
  expect(refused.queryByRole('button', { name: 'Confirm' })).toBeNull()
  pressInDialog('Close')

  const accepted = await preview()
  accepted.getByText('Recipes: 1 to add, 2 to update')
  accepted.getByText('Expenses - To skip (rows of totals): 1 (Excel row no.: 9)')
  pressInDialog('Confirm')
  await screen.findByText('Import complete. Added: 3, Updated: 6')
  expect(vi.mocked(workbook.commitImport).mock.calls).toEqual([['token']])
  await waitFor(() => expect(recipes.list).toHaveBeenCalledTimes(2))
})
