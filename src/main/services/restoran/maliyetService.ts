/** What a dish costs: ingredients, recipes and overheads. Nothing here writes stock, sales or cash. */

export { computeLineKurus } from './maliyet/arithmetic'
export { getProduct, listProducts } from './maliyet/costedRecipes'
export { createExpense, deleteExpense, listExpenses, updateExpense } from './maliyet/expenses'
export {
  createIngredient,
  deleteIngredient,
  getIngredientHistory,
  listIngredients,
  updateIngredient,
} from './maliyet/ingredients'
export { deleteProduct, duplicateProduct, saveProduct } from './maliyet/recipes'
