import type { StockMovement } from '../../shared/api/stok'
import { api } from '../api'
import { useT } from '../i18n'
import { Block } from '../kit/Block'
import { MessageLine } from '../kit/MessageLine'
import { StatusBadge } from '../kit/StatusBadge'
import { useAction } from '../kit/useAction'
import { useConfirm } from '../kit/useConfirm'
import { useRequest } from '../kit/useRequest'
import { MovementForm, useMovementForm } from './MovementForm'
import { MovementList } from './MovementList'

interface StockMovementsPanelProps {
  productId: number
  unit: string
  isCritical: boolean
  /** Grows each time the user asks for an adjustment. */
  adjustmentCalls: number
  /** A movement was added or cancelled, so the stock is another one. */
  onChanged: () => void
}

/** A product's movements beside the form that adds one. */
export function StockMovementsPanel(props: StockMovementsPanelProps) {
  const { productId, unit, isCritical, adjustmentCalls, onChanged } = props
  const t = useT()
  const movements = useRequest(api.stok.movements.list, [productId], 'stok.detail_load_error')
  const reload = () => {
    movements.reload()
    onChanged()
  }
  const action = useAction(reload)
  const form = useMovementForm(productId, () => {
    action.setMessage(t('stok.movement_added'))
    reload()
  })
  const { confirm, dialog } = useConfirm()

  const cancel = (movement: StockMovement) =>
    confirm({
      title: t('stok.movement_cancel_title'),
      message: t('stok.movement_cancel_confirm'),
      confirmText: t('common.cancel_action'),
      onConfirm: () =>
        action.run(async () => {
          form.setError('')
          await api.stok.movements.cancel(movement.id)
          return t('stok.movement_cancelled')
        }, 'stok.movement_cancel_error'),
    })

  // The warning stands on the title line, where its coming and going moves nothing.
  const warning = isCritical && <StatusBadge tone="warning">{t('stok.critical_warning')}</StatusBadge>
  return (
    <div className="split" onSubmitCapture={action.clear}>
      <Block title={t('stok.movement_add')}>
        <MovementForm form={form} unit={unit} adjustmentCalls={adjustmentCalls} />
      </Block>
      <Block title={t('stok.movements_title')} aside={warning}>
        <MovementList movements={movements.data} isLoading={movements.isLoading} onCancel={cancel} />
        <MessageLine error={action.error || movements.error} message={action.message} />
      </Block>
      {dialog}
    </div>
  )
}
