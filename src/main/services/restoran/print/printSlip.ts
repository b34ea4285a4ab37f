import type { Done } from '../../../../shared/api/contract'
import type { PrinterSettings, SlipPreview } from '../../../../shared/api/restoran'
import { t } from '../../../i18n'
import { renderBuffer } from './escPos'
import { assertConfigured, parseAddress } from './printerSettings'
import { reasonOf, sendToNetworkPrinter, sendToWindowsPrinter } from './rawPrinter'
import { type ReceiptOp, renderText } from './receiptOps'

/** The one road of every slip. Nothing is stored on it, so a slip that failed is simply printed again. */

type Compose<Settings> = (settings: Settings) => ReceiptOp[]

export async function printSlip<Settings extends PrinterSettings>(
  settings: Settings,
  compose: Compose<Settings>,
): Promise<Done> {
  assertConfigured(settings)
  await dispatch(renderBuffer(compose(settings), settings), settings)
  return { success: true }
}

/** Needs no printer. */
export function previewSlip<Settings extends PrinterSettings>(
  settings: Settings,
  compose: Compose<Settings>,
): SlipPreview {
  return { text: renderText(compose(settings), settings.width) }
}

async function dispatch(bytes: Buffer, { mode, name, address }: PrinterSettings): Promise<void> {
  try {
    if (mode === 'network') await sendToNetworkPrinter(parseAddress(address)!, bytes)
    else await sendToWindowsPrinter(name, bytes)
  } catch (error) {
    throw new Error(friendlyError(reasonOf(error), name), { cause: error })
  }
}

/** The numbers are those of Windows. */
function friendlyError(reason: string, printerName: string): string {
  // A message that holds a path is kept from the user, and \\KASA\POS80 or http://kasa/POS80 would count as one.
  const name = printerName.replace(/^.*(?:\\|:\/\/(?:.*\/)?)(?=.)/s, '')
  if (/\(180[12]\)/.test(reason)) return t('restoran.print_err_not_found', { name })
  if (reason.includes('(5)')) return t('restoran.print_err_access', { name })
  return t('restoran.print_err_failed', { reason })
}
