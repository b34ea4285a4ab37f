import { api } from '../../shared/api'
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
    list: listChecks,
    get: getCheckById,
    create: createCheck,
    update: updateCheck,
    updateStatus: updateCheckStatus,
    delete: softDeleteCheck,
    listUpcoming: getUpcomingChecks,
  })
}
