import { useEffect, useState } from 'react'
import type { PriceLookupRow } from '../../../shared/api/restoran'
import { MAX_QUERY_LENGTH } from '../../../shared/costRules'
import { api } from '../../api'
import { useT } from '../../i18n'
import { type Column, DataTable } from '../../kit/DataTable'
import { TextInput } from '../../kit/inputs'
import { MessageLine } from '../../kit/MessageLine'
import { useRequest } from '../../kit/useRequest'
import { unitLabel } from '../../utils/labels'
import { formatCurrency } from '../../utils/money'
import { DASH } from './figures'

const REST_MS = 300

const PRICES = [
  ['last_purchase_price_kurus', 'restoran.maliyet_lookup_last_purchase'],
  ['purchase_price_kurus', 'restoran.maliyet_lookup_card_purchase'],
  ['sale_price_kurus', 'restoran.maliyet_lookup_sale'],
] as const

interface PurchasePriceLookupProps {
  onUse: (priceKurus: number, stockUnit: string) => void
  onClose: () => void
}

/** Only reads: a price is copied into the form, and no link to the product is kept. */
export function PurchasePriceLookup({ onUse, onClose }: PurchasePriceLookupProps) {
  const t = useT()
  const [search, setSearch] = useState('')
  const [question, setQuestion] = useState<[string] | null>(null)
  useEffect(() => {
    const timer = setTimeout(() => setQuestion([search.trim()]), REST_MS)
    return () => clearTimeout(timer)
  }, [search])
  const found = useRequest(api.restoran.maliyet.lookUpPrices, question, 'restoran.load_error')

  const useText = t('restoran.maliyet_lookup_use')
  const priceColumns = PRICES.map<Column<PriceLookupRow>>(([key, header]) => ({
    key,
    header,
    kind: 'number',
    cell: ({ name, unit, [key]: priceKurus }) =>
      priceKurus === null ? (
        DASH
      ) : (
        <>
          {formatCurrency(priceKurus)}{' '}
          <button
            type="button"
            className="btn"
            aria-label={`${useText}: ${name} — ${t(header)}`}
            onClick={() => onUse(priceKurus, unit)}
          >
            {useText}
          </button>
        </>
      ),
  }))
  return (
    <section className="box wide cost-lookup" aria-label={t('restoran.maliyet_lookup_title')}>
      <p className="hint">{t('restoran.maliyet_lookup_hint')}</p>
      <div className="bar">
        <TextInput
          type="search"
          autoFocus
          aria-label={t('restoran.maliyet_lookup_search')}
          placeholder={t('restoran.maliyet_lookup_search')}
          maxLength={MAX_QUERY_LENGTH}
          value={search}
          onChange={setSearch}
          // Enter would save the ingredient around it.
          onKeyDown={event => event.key === 'Enter' && event.preventDefault()}
        />
        <span className="hint" role="status">
          {found.isLoading && t('restoran.maliyet_lookup_loading')}
        </span>
        <div className="push">
          <button type="button" className="btn" onClick={onClose}>
            {t('common.close')}
          </button>
        </div>
      </div>
      <MessageLine error={found.isLoading ? '' : found.error} />
      <DataTable
        label={t('restoran.maliyet_lookup_title')}
        columns={[
          { key: 'name', header: 'restoran.maliyet_field_name', cell: product => product.name, kind: 'grow' },
          { key: 'unit', header: 'restoran.maliyet_lookup_stock_unit', cell: product => unitLabel(product.unit) },
          ...priceColumns,
        ]}
        rows={found.error ? undefined : found.data}
        filters={question}
        emptyText={found.isLoading ? '' : t('restoran.maliyet_lookup_empty')}
      />
    </section>
  )
}
