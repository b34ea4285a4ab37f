import { api } from '../../shared/api'
import { longReading } from '../reading/longReading'
import {
  createCheck,
  getCheckById,
  getUpcomingChecks,
  listChecks,
  softDeleteCheck,
  updateCheck,
  updateCheckStatus,
} from '../services/cek/checkService'
import { handleArea } from './ipcHelper'

export function registerCheckIpc(): void {
  handleArea(api.cek, {
    list: longReading(listChecks),
    get: getCheckById,
    // A cheque that claimed a document or a cash entry could never have its amount corrected.
    create: fields =>
      createCheck({ ...fields, source_type: 'manual', related_sale_id: null, related_purchase_id: null }),
    update: updateCheck,
    updateStatus: updateCheckStatus,
    delete: softDeleteCheck,
    listUpcoming: getUpcomingChecks,
  })
}
