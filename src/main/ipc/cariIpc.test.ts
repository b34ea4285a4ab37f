import { expect, it } from 'vitest'
import { api } from '../../shared/api'
import { t } from '../i18n'
import { createCariAccount, listCariTransactions } from '../services/cari/cariService'
import { createCariLinkedCashTransaction } from '../services/kasa/cashService'
import { ask } from '../testing/ownPage'
import { useTestDatabase } from '../testing/testDatabase'
import { registerCariIpc } from './cariIpc'

useTestDatabase()
registerCariIpc()

it('protects what other records stand on from the user', async () => {
  const { id } = createCariAccount({ name: 'Ay' })
  createCariLinkedCashTransaction({
    transaction_type: 'income',
    cari_account_id: id,
    amount_kurus: 500,
    transaction_date: '2026-05-01',
  })
  const [collection] = listCariTransactions(id)
  await expect(ask(api.cari.cancelTransaction, collection!.id)).rejects.toThrow(
    t('errCore.cari_sourced_cancel', { source: t('errCore.cari_source_cash') }),
  )
  const refusal = t('errCore.cari_delete_blocked', { name: 'Ay', reason: t('errCore.cari_blocker_balance') })
  await expect(ask(api.cari.delete, id)).rejects.toThrow(refusal)
  await expect(ask(api.cari.bulkDelete, [id])).rejects.toThrow(refusal)
})
