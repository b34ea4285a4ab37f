/*
 * Attaches the one request of the removal area, for removed money.
 */
import { api } from '../../shared/api'
import { getRemovedMoney } from '../services/removal/removalService'
import { handleArea } from './ipcHelper'

export function registerRemovalIpc(): void {
  handleArea(api.removal, { money: getRemovedMoney })
}
