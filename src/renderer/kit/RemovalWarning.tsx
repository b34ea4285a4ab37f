import type { Removal, RemovedMoney } from '../../shared/api/removal'
import { api } from '../api'
import { t } from '../i18n'
import { formatCurrency } from '../utils/money'
import { Loading } from './Loading'
import { useRequest } from './useRequest'

export interface Removes {
  removal: Removal
  ids: number[]
}

/** Says in a question which money goes with the records. A refusal that awaits the answer is told at once. */
export function RemovalWarning({ removal, ids, note = '' }: Removes & { note?: string }) {
  const money = useRequest(api.removal.money, [removal, ids], 'common.removed_money_error')
  const text = money.error || money.data?.refusal || describe(money.data, note)
  return (
    <>
      {money.isLoading && <Loading />}
      {text && <p className="msg warning">{text}</p>}
    </>
  )
}

function describe(money: RemovedMoney | undefined, note: string): string {
  const sums = [
    money?.cashKurus && t('common.removed_cash', { amount: formatCurrency(money.cashKurus) }),
    money?.dueKurus && t('common.removed_due', { amount: formatCurrency(money.dueKurus) }),
    money?.reopenedKurus && t('common.reopened_due', { amount: formatCurrency(money.reopenedKurus) }),
    money?.keptKurus && t('common.kept_due', { amount: formatCurrency(money.keptKurus) }),
  ].filter(Boolean)
  return [...sums, note || (sums.length > 0 && t('common.for_good'))].filter(Boolean).join(' ')
}
