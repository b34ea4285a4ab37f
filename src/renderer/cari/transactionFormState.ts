import type {
  CariTransactionInput,
  CariTransactionType,
  OpenCariItem,
  SettlementAllocation,
  SettlementSide,
} from '../../shared/api/cari'
import { todayStr } from '../utils/dates'
import { parseAmountToKurusOrZero } from '../utils/money'

interface CariTransactionFormValues {
  transaction_type: CariTransactionType
  amount: string
  transaction_date: string
  due_date: string
  description: string
  /** The ids of the open items that were ticked for it. */
  items: readonly number[]
}

export function emptyCariTransactionForm(): CariTransactionFormValues {
  return {
    transaction_type: 'collection',
    amount: '',
    transaction_date: todayStr(),
    due_date: '',
    description: '',
    items: [],
  }
}

/** Which open items a movement of this type closes; nothing for the types that are items themselves. */
export function settledSide(type: CariTransactionType): SettlementSide | undefined {
  if (type === 'collection') return 'receivable'
  if (type === 'payment') return 'payable'
}

export function toTransactionInput(
  cariAccountId: number,
  values: CariTransactionFormValues,
  /** The open items that the movement shall close; none leaves the choice to the core. */
  chosenItems: readonly OpenCariItem[],
): CariTransactionInput {
  const amountKurus = parseAmountToKurusOrZero(values.amount)
  const allocations = allocate(amountKurus, chosenItems)
  return {
    cari_account_id: cariAccountId,
    transaction_type: values.transaction_type,
    amount_kurus: amountKurus,
    description: values.description.trim() || null,
    transaction_date: values.transaction_date,
    due_date: values.due_date || null,
    ...(allocations.length > 0 && { allocations }),
  }
}

/** Fills the chosen items in their order. What they don't take stays with the core, as an advance. */
function allocate(amountKurus: number, items: readonly OpenCariItem[]): SettlementAllocation[] {
  const allocations: SettlementAllocation[] = []
  let restKurus = amountKurus
  for (const item of items) {
    const partKurus = Math.min(restKurus, item.remaining_kurus)
    if (partKurus <= 0) break
    allocations.push({ transaction_id: item.id, amount_kurus: partKurus })
    restKurus -= partKurus
  }
  return allocations
}
