import { api } from '../../shared/api'
import { previewDayEnd, printDayEnd } from '../services/restoran/gunSonuPrintService'
import { getGunSonu } from '../services/restoran/gunSonuService'
import { handleArea } from './ipcHelper'

export function registerGunSonuIpc(): void {
  handleArea(api.restoran.dayEnd, { get: getGunSonu, preview: previewDayEnd, print: printDayEnd })
}
