/*
 * Checks, by way of the request itself, that the sender of a stock movement cannot choose its
 * source.
 */
import { expect, test } from 'vitest'
import { api } from '../../shared/api'
import { createProduct } from '../services/stok/stokService'
import { ask } from '../testing/ownPage'
import { useTestDatabase } from '../testing/testDatabase'
import { registerStokIpc } from './stokIpc'

useTestDatabase()
registerStokIpc()

test('the page cannot pass a movement off as that of a sale', async () => {
  const { id } = createProduct({ name: 'Tea', unit: 'kg' })
  const movement = {
    product_id: id,
    movement_type: 'in',
    quantity_milliunit: 1000,
    description: 'Found',
    movement_date: '2026-01-05',
  }
  // The extra source_type is sent with the movement; the stored row has null there, and the other
  // fields arrive unchanged.
  const stored = await ask(api.stok.movements.create, { ...movement, source_type: 'satis' })
  expect(stored).toMatchObject({ ...movement, source_type: null })
})
