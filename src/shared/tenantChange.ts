import { foldText } from './textFold'

export interface Tenant {
  cariId: number | null
  /** With an account, its name. */
  name: string | null
}

/** Whether a save puts another person into a let property. The form warns exactly when the books close a lease. */
export function isTenantChange({ stored, saved }: { stored: Tenant; saved: Tenant }): boolean {
  if (!stored.name) return false
  // An account stays the same person under a new name, and a tenant may be given the account of his own name.
  if (stored.cariId) return saved.cariId !== stored.cariId
  return foldText(stored.name.trim()) !== foldText(saved.name?.trim())
}
