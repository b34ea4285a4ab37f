import { desktop } from '../../../desktop'
import type { ExportResult } from '../../../shared/api/files'
import { log } from '../../utils/logService'
import { openWithoutWaiting } from '../../utils/openWithoutWaiting'
import { injectLetterhead } from '../settings/companySettings'
import { type Target, writeCompleteFile } from '../workbook/completeFile'

export interface PdfDocument extends Target {
  /** Made by `pdfPage`. */
  html: string
}

/** Prints the page under the company's letterhead, keeps it and opens it. */
export async function writePdf({ html, ...target }: PdfDocument): Promise<ExportResult> {
  const pdf = await desktop.printToPdf(injectLetterhead(html))
  const result = await writeCompleteFile(target, file => file.writeFile(pdf))
  // The document is written, whatever the viewer does.
  openWithoutWaiting(result.filePath, problem => log.warn('[pdf]', problem))
  return result
}
