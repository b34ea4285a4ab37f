/*
 * Fills the company with ingredients, their past prices and recipes, then measures the lists, the
 * price lookup, two kinds of save and the preview of two large workbooks. The recipes' lines point
 * to ingredients by number, so the ingredients are written first. The workbooks are made here,
 * chosen through the app's own file dialog and then previewed by the token which that choice
 * returns.
 */
import path from 'node:path'
import { buildStyledWorksheet, type SheetCell, writeSheets } from '../../../src/main/services/workbook/xlsxHelpers'
import type { BenchArea } from '../area'
import type { Stopwatch } from '../stopwatch'

const INGREDIENTS = 300
const RECIPES = 500
const LINES = 20
const SHEET_ROWS = 2000

export default {
  needs: ['trade'],

  fill({ into, next, anyDay }) {
    const [ingredient, price] = [into('cost_ingredients'), into('cost_ingredient_prices')]
    const [recipe, line] = [into('cost_products'), into('cost_product_lines')]
    for (let n = 1; n <= INGREDIENTS; n++) {
      const id = ingredient({ name: `Malzeme ${n}`, unit: 'kg', price_kurus: next(900_00), waste_bp: next(3000) })
      // 120 prices for each ingredient, 36,000 in all. Their days are drawn at random, so row
      // order says nothing about which is the latest.
      for (let month = 0; month < 120; month++)
        price({ ingredient_id: id, price_kurus: next(900_00), changed_on: anyDay() })
    }
    for (let n = 1; n <= RECIPES; n++) {
      const product_id = recipe({ name: `Yemek ${n}`, price_kurus: next(900_00), vat_rate: 10 })
      for (let sort_order = 1; sort_order <= LINES; sort_order++) {
        const ingredient_id = 1 + ((n + sort_order) % INGREDIENTS)
        line({ product_id, ingredient_id, quantity_milli: 1 + next(50_000), unit: 'g', sort_order })
      }
    }
  },

  async measure(bench) {
    await bench.reading(
      '500 recipes of 20 lines',
      ['restoran.maliyet.recipes.list'],
      'SELECT * FROM cost_product_lines',
    )
    await bench.reading('the ingredients', ['restoran.maliyet.ingredients.list'], 'SELECT * FROM cost_ingredients')
    for (const query of ['', 'ürün']) {
      const plain = 'SELECT id, name FROM products WHERE name LIKE ? ORDER BY name'
      // SQLite's LIKE ignores case only for ASCII letters, so the first letter is cut off: "ürün"
      // becomes `%rün%`, which finds "Ürün" as well. An empty query becomes `%%` and matches each
      // name.
      await bench.reading(
        `look up prices for "${query}"`,
        ['restoran.maliyet.lookUpPrices', query],
        plain,
        `%${query.slice(1)}%`,
      )
    }
    // The price differs in each round, so there is a real change to save.
    await bench.saving("save an ingredient's price", round => [
      'restoran.maliyet.ingredients.update',
      1,
      { price_kurus: 100_00 + round },
    ])
    await bench.saving('copy a recipe', round => ['restoran.maliyet.recipes.duplicate', 1 + round])
    await measurePreview(bench, 'menu', {
      'Menu Items': sheet(['Category', 'Item name', 'Price'], n => [`Bölüm ${n % 40}`, `Yeni yemek ${n}`, n]),
    })
    // The sheets belong together: recipe row n uses "Yeni malzeme n", which the first sheet brings
    // in. The names "Yemek 1" to "Yemek 500" are those of recipes that `fill` has written.
    await measurePreview(bench, 'maliyet', {
      Ingredients: sheet(['Name', 'Unit', 'Price'], n => [`Yeni malzeme ${n}`, 'kg', n]),
      Recipes: sheet(['Product', 'Ingredient', 'Quantity', 'Unit'], n => [`Yemek ${n}`, `Yeni malzeme ${n}`, n, 'g']),
      Expenses: sheet(['Name', 'Amount', 'Divisor'], n => [`Gider ${n}`, n, 3000]),
    })
  },
} satisfies BenchArea

function sheet(header: string[], row: (n: number) => SheetCell[]): SheetCell[][] {
  return [header, ...Array.from({ length: SHEET_ROWS }, (_, i) => row(i + 1))]
}

/** A preview does all that a commit does, and leaves the company as it was. */
async function measurePreview(bench: Stopwatch, name: 'menu' | 'maliyet', sheets: Record<string, SheetCell[][]>) {
  const target = { folder: path.join(bench.folder, 'exports', name), fileName: 'full.xlsx' }
  await writeSheets(
    Object.entries(sheets).map(([name, rows]) => ({ ...buildStyledWorksheet({ rows }), name })),
    target,
  )
  // Not awaited yet: the call answers only after the file is chosen, which the double click on the
  // next line does.
  const choice = bench.ui.evaluate(name => window.api.restoran.workbooks[name].selectImportFile(), name)
  await bench.ui.page().getByText(target.fileName).dblclick()
  const { token } = (await choice) as { token: string }
  const preview = () => bench.send([`restoran.workbooks.${name}.previewImport`, token])
  // The three rounds can share one token, since a preview changes nothing.
  await bench.measure(`import 2,000 rows a sheet: ${name}`, preview, undefined, 3)
}
