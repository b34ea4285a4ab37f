import { api } from '../api'

/** What is owed for these properties and goes with them. A failed look stops no question. */
export async function findDebts(propertyIds: number[]): Promise<{ debtKurus?: number }> {
  const debts = await api.emlak.properties.debts(propertyIds).catch(() => undefined)
  return { debtKurus: debts?.kurus }
}
