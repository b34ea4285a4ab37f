import { useState } from 'react'
import type { ProductStockSummary } from '../../shared/api/stok'
import { api } from '../api'
import { useT } from '../i18n'
import { Facts } from '../kit/Facts'
import { Loading } from '../kit/Loading'
import { RecordBar } from '../kit/RecordBar'
import { useAction } from '../kit/useAction'
import { useConfirm } from '../kit/useConfirm'
import { useRequest } from '../kit/useRequest'
import { ViewFailure } from '../kit/ViewFailure'
import { formatQuantityWithUnit } from '../utils/formatQuantity'
import { unitLabel } from '../utils/labels'
import { formatCurrencyOrBlank } from '../utils/money'
import { deleteBlockerOf } from './deleteBlockers'
import { StockMovementsPanel } from './StockMovementsPanel'

interface StokDetailProps {
  productId: number
  /** Also once the product is deleted. */
  onBack: () => void
  onEdit: (productId: number) => void
}

/** One product: its card, its stock, its movements. */
export function StokDetail({ productId, onBack, onEdit }: StokDetailProps) {
  const t = useT()
  const summary = useRequest(api.stok.summary, [productId], 'stok.detail_load_error')
  const action = useAction()
  const { confirm, leave, dialog } = useConfirm()
  const [adjustmentCalls, setAdjustmentCalls] = useState(0)

  const error = action.error || summary.error
  if (error || !summary.data) {
    if (!error && summary.isLoading) return <Loading />
    return (
      <ViewFailure error={error || t('stok.detail_load_error')} backLabel={t('cari.back_to_list')} onBack={onBack} />
    )
  }
  const { product, isCritical } = summary.data

  const deactivate = async () => {
    await api.stok.products.update(productId, { is_active: false })
    summary.reload()
  }
  const offerDeactivation = (failure: unknown) => {
    const blocker = deleteBlockerOf(failure)
    if (!blocker) throw failure
    confirm({
      title: t('stok.cannot_delete_title'),
      message: `${blocker}\n\n${t('stok.deactivate_instead')}`,
      confirmText: t('stok.deactivate_btn'),
      onConfirm: () => action.run(deactivate, 'stok.action_error'),
    })
  }
  const remove = () =>
    confirm({
      title: t('stok.delete_card_title'),
      message: t('stok.delete_card_confirm', { name: product.name }),
      confirmText: t('common.yes_delete'),
      onConfirm: () =>
        action.run(() => api.stok.products.delete(productId).then(onBack, offerDeactivation), 'stok.delete_error'),
    })

  return (
    <>
      <RecordBar title={product.name} onBack={onBack}>
        <button type="button" className="btn primary" onClick={() => setAdjustmentCalls(adjustmentCalls + 1)}>
          {t('stok.add_adjustment')}
        </button>
        <button type="button" className="btn" onClick={() => leave(() => onEdit(productId))}>
          {t('common.edit')}
        </button>
        <button type="button" className="btn danger" onClick={remove}>
          {t('common.delete')}
        </button>
      </RecordBar>
      <ProductFacts {...summary.data} />
      <StockMovementsPanel
        productId={productId}
        unit={product.unit}
        isCritical={isCritical}
        adjustmentCalls={adjustmentCalls}
        onChanged={summary.reload}
      />
      {dialog}
    </>
  )
}

function ProductFacts({ product, currentStockMilliunit, criticalStockMilliunit, isCritical }: ProductStockSummary) {
  const t = useT()
  const stock = (
    <b className={isCritical ? 'alert' : undefined}>{formatQuantityWithUnit(currentStockMilliunit, product.unit)}</b>
  )
  return (
    <div style={{ '--col': '124px' }}>
      <Facts
        facts={[
          [t('stok.sku'), product.sku],
          [t('stok.barcode'), product.barcode],
          [t('common.category'), product.category],
          [t('stok.unit_label'), unitLabel(product.unit)],
          [t('stok.purchase_price_col'), formatCurrencyOrBlank(product.purchase_price_kurus)],
          [t('stok.sale_price_col'), formatCurrencyOrBlank(product.sale_price_kurus)],
          [t('stok.current_stock'), stock],
          [t('stok.critical_level'), formatQuantityWithUnit(criticalStockMilliunit, product.unit)],
          [t('common.notes'), product.notes, 'double'],
        ]}
      />
    </div>
  )
}
