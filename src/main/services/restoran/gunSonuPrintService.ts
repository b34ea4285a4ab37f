/*
 * Previews or prints the day-end slip of a date: both paths pass the printer settings and the same
 * composing callback on, so preview and print are built from the same summary and layout.
 */
import type { Done } from '../../../shared/api/contract'
import type { SlipPreview } from '../../../shared/api/restoran'
import { getGunSonu } from './gunSonuService'
import { composeDayEnd } from './print/dayEndSlip'
import { getPrinterSettings } from './print/printerSettings'
import { previewSlip, printSlip } from './print/printSlip'

export function previewDayEnd(date: string): SlipPreview {
  return previewSlip(getPrinterSettings(), settings => composeDayEnd(getGunSonu(date), settings))
}

export async function printDayEnd(date: string): Promise<Done> {
  return printSlip(getPrinterSettings(), settings => composeDayEnd(getGunSonu(date), settings))
}
