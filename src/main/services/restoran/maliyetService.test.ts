import { afterEach, describe, expect, test, vi } from 'vitest'
import type { IngredientInput, RecipeInput } from '../../../shared/api/restoran'
import type { IngredientUnit, LineUnit } from '../../../shared/costRules'
import { getDatabase } from '../../database/db'
import { t } from '../../i18n'
import { expectRefusal, rows } from '../../testing/checks'
import { menu, page, useRestaurant } from '../../testing/restaurant'
import { computeLineKurus } from './maliyetService'

useRestaurant()
afterEach(() => void vi.useRealTimers())

const { ingredients, recipes, expenses, lookUpPrices } = page.restoran.maliyet
const addIngredient = (more: Partial<IngredientInput> = {}) =>
  ingredients.create({ name: 'Meat', unit: 'kg', price_kurus: 100_00, ...more })
const grams = ({ id }: { id: number }, count: number) => ({
  ingredient_id: id,
  quantity_milli: count * 1000,
  unit: 'g' as const,
})

describe('the cost of a line', () => {
  test.each<[number, IngredientUnit, number, number, LineUnit, number]>([
    [20_00, 'kg', 0, 500_000, 'g', 10_00],
    [20_00, 'kg', 500, 500_000, 'g', 10_53],
    [20_00, 'kg', 9900, 1_000, 'kg', 2000_00],
    [30_00, 'lt', 500, 200_000, 'ml', 6_32],
    [12_34, 'adet', 0, 1_500, 'adet', 18_51],
    [1, 'adet', 0, 500, 'adet', 1],
    // Just below 2^53, where binary fractions no longer hold every kuruş on the way.
    [9_999_999_999, 'kg', 0, 899_999_999, 'kg', 8_999_999_989_100_000],
    [9_999_999_999, 'kg', 9899, 8_999_999, 'kg', 8_910_890_098_118_812],
  ])('%i per %s, waste %i: %i thousandths of %s cost %i', (price_kurus, unit, waste_bp, quantity, lineUnit, kurus) => {
    expect(computeLineKurus({ price_kurus, unit, waste_bp }, quantity, lineUnit)).toBe(kurus)
  })

  test('is refused at the limits, and in a unit of another kind', () => {
    const dearest = { price_kurus: 10 ** 10, unit: 'kg', waste_bp: 9900 } as const
    expect(() => computeLineKurus(dearest, 10 ** 9, 'kg')).toThrow(t('restoran.err_maliyet_overflow'))
    expect(() => computeLineKurus(dearest, 1, 'ml')).toThrow(t('restoran.err_maliyet_unit_mismatch'))
  })
})

describe('ingredients', () => {
  test.each([
    [{ name: ' ' }, 'name_required'],
    [{ name: 'x'.repeat(61) }, 'name_too_long'],
    [{ name: 'İNCİR' }, 'ingredient_exists'],
    [{ price_kurus: 10 ** 10 + 1 }, 'price_invalid'],
    [{ price_kurus: null }, 'price_invalid'],
    [{ unit: 'g' }, 'unit_invalid'],
    [{ waste_bp: 9901 }, 'waste_invalid'],
  ] as const)('%j is refused, new or changed', async (data, key) => {
    await addIngredient({ name: 'Incir' })
    const { id } = await addIngredient({ name: 'Flour' })
    await expectRefusal(addIngredient(data as object), `restoran.err_maliyet_${key}`)
    await expectRefusal(ingredients.update(id, data as object), `restoran.err_maliyet_${key}`)
  })

  test('keep one price a day, and tell the last change', async () => {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 1, 23, 30) })
    const { id } = await addIngredient({ price_kurus: 25_00 })
    await ingredients.update(id, { price_kurus: 20_00 })
    expect(await ingredients.list()).toMatchObject([{ last_change_pct: null }])
    vi.setSystemTime(new Date(2026, 2, 2, 0, 30))
    await ingredients.update(id, { waste_bp: 100 })
    expect(await ingredients.history(id)).toHaveLength(1)
    await ingredients.update(id, { price_kurus: 21_50 })
    expect(await ingredients.history(id)).toMatchObject([
      { changed_on: '2026-03-02', price_kurus: 21_50 },
      { changed_on: '2026-03-01', price_kurus: 20_00 },
    ])
    expect(await ingredients.list()).toMatchObject([{ last_change_pct: 7.5, waste_bp: 100 }])
  })

  test('are held by a recipe until its menu item is deleted', async () => {
    const meat = await addIngredient()
    const item = await menu.items.create({ name: 'Kebab', price_kurus: 300_00 })
    const recipe = await recipes.save({
      menu_item_id: item.id,
      lines: [{ ingredient_id: meat.id, quantity_milli: 10 ** 9, unit: 'kg' }],
    })
    expect(await ingredients.list()).toMatchObject([{ in_use: true }])
    await expectRefusal(ingredients.delete(meat.id), 'restoran.err_maliyet_ingredient_in_use')
    await expectRefusal(ingredients.update(meat.id, { unit: 'lt' }), 'restoran.err_maliyet_unit_in_use')
    await expectRefusal(ingredients.update(meat.id, { price_kurus: 10 ** 10 }), 'restoran.err_maliyet_overflow')

    await menu.items.delete(item.id)
    expect(await recipes.list()).toEqual([])
    await expectRefusal(recipes.duplicate(recipe.id), 'restoran.err_maliyet_product_not_found')
    await expectRefusal(recipes.save({ menu_item_id: item.id }), 'restoran.err_menu_item_not_found')
    await ingredients.update(meat.id, { unit: 'lt' })
    await ingredients.delete(meat.id)
    expect(await ingredients.list()).toEqual([])
  })
})

describe('recipes', () => {
  test('carry the rounded share of every active expense', async () => {
    for (const [amount_kurus, divisor] of [
      [30_000_00, 1000],
      [1, 3],
      [1, 2],
    ]) {
      await expenses.create({ name: 'Rent', amount_kurus, divisor })
    }
    const off = await expenses.create({ name: 'Staff', amount_kurus: 5_00, is_active: false })
    expect(await expenses.update(off.id, { divisor: 2 })).toMatchObject({ is_active: 0, share_kurus: 2_50 })
    await expectRefusal(expenses.update(off.id, { divisor: 2.5 }), 'restoran.err_maliyet_divisor_invalid')
    expect(await recipes.save({ name: 'Tea' })).toMatchObject({ material_kurus: 0, cost_kurus: 30_01 })
  })

  test.each([
    [100_00, 62_53, 37_47, 37.5],
    [320_00, 157_60, 162_40, 50.8],
    [320_00, 482_40, -162_40, -50.7],
    [320_00, 482_41, -162_41, -50.8],
    [0, 5_00, -5_00, null],
    [null, 5_00, null, null],
  ])('price %s at cost %i: profit %s, margin %s', async (price_kurus, costKurus, profit_kurus, margin_pct) => {
    const lines = [grams(await addIngredient({ price_kurus: costKurus }), 1000)]
    expect(await recipes.save({ name: 'Dish', price_kurus, lines })).toMatchObject({ profit_kurus, margin_pct })
  })

  test('take the VAT rate of a product or the default only from the menu, and none while VAT is off; a copy keeps it', async () => {
    await page.app.vat.setDefaultRate(10)
    const { id: stock_product_id } = await page.stok.products.create({ name: 'Cola', unit: 'adet', vat_rate: 20 })
    for (const item of [
      { name: 'a menu item', price_kurus: 110_00 },
      { name: 'Drink', price_kurus: 120_00, stock_product_id },
    ]) {
      const { id } = await recipes.save({ menu_item_id: (await menu.items.create(item)).id })
      await recipes.duplicate(id)
    }
    await recipes.save({ name: 'B without rate', price_kurus: 110_00 })
    await recipes.save({ name: 'c with rate', price_kurus: 108_50, vat_rate: 8.5 })
    const netPrices = async () => (await recipes.list()).map(row => [row.name, row.vat_rate, row.net_price_kurus])
    expect((await netPrices()).map(([, rate]) => rate)).toEqual([0, 0, 0, 0, 0, 0])
    await page.app.vat.setEnabled(true)
    expect(await netPrices()).toEqual([
      ['a menu item', 10, 100_00],
      ['a menu item (copy)', 10, 100_00],
      ['B without rate', 0, 110_00],
      ['c with rate', 8.5, 100_00],
      ['Drink', 20, 100_00],
      ['Drink (copy)', 20, 100_00],
    ])
  })

  test('are replaced whole, may change their kind, and are copied under a name that fits', async () => {
    const [meat, salt] = [await addIngredient(), await addIngredient({ name: 'Salt' })]
    const { id } = await recipes.save({ name: 'x'.repeat(60), price_kurus: 1, lines: [grams(meat, 1), grams(salt, 2)] })
    const copy = await recipes.duplicate(id)
    expect(copy).toMatchObject({ name: `${'x'.repeat(53)} (copy)`, lines: [grams(meat, 1), grams(salt, 2)] })
    await recipes.delete(copy.id)
    const item = await menu.items.create({ name: 'Kebab', price_kurus: 300_00 })
    await recipes.save({ id, menu_item_id: item.id, name: 'ignored', lines: [grams(salt, 3)] })
    expect(rows('SELECT menu_item_id, name, price_kurus FROM cost_products WHERE is_deleted = 0')).toEqual([
      [item.id, null, null],
    ])
    expect(rows('SELECT ingredient_id, sort_order FROM cost_product_lines WHERE is_deleted = 0')).toEqual([
      [salt.id, 1],
    ])
    await expectRefusal(recipes.save({ menu_item_id: item.id }), 'restoran.err_maliyet_menu_item_taken')
  })

  const line = grams({ id: 1 }, 1)
  const dear = { quantity_milli: 5 * 10 ** 8, unit: 'kg' }
  test.each([
    [{ id: 9 }, 'product_not_found'],
    [{ lines: 'none' }, 'lines_invalid'],
    [{ lines: Array(51).fill(line) }, 'too_many_lines'],
    [{ lines: [null] }, 'ingredient_not_found'],
    [{ lines: [line, line] }, 'duplicate_ingredient'],
    [{ lines: [{ ...line, quantity_milli: 0 }] }, 'quantity_invalid'],
    [{ lines: [{ ...line, unit: 'gr' }] }, 'unit_invalid'],
    [{ lines: [1, 2].map(ingredient_id => ({ ...dear, ingredient_id })) }, 'overflow'],
    [{ vat_rate: 101 }, 'vat_invalid'],
  ] as const)('refusal %#: %j', async (data, key) => {
    for (const name of ['Saffron', 'Caviar']) await addIngredient({ name, price_kurus: 10 ** 10 })
    await expectRefusal(recipes.save({ name: 'Dish', ...data } as RecipeInput), `restoran.err_maliyet_${key}`)
  })

  test.each(["unit = 'lt'", 'waste_bp = 10000'])('are still listed after %s was set from outside', async change => {
    await recipes.save({ name: 'Dish', lines: [grams(await addIngredient(), 100)] })
    getDatabase().exec(`UPDATE cost_ingredients SET ${change}`)
    expect(await recipes.list()).toMatchObject([{ cost_error: true, material_kurus: 0, line_count: 1 }])
  })

  test('are marked, until it is mended, by an expense whose divisor was set to 0 from outside', async () => {
    await recipes.save({ name: 'Dish' })
    const { id } = await expenses.create({ name: 'Rent', amount_kurus: 100 })
    getDatabase().exec('UPDATE cost_expenses SET divisor = 0')
    expect(await recipes.list()).toMatchObject([{ cost_error: true }])
    await expenses.update(id, { divisor: 4 })
    expect(await recipes.list()).toMatchObject([{ cost_error: false, cost_kurus: 25 }])
  })
})

test('the lookup tells the price of the newest live purchase, and lists what was bought last first', async () => {
  const product = (name: string) => page.stok.products.create({ name, unit: 'kg' })
  const [, meat, milk] = [await product('Apple'), await product('Meat'), await product('Milk 3%')]
  await menu.items.create({ name: 'A dish', price_kurus: 1 })
  const buy = ({ id }: { id: number }, purchase_date: string, unit_price_kurus: number) =>
    page.alis.create({
      purchase_date,
      payment_type: 'cash',
      items: [{ product_id: id, quantity_milliunit: 1000, unit_price_kurus }],
    })
  await buy(meat, '2026-03-02', 540_00)
  await buy(meat, '2026-03-01', 500_00)
  await page.alis.cancel((await buy(milk, '2026-03-03', 30_00)).id)
  const prices = async (query?: string) =>
    (await lookUpPrices(query)).map(row => [row.name, row.last_purchase_price_kurus])
  expect(await prices()).toEqual([
    ['Milk 3%', null],
    ['Meat', 540_00],
    ['Apple', null],
  ])
  expect(await prices(' % ')).toEqual([['Milk 3%', null]])
})
