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
    create: createCheck,
    update: updateCheck,
    updateStatus: updateCheckStatus,
    delete: softDeleteCheck,
    listUpcoming: getUpcomingChecks,
  })
}
