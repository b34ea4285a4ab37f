/*
 * Runs the menu through its page-level calls against a restaurant database and checks the answers,
 * the refusals and the stored product rows. The tests rely on fresh data: literal ids such as 1
 * and 2 are those of the rows created first in the same test.
 */
import { expect, test } from 'vitest'
import type { MenuItemInput } from '../../../shared/api/restoran'
import { expectRefusal, rows } from '../../testing/checks'
import { menu, page, useRestaurant } from '../../testing/restaurant'

useRestaurant()

const products = () => rows('SELECT name, sale_price_kurus, is_service FROM products')
/**
 * Prices are in kurus and stock in thousandths, so this is 20.00 a piece with 6 pieces in stock.
 */
const newCola = () =>
  page.stok.products.create({ name: 'Cola', unit: 'adet', sale_price_kurus: 20_00, opening_stock_milliunit: 6_000 })

test('a service product follows its item; a stock product is never changed', async () => {
  const cola = await newCola()
  const { id } = await menu.items.create({ name: ' Soup ', price_kurus: 80_00, vat_rate: '8.125' })
  await menu.items.update(id, { name: 'Lentil soup', stock_product_id: null })
  await menu.items.bulkUpdatePrices([{ id, price_kurus: 85_00 }])

  // From here the item points to Cola. The service product keeps the name and price it had last,
  // Lentil soup at 85_00, and the later 40_00 reaches the item without touching Cola's 20_00.
  const linked = await menu.items.update(id, { name: 'Drink', stock_product_id: cola.id })
  expect(linked).toMatchObject({ price_kurus: 85_00, vat_rate: 8.125, stock_linked: true, stock_milliunit: 6_000 })
  await menu.items.bulkUpdatePrices([{ id, price_kurus: 40_00 }])
  // An update that leaves out stock_product_id keeps the link, whereas null cuts it.
  expect(await menu.items.update(id, { vat_rate: 0 })).toMatchObject({ vat_rate: 0, product_id: cola.id })

  // Cutting the link gives the item a new service product with its current name and price, so Tea
  // at 40_00 stands beside the old Lentil soup.
  const unlinked = await menu.items.update(id, { name: 'Tea', vat_rate: '', stock_product_id: null })
  expect(unlinked).toMatchObject({ vat_rate: null, stock_linked: false, stock_milliunit: null })
  expect(products()).toEqual([
    ['Cola', 20_00, 0],
    ['Lentil soup', 85_00, 1],
    ['Tea', 40_00, 1],
  ])
  expect(await page.stok.products.list({})).toHaveLength(1)
})

test.each([
  [{ name: ' ' }, 'restoran.err_menu_name_required'],
  [{ name: 'x'.repeat(81) }, 'restoran.err_menu_name_too_long'],
  [{ price_kurus: null }, 'restoran.err_menu_price_invalid'],
  [{ vat_rate: 100.5 }, 'restoran.err_menu_vat_invalid'],
  [{ vat_rate: 'ten' }, 'restoran.err_menu_vat_invalid'],
  [{ category_id: 9 }, 'restoran.err_menu_category_not_found'],
  [{ stock_product_id: 1 }, 'restoran.err_product_not_found'],
] as const)('an item with %j is neither created nor saved', async (wrong, key) => {
  // The soup's own service product takes id 1, so the last case shows that an item can't be linked
  // to a service product.
  const soup = { name: 'Soup', price_kurus: 85_00 }
  const { id } = await menu.items.create(soup)
  await expectRefusal(menu.items.create({ ...soup, ...wrong } as MenuItemInput), key)
  await expectRefusal(menu.items.update(id, wrong as object), key)
})

test('new prices are taken all or none, and an inactive item stays inactive', async () => {
  for (const name of ['Soup', 'Tea']) await menu.items.create({ name, price_kurus: 10_00 })
  // The second id of the batch is now gone. Item 1 comes first in it and would be left at 12_00 if
  // the batch were not undone as a whole.
  await menu.items.delete(2)
  await menu.items.update(1, { is_active: false })
  const prices = [1, 2].map(id => ({ id, price_kurus: 12_00 }))
  await expectRefusal(menu.items.bulkUpdatePrices(prices), 'restoran.err_menu_item_not_found')
  // An update without is_active must not switch the item on again.
  await menu.items.update(1, { name: 'Broth' })
  expect(await menu.items.list({})).toMatchObject([{ price_kurus: 10_00 }])
  expect(await menu.items.list({ is_active: true })).toEqual([])
})

test("a category's name is its own until it is deleted, which leaves its items on the menu", async () => {
  const { id } = await menu.categories.create({ name: 'İçecek' })
  const other = await menu.categories.create({ name: 'Icecek' })
  await menu.items.create({ name: 'Tea', price_kurus: 10_00, category_id: id })
  // Names are compared without case by Turkish rules: İ pairs with i, so this clashes with İçecek,
  // while Icecek did not.
  await expectRefusal(menu.categories.update(other.id, { name: 'içecek' }), 'restoran.err_menu_category_exists')
  // A category doesn't clash with itself, so the case of its name can change.
  await menu.categories.update(id, { name: 'İÇECEK' })
  expect(await menu.items.list({ category_id: other.id })).toEqual([])

  await menu.categories.delete(id)

  expect(await menu.items.list({})).toMatchObject([{ name: 'Tea', category_id: null }])
  // The third category created gets place 3, although just two are left.
  expect(await menu.categories.create({ name: 'İçecek' })).toMatchObject({ sort_order: 3 })
})

// The capitals are in category 1, the others in none.
test.each([
  ['B', 'up', '1', 'aBCdE'],
  ['B', 'up', 'all', 'BaCdE'],
  ['C', 'down', '1', 'aBEdC'],
  ['E', 'down', 'all', 'aBCdE'],
  ['E', 'top', '1', 'aEBCd'],
  ['E', 'top', 'all', 'EaBCd'],
  ['d', 'up', 'none', 'dBCaE'],
  ['d', 'top', '1', 'aBCdE'],
  ['B', 'top', '1', 'aBCdE'],
] as const)('in aBCdE, %s moved %s within %s gives %s', async (moved, direction, scope, order) => {
  await menu.categories.create({ name: 'Capitals' })
  // Creation order gives a to E the ids 1 to 5, which the move below relies on. Capitals sort
  // before "a", so they go into category 1.
  for (const name of 'aBCdE') await menu.items.create({ name, price_kurus: 0, category_id: name < 'a' ? 1 : null })
  const answer = await menu.items.move('aBCdE'.indexOf(moved) + 1, direction, scope)
  const listed = (await menu.items.list({})).map(item => item.name).join('')
  expect([listed, answer.moved]).toEqual([order, order !== 'aBCdE'])
})
