import { useState } from 'react'
import { NewOrderForm } from './form/NewOrderForm'
import { OrderEditForm } from './form/OrderEditForm'
import { ALIS, type OrderKind, SATIS } from './kinds'
import { OrderDetail } from './OrderDetail'
import { OrderList } from './OrderList'

type View = { name: 'list' | 'form' } | { name: 'detail' | 'edit'; id: number }

export const Satis = () => <OrderPage kind={SATIS} />
export const Alis = () => <OrderPage kind={ALIS} />

function OrderPage({ kind }: { kind: OrderKind }) {
  const [view, setView] = useState<View>({ name: 'list' })
  const showList = () => setView({ name: 'list' })

  if (view.name === 'form') return <NewOrderForm kind={kind} onClose={showList} />
  if (view.name === 'edit') return <OrderEditForm kind={kind} id={view.id} onClose={showList} />
  if (view.name === 'detail') return <OrderDetail kind={kind} id={view.id} onBack={showList} />
  return (
    <OrderList
      kind={kind}
      onAdd={() => setView({ name: 'form' })}
      onOpen={({ id }) => setView({ name: 'detail', id })}
      onEdit={({ id }) => setView({ name: 'edit', id })}
    />
  )
}
