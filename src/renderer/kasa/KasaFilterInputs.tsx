import { useMemo } from 'react'
import type { CashPaymentType, CashTransactionType } from '../../shared/api/kasa'
import { useT } from '../i18n'
import { CheckField } from '../kit/fields'
import { DateRangeInput, Select } from '../kit/inputs'
import { SearchInput } from '../kit/SearchInput'
import { SearchSelect } from '../kit/SearchSelect'
import { useCariNames } from '../kit/useCariNames'
import { CASH_TYPE_OPTIONS, cashCategoryOptions, PAYMENT_TYPE_OPTIONS, recordOption } from '../utils/labels'
import type { KasaFilters } from './useKasaFilters'
import { usePropertyOptions } from './usePropertyOptions'

const CATEGORY_OPTIONS = cashCategoryOptions({ turizm: true, emlak: true })
const PAYMENT_OPTIONS = PAYMENT_TYPE_OPTIONS.filter(option => option.value !== '')

interface KasaFilterInputsProps {
  filters: KasaFilters
  onChange: (changes: Partial<KasaFilters>) => void
}

export function KasaFilterInputs({ filters, onChange }: KasaFilterInputsProps) {
  const t = useT()
  const { names: accounts, isLoading } = useCariNames()
  const properties = usePropertyOptions()
  const accountOptions = useMemo(
    () => [{ value: 'none', label: t('kasa.no_account') }, ...accounts.map(recordOption)],
    [accounts, t],
  )
  return (
    <>
      <SearchInput
        style={{ '--min': '250px' }}
        placeholder={t('kasa.search_placeholder')}
        value={filters.search}
        onChange={search => onChange({ search })}
      />
      <Select
        options={CASH_TYPE_OPTIONS}
        emptyLabel={t('kasa.all_types')}
        aria-label={t('kasa.transaction_type')}
        value={filters.transactionType}
        onChange={type => onChange({ transactionType: type as CashTransactionType | '' })}
      />
      <Select
        style={{ '--min': '130px' }}
        options={CATEGORY_OPTIONS}
        emptyLabel={t('kasa.all_categories')}
        aria-label={t('common.category')}
        value={filters.category}
        onChange={category => onChange({ category })}
      />
      <Select
        style={{ '--min': '162px' }}
        options={PAYMENT_OPTIONS}
        emptyLabel={t('kasa.all_payment_types')}
        aria-label={t('kasa.payment_type')}
        value={filters.paymentType}
        onChange={type => onChange({ paymentType: type as CashPaymentType | '' })}
      />
      <SearchSelect
        options={accountOptions}
        isLoading={isLoading}
        emptyLabel={t('kasa.all_accounts')}
        aria-label={t('kasa.related_account')}
        value={filters.cariAccountId}
        onChange={cariAccountId => onChange({ cariAccountId })}
      />
      <SearchSelect
        {...properties}
        emptyLabel={t('kasa.property_filter_all')}
        aria-label={t('kasa.col_property')}
        value={filters.propertyId}
        onChange={propertyId => onChange({ propertyId })}
      />
      <DateRangeInput
        from={filters.from}
        to={filters.to}
        onChange={(from, to) => onChange({ from, to })}
        fromLabel={t('common.start_date')}
        toLabel={t('common.end_date')}
      />
      <CheckField
        label={t('kasa.show_cancelled')}
        value={filters.showsCancelled}
        onChange={showsCancelled => onChange({ showsCancelled })}
      />
    </>
  )
}
