import { useState } from 'react'
import type { CariAccountWithBalance } from '../../../shared/api/cari'
import type { CashTransaction } from '../../../shared/api/kasa'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { Facts } from '../../kit/Facts'
import { Figures } from '../../kit/Figures'
import { Loading } from '../../kit/Loading'
import { MessageLine } from '../../kit/MessageLine'
import { RecordBar } from '../../kit/RecordBar'
import { CASH_ROW_COLUMNS, RecordCashTable } from '../../kit/RecordCashTable'
import { ResumeButton } from '../../kit/ResumeButton'
import { useRequest } from '../../kit/useRequest'
import { columnsOf } from '../columns'
import { optionalFact, resultFigures } from '../figures'
import { CashEntryForm } from '../money/CashEntryForm'
import { agencyExpense } from '../money/cashEntryKinds'
import { AgencyTours } from './AgencyTours'
import { renderCariBalance } from './balance'

const { date, type, category, payment, amount } = CASH_ROW_COLUMNS
const description = columnsOf<CashTransaction>().text('description', 'common.description', 'grow')
const CASH_COLUMNS = [date, type, category, description, payment, amount]

interface AgencyDetailProps {
  agency: CariAccountWithBalance
  onBack: () => void
  /** After money has moved, and with it perhaps the balance. */
  onChanged: () => void
}

export function AgencyDetail({ agency, onBack, onChanged }: AgencyDetailProps) {
  const t = useT()
  const { data, error, isLoading, reload } = useRequest(readAgency, [agency.id], 'turizm.acenta_movements_load_error')
  const [isPaying, setIsPaying] = useState(false)
  const refresh = () => {
    reload()
    onChanged()
  }
  const onPaid = () => {
    setIsPaying(false)
    refresh()
  }

  return (
    <>
      <RecordBar title={agency.name} onBack={onBack}>
        {!isPaying && <ResumeButton isPrimary label={t('turizm.acenta_gider_btn')} onClick={() => setIsPaying(true)} />}
      </RecordBar>
      <MessageLine error={error} />
      {isPaying && (
        <CashEntryForm kind={agencyExpense(agency.id)} onSaved={onPaid} onCancel={() => setIsPaying(false)} />
      )}
      <Facts
        facts={[
          ...optionalFact('common.phone', agency.phone),
          [t('turizm.acenta_cari_balance'), renderCariBalance(agency.balance)],
        ]}
      />
      {!data && isLoading && <Loading />}
      {data && (
        <>
          <Figures small figures={resultFigures(data.cash, 'common.net')} />
          <AgencyTours tours={data.tours} onCollected={refresh} />
          <Block title={t('turizm.acenta_kasa_section')}>
            <RecordCashTable
              columns={CASH_COLUMNS}
              rows={data.cash.transactions}
              emptyText={t('turizm.acenta_movements_empty')}
            />
          </Block>
        </>
      )}
    </>
  )
}

async function readAgency(id: number) {
  const [cash, tours] = await Promise.all([
    api.turizm.agencyCash(id),
    api.turizm.tours.list({ agency_cari_account_id: id }),
  ])
  return { cash, tours }
}
