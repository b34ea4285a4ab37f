import { useT } from '../../i18n'
import { Loading } from '../../kit/Loading'
import type { OrderKind } from '../kinds'
import { ORDER_PAYMENT_OPTIONS } from '../orderLabels'
import { OrderForm } from './OrderForm'
import { useOrderChoices } from './useOrderChoices'

export function NewOrderForm({ kind, onClose }: { kind: OrderKind; onClose: () => void }) {
  const t = useT()
  const { name } = kind
  const choices = useOrderChoices()
  if (!choices) return <Loading />
  return (
    <OrderForm
      kind={kind}
      choices={choices}
      title={t(`${name}.add_title`)}
      wording={{
        paymentType: 'kasa.payment_type',
        paymentOptions: ORDER_PAYMENT_OPTIONS,
        account: 'menu.accounts',
        noCashAccount: `${name}.default_account`,
        info: { cari: `${name}.info_cari`, cek: `${name}.info_check`, cash: `${name}.info_default` },
      }}
      saving={{ save: kind.requests.create }}
      onClose={onClose}
    />
  )
}
