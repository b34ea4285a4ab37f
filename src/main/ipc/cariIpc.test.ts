import { expect, it, vi } from 'vitest'
import type { Api } from '../../shared/api'
import { t } from '../i18n'
import { createCariAccount, listCariTransactions } from '../services/cariService'
import { createCariLinkedCashTransaction } from '../services/cashService'
import { useTestDatabase } from '../testing/testDatabase'
import { registerCariIpc } from './cariIpc'

const registered = vi.hoisted(() => ({ cari: {} as Api['cari'] }))
vi.mock('./ipcHelper', () => ({
  handleArea: (_: object, handlers: Api['cari']) => Object.assign(registered.cari, handlers),
}))
registerCariIpc()
useTestDatabase()

it('protects what other records stand on from the user', () => {
  const { id } = createCariAccount({ name: 'Ay' })
  createCariLinkedCashTransaction({
    transaction_type: 'income',
    cari_account_id: id,
    amount_kurus: 500,
    transaction_date: '2026-05-01',
  })
  const [collection] = listCariTransactions(id)
  expect(() => registered.cari.cancelTransaction(collection!.id)).toThrow(
    t('errCore.cari_sourced_cancel', { source: t('errCore.cari_source_cash') }),
  )
  const refusal = t('errCore.cari_delete_blocked', { name: 'Ay', reason: t('errCore.cari_blocker_balance') })
  expect(() => registered.cari.delete(id)).toThrow(refusal)
  expect(() => registered.cari.bulkDelete([id])).toThrow(refusal)
})
