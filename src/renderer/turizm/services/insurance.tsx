import type { TravelInsurance } from '../../../shared/api/turizm'
import { api } from '../../api'
import { t, useT } from '../../i18n'
import { nonNegativeAmountError, requiredError } from '../../kit/checks'
import { DateField, MoneyField, TextField } from '../../kit/fields'
import { TRIP_DAYS_AHEAD } from '../../utils/dates'
import { formatCurrency, getCurrencySymbol, parseAmountToKurusOrZero } from '../../utils/money'
import { columnsOf, over } from '../columns'
import { optionalFact } from '../figures'
import { amountText, DepositFields, depositOf, paymentBadge, paymentColumn, periodText } from './commonParts'
import type { ServiceDescription, ServiceFieldsProps } from './description'

type InsuranceValues = ReturnType<typeof insuranceValues>

const { text, date, money } = columnsOf<TravelInsurance>()

export const INSURANCE: ServiceDescription<'insurance', InsuranceValues> = {
  kind: 'insurance',
  prefix: 'sigorta',
  requests: api.turizm.insurance,
  linkColumn: 'insurance_id',
  nameOf: policy => policy.insured_name,
  priceOf: policy => policy.premium_kurus,
  columns: [
    over(text('insured_name', 'turizm.sigorta_col_insured', 'grow'), text('cari_name', 'common.cari', 'grow')),
    over(
      text('insurance_company', 'turizm.sigorta_col_company', 'grow'),
      text('policy_no', 'turizm.sigorta_col_policy_no', 'grow'),
    ),
    over(date('start_date', 'turizm.sigorta_col_start'), date('end_date', 'turizm.sigorta_col_end')),
    over(
      money('premium_kurus', 'turizm.sigorta_col_premium', 'amount'),
      money('commission_kurus', 'turizm.sigorta_col_commission'),
    ),
    { ...paymentColumn('turizm.sigorta_col_payment'), isOverActions: true },
  ],

  valuesOf: insuranceValues,
  Fields: InsuranceFields,
  check: values => ({
    insured_name: requiredError(values.insured_name, t('turizm.sigorta_insured_required')),
    insurance_company: requiredError(values.insurance_company, t('turizm.sigorta_company_required')),
    start_date: values.start_date && values.end_date ? undefined : t('turizm.sigorta_dates_required'),
    premium: nonNegativeAmountError(values.premium),
    commission: nonNegativeAmountError(values.commission),
    deposit: nonNegativeAmountError(values.deposit),
  }),
  toPayload: values => ({
    insured_name: values.insured_name.trim(),
    insurance_company: values.insurance_company.trim(),
    policy_no: values.policy_no.trim() || null,
    start_date: values.start_date,
    end_date: values.end_date,
    premium_kurus: parseAmountToKurusOrZero(values.premium),
    commission_kurus: parseAmountToKurusOrZero(values.commission),
    ...depositOf(values),
  }),

  titleOf: policy => `${policy.insured_name} — ${policy.insurance_company}`,
  facts: policy => [
    ...optionalFact('turizm.sigorta_detail_policy_no', policy.policy_no),
    [t('turizm.sigorta_detail_coverage'), periodText(policy.start_date, policy.end_date)],
    [t('turizm.sigorta_detail_premium'), formatCurrency(policy.premium_kurus)],
    [t('turizm.sigorta_detail_commission'), formatCurrency(policy.commission_kurus)],
    [t('turizm.sigorta_detail_payment'), paymentBadge(policy)],
  ],
  peopleHint: 'turizm.katilimci_primary_notice_insurance',
  hasCommission: true,
  collectsToChosenAccount: false,
}

function insuranceValues(stored?: TravelInsurance) {
  return {
    insured_name: stored?.insured_name ?? '',
    insurance_company: stored?.insurance_company ?? '',
    policy_no: stored?.policy_no ?? '',
    start_date: stored?.start_date ?? '',
    end_date: stored?.end_date ?? '',
    premium: amountText(stored?.premium_kurus),
    commission: amountText(stored?.commission_kurus),
    deposit: '',
  }
}

function InsuranceFields({ form, stored }: ServiceFieldsProps<'insurance', InsuranceValues>) {
  const { field } = form
  const t = useT()
  const symbol = getCurrencySymbol()
  return (
    <>
      <TextField
        {...field('insured_name')}
        label={t('turizm.sigorta_field_insured')}
        placeholder={t('turizm.sigorta_field_insured_placeholder')}
        required
      />
      <TextField
        {...field('insurance_company')}
        label={t('turizm.sigorta_field_company')}
        placeholder={t('turizm.sigorta_field_company_placeholder')}
        required
      />
      <TextField
        {...field('policy_no')}
        label={t('turizm.sigorta_field_policy_no')}
        placeholder={t('turizm.sigorta_field_policy_no_placeholder')}
      />
      <DateField {...field('start_date')} ahead={TRIP_DAYS_AHEAD} label={t('common.start_date')} required />
      <DateField {...field('end_date')} since={form.values.start_date} label={t('common.end_date')} required />
      <MoneyField {...field('premium')} label={t('turizm.sigorta_field_premium', { symbol })} />
      <MoneyField {...field('commission')} label={t('turizm.sigorta_field_commission', { symbol })} />
      <DepositFields prefix="sigorta" form={form} stored={stored} />
    </>
  )
}
