import { useMemo, useState } from 'react'
import type { CashAccount } from '../../shared/api/kasa'
import { api } from '../api'
import { type TextKey, t, useT } from '../i18n'
import { type Column, DataTable, type RowAction } from '../kit/DataTable'
import { MessageLine } from '../kit/MessageLine'
import { StatusBadge } from '../kit/StatusBadge'
import { useAction } from '../kit/useAction'
import { useRequest } from '../kit/useRequest'
import { NewAccountForm } from './NewAccountForm'
import { OpeningBalanceCell } from './OpeningBalanceCell'
import { parseOpeningBalance } from './parseOpeningBalance'
import { SettingsBlock } from './SettingsBlock'

export function CashAccountsSection() {
  const t = useT()
  const accounts = useRequest(api.kasa.accounts.listAll, [], 'ayarlar.operation_error')
  const action = useAction(accounts.reload)
  const [editedId, setEditedId] = useState<number | null>(null)

  const act = (request: (id: number) => Promise<unknown>, doneText: TextKey) => (account: CashAccount) => {
    void action.run(async () => {
      await request(account.id)
      return t(doneText)
    }, 'ayarlar.operation_error')
  }
  const { run, setError } = action

  const columns = useMemo<Column<CashAccount>[]>(() => {
    const saveOpening = (account: CashAccount, text: string) => {
      void run(async () => {
        await api.kasa.accounts.update(account.id, { opening_balance_kurus: parseOpeningBalance(text) })
        setEditedId(null)
        return t('ayarlar.opening_updated')
      }, 'ayarlar.operation_error')
    }
    return [
      { key: 'name', header: 'ayarlar.col_account_name', kind: 'grow', cell: account => account.name },
      { key: 'type', header: 'ayarlar.col_type', cell: account => t(`ayarlar.type_${account.account_type}`) },
      {
        key: 'opening',
        header: 'ayarlar.col_opening',
        kind: 'number',
        cell: account => (
          <OpeningBalanceCell
            openingKurus={account.opening_balance_kurus}
            isEdited={account.id === editedId}
            onEdit={() => setEditedId(account.id)}
            onCancel={() => {
              setEditedId(null)
              setError('')
            }}
            onSave={text => saveOpening(account, text)}
          />
        ),
      },
      { key: 'status', header: 'ayarlar.col_status', cell: account => <AccountStatus account={account} /> },
    ]
  }, [editedId, run, setError])

  const actions: RowAction<CashAccount>[] = [
    {
      label: 'ayarlar.btn_set_default',
      onClick: act(api.kasa.accounts.setDefault, 'ayarlar.default_updated'),
      isHidden: account => !account.is_active || account.is_default === 1,
    },
    {
      label: 'ayarlar.btn_deactivate',
      onClick: act(api.kasa.accounts.deactivate, 'ayarlar.deactivated'),
      isHidden: account => !account.is_active || account.is_default === 1,
      isDanger: true,
    },
    {
      label: 'ayarlar.btn_activate',
      onClick: act(api.kasa.accounts.activate, 'ayarlar.activated'),
      isHidden: account => account.is_active === 1,
    },
  ]

  return (
    <SettingsBlock title={t('ayarlar.section_cash_accounts')} description={t('ayarlar.cash_accounts_desc')}>
      <DataTable
        columns={columns}
        rows={accounts.data}
        isLoading={accounts.isLoading}
        rowState={account => !account.is_active && 'off'}
        actions={actions}
        emptyText={t('ayarlar.no_accounts')}
        label={t('ayarlar.section_cash_accounts')}
      />
      <h3>{t('ayarlar.section_new_account')}</h3>
      <NewAccountForm action={action} />
      <p className="hint">{t('ayarlar.opening_hint')}</p>
      <MessageLine error={action.error || accounts.error} message={action.message} />
    </SettingsBlock>
  )
}

function AccountStatus({ account }: { account: CashAccount }) {
  if (!account.is_active) return <StatusBadge>{t('ayarlar.status_passive')}</StatusBadge>
  if (account.is_default) return <StatusBadge tone="success">{t('ayarlar.status_default')}</StatusBadge>
  return <StatusBadge tone="muted">{t('ayarlar.status_active')}</StatusBadge>
}
