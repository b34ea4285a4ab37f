import type { Done } from '../../../../shared/api/contract'
import type { Ingredient, IngredientInput, IngredientListRow, IngredientPrice } from '../../../../shared/api/restoran'
import { INGREDIENT_UNITS } from '../../../../shared/costRules'
import { foldText } from '../../../../shared/textFold'
import { inTransaction, statement } from '../../../database/db'
import { hasRow, markDeleted, timeStamp } from '../../../database/rows'
import { t } from '../../../i18n'
import { todayLocal } from '../../../utils/dateUtils'
import { insertRow, updateRow } from '../rows'
import { percentOf } from './arithmetic'
import { checkedName, checkedNumber, checkedUnit, requireLive } from './checks'
import { FROM_USED_LINES, findIngredientLineConflicts, listUsedLines } from './usedLines'

const NEWEST_FIRST = 'ORDER BY changed_on DESC, id DESC'
const HISTORY = `SELECT id, price_kurus, changed_on FROM cost_ingredient_prices WHERE ingredient_id = ? ${NEWEST_FIRST}`
const NEWEST_PRICE = `SELECT price_kurus FROM cost_ingredient_prices WHERE ingredient_id = ingredient.id ${NEWEST_FIRST} LIMIT 1`

export function listIngredients(): IngredientListRow[] {
  return statement<Ingredient & { latest: number; previous: number | null; in_use: 0 | 1 }>(
    `SELECT *, (${NEWEST_PRICE}) AS latest, (${NEWEST_PRICE} OFFSET 1) AS previous,
      EXISTS (SELECT 1 ${FROM_USED_LINES} AND line.ingredient_id = ingredient.id) AS in_use
    FROM cost_ingredients ingredient WHERE is_deleted = 0 ORDER BY name COLLATE NOCASE, id`,
  )
    .all()
    .map(({ latest, previous, in_use, ...ingredient }) => ({
      ...ingredient,
      last_change_pct: previous === null ? null : percentOf(latest - previous, previous),
      in_use: in_use === 1,
    }))
}

/** An import has looked the name up already; comparing each of its names with all others would take seconds. */
export function createIngredient(data: Partial<IngredientInput>, { isNameFree = false } = {}): Ingredient {
  const columns = parseIngredientData(data, { price_kurus: 0, waste_bp: 0 })
  if (!isNameFree) refuseTakenName(columns.name)
  return inTransaction(() => {
    const id = insertRow('cost_ingredients', columns)
    recordPrice(id, columns.price_kurus)
    return requireIngredient(id)
  })
}

/** An import checks the recipes' lines only at its end, since it may replace them too. */
export function updateIngredient(
  id: number,
  changes: Partial<IngredientInput>,
  { deferLineChecks = false } = {},
): Ingredient {
  const stored = requireIngredient(id)
  const columns = parseIngredientData(changes, stored)
  if (foldText(columns.name) !== foldText(stored.name)) refuseTakenName(columns.name)
  if (!deferLineChecks && changesCost(columns, stored)) refuseLineConflicts({ id, ...columns })
  return inTransaction(() => {
    updateRow('cost_ingredients', id, columns)
    if (columns.price_kurus !== stored.price_kurus) recordPrice(id, columns.price_kurus)
    return requireIngredient(id)
  })
}

/** Its price history stays. */
export function deleteIngredient(id: number): Done {
  requireIngredient(id)
  if (listUsedLines([id]).length > 0) throw new Error(t('restoran.err_maliyet_ingredient_in_use'))
  markDeleted('cost_ingredients', id)
  return { success: true }
}

export function getIngredientHistory(id: number): IngredientPrice[] {
  requireIngredient(id)
  return statement<IngredientPrice>(HISTORY).all(id)
}

export function requireIngredient(id: unknown): Ingredient {
  return requireLive<Ingredient>('ingredient', id)
}

function parseIngredientData(data: Partial<IngredientInput>, before: Partial<IngredientInput>): IngredientInput {
  const { name = before.name, price_kurus = before.price_kurus, unit = before.unit, waste_bp = before.waste_bp } = data
  return {
    name: checkedName(name),
    price_kurus: checkedNumber(price_kurus, 'price'),
    unit: checkedUnit(unit, INGREDIENT_UNITS),
    waste_bp: checkedNumber(waste_bp, 'waste'),
  }
}

function refuseTakenName(name: string): void {
  const isTaken = hasRow('cost_ingredients WHERE is_deleted = 0 AND tr_lower(name) = ?', foldText(name))
  if (isTaken) throw new Error(t('restoran.err_maliyet_ingredient_exists'))
}

function changesCost(next: IngredientInput, stored: IngredientInput): boolean {
  return next.price_kurus !== stored.price_kurus || next.unit !== stored.unit || next.waste_bp !== stored.waste_bp
}

function refuseLineConflicts(changed: IngredientInput & { id: number }): void {
  const [conflict] = findIngredientLineConflicts([changed])
  if (conflict) throw new Error(t(`restoran.err_maliyet_${conflict.reason}`))
}

/** One price a day: a correction replaces the slip that it corrects. */
function recordPrice(ingredientId: number, priceKurus: number): void {
  const today = todayLocal()
  const newest = statement<IngredientPrice>(HISTORY).get(ingredientId)
  if (newest?.price_kurus === priceKurus) return
  if (newest?.changed_on === today) {
    statement('UPDATE cost_ingredient_prices SET price_kurus = ? WHERE id = ?').run(priceKurus, newest.id)
    return
  }
  statement(
    'INSERT INTO cost_ingredient_prices (ingredient_id, price_kurus, changed_on, created_at) VALUES (?, ?, ?, ?)',
  ).run(ingredientId, priceKurus, today, timeStamp())
}
