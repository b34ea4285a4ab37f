import { documentNo, PAYMENT_TYPES } from '../../../shared/api/trade'
import { useT } from '../../i18n'
import { Loading } from '../../kit/Loading'
import { useConfirm } from '../../kit/useConfirm'
import { useRecord } from '../../kit/useRecord'
import { ViewFailure } from '../../kit/ViewFailure'
import { optionList } from '../../utils/labels'
import type { OrderKind } from '../kinds'
import { OrderForm } from './OrderForm'
import { useOrderChoices } from './useOrderChoices'

const PAYMENT_OPTIONS = optionList(PAYMENT_TYPES.map(type => [type, `components.order_edit_pay_${type}`]))
const KEEP_ACCOUNT = {
  satis: 'components.order_edit_keep_account',
  alis: 'components.order_edit_keep_account_purchase',
} as const

export function OrderEditForm({ kind, id, onClose }: { kind: OrderKind; id: number; onClose: () => void }) {
  const t = useT()
  const { name } = kind
  const { data: stored, error: loadError } = useRecord(kind.requests.get, id, `${name}.detail_load_error`)
  const choices = useOrderChoices()
  const { ask, dialog } = useConfirm()

  const error = loadError || choices?.productsError
  if (error) return <ViewFailure error={error} backLabel={t('components.order_edit_back')} onBack={onClose} />
  if (!stored || !choices) return <Loading />
  return (
    <>
      <OrderForm
        kind={kind}
        choices={choices}
        stored={stored}
        title={`${t(`${name}.edit_title`)} — ${documentNo(stored)}`}
        submitLabel={t('components.order_edit_update')}
        wording={{
          paymentType: 'components.order_edit_payment',
          paymentOptions: PAYMENT_OPTIONS,
          account: 'components.order_edit_cari',
          noCashAccount: KEEP_ACCOUNT[name],
          info: {
            cari: `${name}.info_edit_cari`,
            cek: `components.order_edit_check_${name}`,
            cash: `${name}.info_edit`,
          },
        }}
        saving={{
          beforeSave: () =>
            ask({
              title: t('common.update_title'),
              message: t(`${name}.update_confirm`),
              confirmText: t('common.update_confirm'),
            }),
          save: input => kind.requests.update(id, input),
          failureText: 'common.update_error',
        }}
        onClose={onClose}
      />
      {dialog}
    </>
  )
}
