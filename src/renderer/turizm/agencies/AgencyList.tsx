import { useState } from 'react'
import type { CariAccountWithBalance } from '../../../shared/api/cari'
import { api } from '../../api'
import { t, useT } from '../../i18n'
import { AddButton } from '../../kit/AddButton'
import { type Column, DataTable } from '../../kit/DataTable'
import { MessageLine } from '../../kit/MessageLine'
import { ActiveBadge } from '../../kit/StatusBadge'
import { useConfirm } from '../../kit/useConfirm'
import { useRequest } from '../../kit/useRequest'
import { AgencyDetail } from './AgencyDetail'
import { AgencyForm } from './AgencyForm'
import { renderCariBalance } from './balance'

const COLUMNS: Column<CariAccountWithBalance>[] = [
  {
    key: 'name',
    header: 'turizm.acenta_col_name',
    cell: agency => <div title={t('turizm.acenta_view_title')}>{agency.name}</div>,
    kind: 'wrap',
  },
  { key: 'phone', header: 'common.phone', cell: agency => agency.phone },
  {
    key: 'balance',
    header: 'turizm.acenta_col_balance',
    cell: agency => renderCariBalance(agency.balance),
    kind: 'number',
  },
  { key: 'status', header: 'common.status', cell: agency => <ActiveBadge isActive={agency.is_active === 1} /> },
]

/** The accounts of the agencies that sell the office's tours. */
export function AgencyList() {
  const t = useT()
  const agencies = useRequest(api.cari.list, [{ account_type: 'agency' }], 'turizm.acenta_load_error')
  const [isAdding, setIsAdding] = useState(false)
  const [openId, setOpenId] = useState<number>()
  const { leave, dialog } = useConfirm()

  const open = agencies.data?.find(agency => agency.id === openId)
  if (open) return <AgencyDetail agency={open} onBack={() => setOpenId(undefined)} onChanged={agencies.reload} />

  const show = ({ id }: CariAccountWithBalance) =>
    leave(() => {
      setIsAdding(false)
      setOpenId(id)
    })
  const onSaved = () => {
    setIsAdding(false)
    agencies.reload()
  }
  return (
    <>
      {isAdding ? (
        <AgencyForm onSaved={onSaved} onCancel={() => setIsAdding(false)} />
      ) : (
        <div className="bar">
          <div className="push">
            <AddButton label={t('turizm.acenta_add_btn')} onClick={() => setIsAdding(true)} />
          </div>
        </div>
      )}
      <MessageLine error={agencies.error} />
      <DataTable
        isWhole
        height="fill"
        columns={COLUMNS}
        rows={agencies.data}
        isLoading={agencies.isLoading}
        onOpen={show}
        emptyText={isAdding ? '' : t('turizm.acenta_empty')}
      />
      {dialog}
    </>
  )
}
