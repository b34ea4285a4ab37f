import type { PastTenant, Property, PropertySummary } from '../../../shared/api/emlak'
import type { CashTransaction } from '../../../shared/api/kasa'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { type Column, DataTable } from '../../kit/DataTable'
import { Facts } from '../../kit/Facts'
import { Figures } from '../../kit/Figures'
import { Loading } from '../../kit/Loading'
import { MessageLine } from '../../kit/MessageLine'
import { RecordBar } from '../../kit/RecordBar'
import { CASH_ROW_COLUMNS, RecordCashTable } from '../../kit/RecordCashTable'
import { type ActionState, useAction } from '../../kit/useAction'
import { useConfirm } from '../../kit/useConfirm'
import { useRecord } from '../../kit/useRecord'
import { ViewFailure } from '../../kit/ViewFailure'
import { formatDate } from '../../utils/dates'
import { formatCurrency } from '../../utils/money'
import { DetailPhotos } from '../photos/DetailPhotos'
import { CommissionBlock } from './CommissionBlock'
import { propertyFacts } from './propertyFacts'

interface PropertyDetailProps {
  propertyId: number
  onBack: () => void
  onEdit: (propertyId: number) => void
  onDeleted: () => void
}

const { date, type, category, description, amount, status } = CASH_ROW_COLUMNS
const CASH_COLUMNS: readonly Column<CashTransaction>[] = [
  date,
  { ...type, tone: amount.tone },
  category,
  description,
  { ...amount, tone: undefined },
  { ...status, cell: row => (row.is_cancelled ? status.cell(row) : null) },
]

const PAST_TENANT_COLUMNS: readonly Column<PastTenant>[] = [
  { key: 'name', header: 'emlak.info_tenant', cell: tenant => tenant.tenant_name, kind: 'grow' },
  { key: 'phone', header: 'common.phone', cell: tenant => tenant.tenant_phone },
  {
    key: 'rent',
    header: 'emlak.info_rent_amount',
    cell: tenant => formatCurrency(tenant.rent_amount_kurus),
    kind: 'amount',
  },
  { key: 'start', header: 'emlak.col_tenant_history_start', cell: tenant => formatDate(tenant.start_date) },
  { key: 'end', header: 'emlak.col_tenant_history_end', cell: tenant => formatDate(tenant.end_date) },
]

export function PropertyDetail({ propertyId, ...moves }: PropertyDetailProps) {
  const t = useT()
  const {
    data: summary,
    error,
    reload,
  } = useRecord(api.emlak.properties.summary, propertyId, 'emlak.detail_load_error', 'errTravel.realEstate_not_found')
  const action = useAction()
  if (error) return <ViewFailure error={error} backLabel={t('common.back_to_list')} onBack={moves.onBack} />
  if (!summary) return <Loading />

  const { property, commission, tenantHistory } = summary
  return (
    <>
      {/* The last collection takes its button away; drawn anew, the bar takes up the focus again. */}
      <PropertyBar key={commission.remainingKurus ? 1 : 0} property={property} action={action} {...moves} />
      <MessageLine error={action.error} />
      <div className="estate">
        <Facts facts={propertyFacts(property)} />
        <DetailPhotos property={property} action={action} />
      </div>
      <div className="columns" style={{ '--min': '320px' }}>
        {commission.totalKurus > 0 && (
          <CommissionBlock propertyId={propertyId} commission={commission} onCollected={reload} />
        )}
        <FinancialSummary {...summary} />
      </div>
      <Block title={t('emlak.section_transactions')}>
        <RecordCashTable columns={CASH_COLUMNS} rows={summary.transactions} emptyText={t('emlak.transactions_empty')} />
      </Block>
      {tenantHistory.length > 0 && (
        <Block title={t('emlak.section_tenant_history')}>
          <DataTable isWhole height="low" columns={PAST_TENANT_COLUMNS} rows={tenantHistory} />
        </Block>
      )}
    </>
  )
}

type PropertyBarProps = Omit<PropertyDetailProps, 'propertyId'> & { property: Property; action: ActionState }

function PropertyBar({ property, action, onBack, onEdit, onDeleted }: PropertyBarProps) {
  const t = useT()
  const { confirm, dialog } = useConfirm()
  const { id, title, listing_url: listingUrl, google_maps_url: mapsUrl } = property
  // Never an href: only the core judges what may be opened.
  const open = (request: (url: string) => Promise<void>, url: string) =>
    action.run(() => request(url), 'emlak.listing_open_error')

  const remove = () =>
    confirm({
      title: t('emlak.delete_title_detail'),
      message: t('emlak.delete_message_detail'),
      removes: { removal: 'property', ids: [id] },
      confirmText: t('common.delete'),
      onConfirm: () => action.run(() => api.emlak.properties.delete(id).then(onDeleted), 'emlak.delete_error'),
    })

  return (
    <RecordBar title={title} onBack={onBack}>
      {listingUrl && (
        <LinkButton
          sign="link"
          text={t('emlak.btn_listing')}
          title={listingUrl}
          onClick={() => open(api.emlak.properties.openListingUrl, listingUrl)}
        />
      )}
      {mapsUrl && (
        <LinkButton
          sign="pin"
          text={t('emlak.btn_maps')}
          onClick={() => open(api.emlak.properties.openMapsUrl, mapsUrl)}
        />
      )}
      <button type="button" className="btn" onClick={() => onEdit(id)}>
        {t('common.edit')}
      </button>
      <button type="button" className="btn danger" onClick={remove}>
        {t('common.delete')}
      </button>
      {dialog}
    </RecordBar>
  )
}

/** The text begins with a pictograph, which is drawn as a sign. */
function LinkButton({ sign, text, ...button }: { sign: string; text: string; title?: string; onClick: () => void }) {
  const [pictograph, ...words] = text.split(' ')
  return (
    <button type="button" className="btn quiet" {...button}>
      <span className={`sign ${sign}`}>{pictograph}</span> {words.join(' ')}
    </button>
  )
}

function FinancialSummary({ incomeKurus, expenseKurus }: PropertySummary) {
  const t = useT()
  const netKurus = incomeKurus - expenseKurus
  return (
    <Block title={t('emlak.section_financial')}>
      <Figures
        small
        bare
        figures={[
          { label: t('emlak.total_income'), value: formatCurrency(incomeKurus), tone: 'in' },
          { label: t('emlak.total_expense'), value: formatCurrency(expenseKurus), tone: 'out' },
          { label: t('common.net'), value: formatCurrency(netKurus), tone: netKurus < 0 ? 'out' : 'in', isTotal: true },
        ]}
      />
    </Block>
  )
}
