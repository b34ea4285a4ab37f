import { expect, it } from 'vitest'
import { api } from '../../shared/api'
import { ask } from '../testing/ownPage'
import { useTestDatabase } from '../testing/testDatabase'
import { registerCheckIpc } from './checkIpc'

useTestDatabase()
registerCheckIpc()

it('lets no cheque from the screen claim a document', async () => {
  const fields = { check_type: 'received', amount_kurus: 500, issue_date: '2026-05-01', due_date: '2026-06-01' }
  const stored = await ask(api.cek.create, {
    ...fields,
    source_type: 'sale',
    related_sale_id: 1,
    related_purchase_id: 1,
  })
  expect(stored).toMatchObject({ ...fields, source_type: 'manual', related_sale_id: null, related_purchase_id: null })
})
