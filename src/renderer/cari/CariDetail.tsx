import type { CariSummary } from '../../shared/api/cari'
import { api } from '../api'
import { useT } from '../i18n'
import { Facts } from '../kit/Facts'
import { Loading } from '../kit/Loading'
import { MessageLine } from '../kit/MessageLine'
import { RecordBar } from '../kit/RecordBar'
import { useConfirm } from '../kit/useConfirm'
import { useRequest } from '../kit/useRequest'
import { ViewFailure } from '../kit/ViewFailure'
import { ACCOUNT_TYPE_LABELS } from '../utils/labels'
import { AccountExports } from './AccountExports'
import { CariBalanceLabel } from './CariBalanceLabel'
import { CariTransactionsPanel } from './CariTransactionsPanel'

interface CariDetailProps {
  accountId: number
  onBack: () => void
  onEdit: (accountId: number) => void
}

/** One account: its data and balance, its statement, its movements. */
export function CariDetail({ accountId, onBack, onEdit }: CariDetailProps) {
  const t = useT()
  const summary = useRequest(api.cari.summary, [accountId], 'cari.detail_load_error')
  const { leave, dialog } = useConfirm()

  if (!summary.data) {
    if (summary.isLoading) return <Loading />
    return <ViewFailure error={summary.error} backLabel={t('cari.back_to_list')} onBack={onBack} />
  }
  return (
    <>
      <RecordBar title={summary.data.account.name} onBack={onBack}>
        <button type="button" className="btn" onClick={() => leave(() => onEdit(accountId))}>
          {t('common.edit')}
        </button>
      </RecordBar>
      <MessageLine error={summary.error} />
      <AccountFacts {...summary.data} />
      <AccountExports accountId={accountId} />
      <CariTransactionsPanel accountId={accountId} onChanged={summary.reload} />
      {dialog}
    </>
  )
}

function AccountFacts({ account, balance }: CariSummary) {
  const t = useT()
  return (
    <Facts
      facts={[
        [t('cari.type_label'), ACCOUNT_TYPE_LABELS[account.account_type] ?? account.account_type],
        [t('common.phone'), account.phone],
        [t('common.email'), account.email],
        [t('cari.tax_office'), account.tax_office],
        [t('cari.tax_no'), account.tax_number],
        [t('common.address'), account.address],
        [t('common.notes'), account.notes],
        [t('common.balance'), <CariBalanceLabel key="balance" balance={balance} />],
      ]}
    />
  )
}
