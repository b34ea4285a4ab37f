import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { CariField } from '../../kit/CariField'
import { MoneyField, RateField, SelectField } from '../../kit/fields'
import { PaymentMethodFields } from '../../kit/PaymentMethodFields'
import { DIRECT_PAYMENT_OPTIONS } from '../../utils/labels'
import { formatCurrency, parseAmountToKurusOrZero } from '../../utils/money'
import type { CommissionPayer } from './commissionPayer'
import { collectedNowText, remainingCommission } from './commissionState'
import type { PropertyFormPart } from './propertyFormState'

export function CommissionFields({ form, stored, payer }: PropertyFormPart & { payer: CommissionPayer }) {
  const t = useT()
  const { field, values, isBusy } = form
  const { collectedKurus } = payer
  const remainingKurus = remainingCommission(values, collectedKurus)
  const isSold = values.transaction_status === 'satildi'
  const isSettled = remainingKurus === 0 && parseAmountToKurusOrZero(values.commission_str) > 0
  const collectedNow = collectedNowText(values, collectedKurus)

  return (
    <Block title={t('emlak.section_commission')}>
      <div className="form">
        {isSold && <RateField {...field('commission_rate')} label={t('emlak.field_commission_rate')} placeholder="2" />}
        <MoneyField {...field('commission_str')} label={t('emlak.field_commission_amount')} isWide={!isSold} />
        <CariField
          {...field('commission_cari_account_id')}
          value={payer.id}
          label={t('emlak.field_commission_cari')}
          help={t(payer.isFixed ? 'emlak.commission_cari_locked_hint' : 'emlak.field_commission_cari_hint')}
          stored={stored && { id: stored.commission_cari_account_id, name: stored.commission_cari_name }}
          disabled={isBusy || payer.isFixed}
        />
        <SelectField
          {...field('commission_collect')}
          label={t('emlak.field_commission_collect')}
          help={t('emlak.field_commission_collect_hint')}
          options={DIRECT_PAYMENT_OPTIONS}
          emptyLabel={t('common.select')}
          disabled={isBusy || isSettled}
        />
        {collectedKurus > 0 && (
          <p className="wide">
            {t('emlak.commission_paid')}: {formatCurrency(collectedKurus)} · {t('emlak.commission_remaining')}:{' '}
            {formatCurrency(remainingKurus)}
          </p>
        )}
        {collectedNow !== null && (
          <>
            <MoneyField
              {...field('commission_paid_str')}
              value={collectedNow}
              label={t('emlak.field_commission_paid_now')}
            />
            <PaymentMethodFields
              hideType
              values={{ ...values, payment_type: values.commission_collect }}
              onChange={(name, value) => form.change({ [name]: value })}
              onDefault={(name, value) => form.fill({ [name]: value })}
              fieldErrors={{ date: field('date').error }}
              disabled={isBusy}
            />
          </>
        )}
      </div>
    </Block>
  )
}
