import { useRecordViews } from '../kit/useRecordViews'
import { NewOrderForm } from './form/NewOrderForm'
import { OrderEditForm } from './form/OrderEditForm'
import { ALIS, type OrderKind, SATIS } from './kinds'
import { OrderDetail } from './OrderDetail'
import { OrderList } from './OrderList'

export const Satis = () => <OrderPage kind={SATIS} />
export const Alis = () => <OrderPage kind={ALIS} />

function OrderPage({ kind }: { kind: OrderKind }) {
  const [view, { showList, showForm, showDetail }] = useRecordViews()

  if (view.name === 'form') {
    if (view.id === undefined) return <NewOrderForm kind={kind} onClose={showList} />
    return <OrderEditForm kind={kind} id={view.id} onClose={showList} />
  }
  if (view.name === 'detail') return <OrderDetail kind={kind} id={view.id} onBack={showList} />
  return (
    <OrderList
      kind={kind}
      onAdd={() => showForm()}
      onOpen={({ id }) => showDetail(id)}
      onEdit={({ id }) => showForm(id)}
    />
  )
}
