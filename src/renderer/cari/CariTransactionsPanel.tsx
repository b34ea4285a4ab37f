import { useState } from 'react'
import { useAction } from '../kit/useAction'
import { TransactionForm } from './TransactionForm'
import { TransactionList } from './TransactionList'

interface CariTransactionsPanelProps {
  accountId: number
  /** A movement was added or cancelled, so the balance is another one. */
  onChanged: () => void
}

/** An account's movements beside the form that adds one. Only the latest action is reported on. */
export function CariTransactionsPanel({ accountId, onChanged }: CariTransactionsPanelProps) {
  const [changeCount, setChangeCount] = useState(0)
  const [isJustAdded, setIsJustAdded] = useState(false)
  const onChange = (isAdded: boolean) => {
    setChangeCount(count => count + 1)
    setIsJustAdded(isAdded)
    onChanged()
  }
  const cancelling = useAction(() => onChange(false))
  return (
    <div className="split fit">
      <TransactionForm
        accountId={accountId}
        changeCount={changeCount}
        isJustAdded={isJustAdded && !cancelling.error}
        onAttempt={() => {
          setIsJustAdded(false)
          cancelling.clear()
        }}
        onAdded={() => onChange(true)}
      />
      <TransactionList accountId={accountId} changeCount={changeCount} action={cancelling} />
    </div>
  )
}
