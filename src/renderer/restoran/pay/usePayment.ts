import { useState } from 'react'
import type { DepositInput, TabAfterSale } from '../../../shared/api/restoran'
import { api } from '../../api'
import { t } from '../../i18n'
import { formatCurrency } from '../../utils/money'
import { failureText, fetchTab, useEditor } from '../tab/editor'

export interface PayDialogProps {
  /** The remaining amount that stood on the screen when the cashier pressed the button. */
  seenKurus: number
}

interface Payment {
  sell: (request: () => Promise<TabAfterSale>) => Promise<void>
  deposit: (input: Omit<DepositInput, 'expected_remaining_kurus'>) => Promise<void>
  /** The dialog's two lines, given its own error. A changed amount is announced in one of them, never in both. */
  messages: (error: string) => { warning: string; error: string }
}

/**
 * The road of all money from a dialog to the core. Every request names the amount that the cashier saw, and no amount
 * changes under an open dialog without a word: the guest may have been charged the old one already.
 */
export function usePayment(seenKurus: number): Payment {
  const { tab, action, show, showSale, dropTypedQuantities } = useEditor()
  const [known, setKnown] = useState({ kurus: seenKurus, isNews: false })
  if (known.kurus !== tab.remaining_kurus) setKnown({ kurus: tab.remaining_kurus, isNews: true })
  const [staleRefusal, setStaleRefusal] = useState<string>()

  const explainRefusal = async (failure: unknown): Promise<never> => {
    const fresh = await fetchTab(tab.id).catch(() => undefined)
    if (!fresh) throw failure
    show(fresh)
    dropTypedQuantities()
    const hasChanged = fresh.status === 'open' && fresh.remaining_kurus !== tab.remaining_kurus
    if (!hasChanged || !failureText(failure).includes(t('restoran.stale_amount_error'))) throw failure
    const refusal = staleNotice(fresh.remaining_kurus)
    setStaleRefusal(refusal)
    throw new Error(refusal)
  }

  return {
    sell: async request => {
      const answer = await request().catch(explainRefusal)
      showSale(answer)
      const remaining = formatCurrency(answer.remaining_kurus)
      action.setMessage(answer.status === 'closed' ? t('restoran.closed_ok') : t('restoran.paid_ok', { remaining }))
    },
    deposit: async input => {
      const answer = await api.restoran.payments
        .addDeposit(tab.id, { ...input, expected_remaining_kurus: tab.remaining_kurus })
        .catch(explainRefusal)
      show(answer)
      setKnown({ kurus: answer.remaining_kurus, isNews: false })
      const amount = formatCurrency(answer.remaining_kurus)
      action.setMessage(`${t('restoran.payment_recorded')} ${t('restoran.payment_remaining_after', { amount })}`)
    },
    messages: error => {
      const notice = known.isNews ? staleNotice(tab.remaining_kurus) : ''
      return error === staleRefusal ? { warning: '', error: notice } : { warning: notice, error }
    },
  }
}

function staleNotice(remainingKurus: number): string {
  return t('restoran.stale_amount_refreshed', { amount: formatCurrency(remainingKurus) })
}
