import { expect, test } from 'vitest'
import type { PaymentPart } from '../../../../shared/api/rapor/trade'
import { addToPaymentSplit, newPaymentSplit } from './paymentSplit'
import { paymentPartsOf } from './salePaymentParts'

test.each([
  ['cek', 'cleared', 'cek_cleared', 'cashKurus'],
  ['cek', 'cancelled', 'cek', 'checkKurus'],
  ['cek', null, 'cek', 'checkKurus'],
  ['cari', 'cleared', 'cari', 'cariKurus'],
  ['cek_cleared', 'cleared', 'other', 'cashKurus'],
  ['constructor', null, 'other', 'cashKurus'],
  [null, null, 'other', 'cashKurus'],
])('%s with the cheque status %s counts as %s in %s', (type, status, key, part) => {
  const split = newPaymentSplit()
  addToPaymentSplit(split, type, 7, status)
  const empty = newPaymentSplit()
  expect(split).toEqual({ ...empty, [part]: 7, byPaymentType: { ...empty.byPaymentType, [key]: 7 } })
})

test('deposits that cover a sale leave no rest, but a sale that was given away is still one part', () => {
  const deposits: PaymentPart[] = [
    { payment_type: 'card', amount_kurus: 20_00 },
    { payment_type: 'cash', amount_kurus: 30_00 },
  ]
  expect(paymentPartsOf({ payment_type: 'cash', total_kurus: 50_00 }, deposits)).toEqual(deposits)
  expect(paymentPartsOf({ payment_type: 'cash', total_kurus: 0 })).toEqual([{ payment_type: 'cash', amount_kurus: 0 }])
})
