import fs from 'node:fs'
import type { ImportFileChoice } from '../../../shared/api/files'
import { type TextKey, t } from '../../i18n'
import { createToken } from '../../ipc/importTokenStore'
import { exportSubfolder } from '../workbook/exportFolder'
import { chooseImportFile, commitCardImport, previewCardImport } from '../workbook/xlsxHelpers'
import { PROPERTY_IMPORT, PROPERTY_TEMPLATE } from './imports/propertyImport'
import { RENT_TEMPLATE } from './imports/rentRow'
import { REQUEST_IMPORT, REQUEST_TEMPLATE } from './imports/requestImport'
import { writeTemplate } from './imports/templates'

/** The portfolio, the requests and past rents from workbooks: template, choice of the file, preview, commit. */

export const downloadPropertyTemplate = () => writeTemplate(PROPERTY_TEMPLATE)
export const selectPropertyImportFile = () => selectImportFile('emlak.imp_dialog_prop_title')
export const previewPropertyImport = (token: string) => previewCardImport(PROPERTY_IMPORT, token)
export const commitPropertyImport = (token: string) => commitCardImport(PROPERTY_IMPORT, token)

export const downloadRequestTemplate = () => writeTemplate(REQUEST_TEMPLATE)
export const selectRequestImportFile = () => selectImportFile('emlak.imp_dialog_req_title')
export const previewRequestImport = (token: string) => previewCardImport(REQUEST_IMPORT, token)
export const commitRequestImport = (token: string) => commitCardImport(REQUEST_IMPORT, token)

export const downloadRentHistoryTemplate = () => writeTemplate(RENT_TEMPLATE)
export const selectRentHistoryFile = () => selectImportFile('emlak.imp_rent_dialog_title')
export { commitRentHistoryImport, previewRentHistoryImport } from './imports/rentHistoryImport'

/** An automated run, which has a data folder of its own, may name the file beforehand. */
async function selectImportFile(title: TextKey): Promise<ImportFileChoice> {
  const file = process.env.VELMO_E2E_USER_DATA && process.env.VELMO_E2E_IMPORT_FILE
  if (file && fs.existsSync(file)) return { success: true, token: createToken(file) }
  return chooseImportFile(t(title), exportSubfolder('emlak'))
}
