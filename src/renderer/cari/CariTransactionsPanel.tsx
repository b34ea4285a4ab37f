import { useState } from 'react'
import { useT } from '../i18n'
import { TransactionForm } from './TransactionForm'
import { TransactionList } from './TransactionList'

interface CariTransactionsPanelProps {
  accountId: number
  /** A movement was added or cancelled, so the balance is another one. */
  onChanged: () => void
}

/** An account's movements beside the form that adds one. */
export function CariTransactionsPanel({ accountId, onChanged }: CariTransactionsPanelProps) {
  const t = useT()
  const [changes, setChanges] = useState({ count: 0, last: '' })
  const onChange = (last: 'added' | 'cancelled') => {
    setChanges(({ count }) => ({ count: count + 1, last }))
    onChanged()
  }
  return (
    <TransactionForm
      accountId={accountId}
      changeCount={changes.count}
      message={changes.last === 'added' ? t('cari.transaction_added') : ''}
      onAdded={() => onChange('added')}
    >
      <TransactionList
        accountId={accountId}
        changeCount={changes.count}
        message={changes.last === 'cancelled' ? t('cari.transaction_cancelled') : ''}
        onCancelled={() => onChange('cancelled')}
      />
    </TransactionForm>
  )
}
