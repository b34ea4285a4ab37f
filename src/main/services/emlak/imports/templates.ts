import type { ExportResult } from '../../../../shared/api/files'
import { type TextKey, t, translationsFor } from '../../../i18n'
import { mapValues } from '../../../utils/mapValues'
import { exportSubfolder } from '../../workbook/exportFolder'
import {
  buildStyledWorksheet,
  findHeaderIndex,
  type SheetCell,
  templateSheet,
  writeWorkbook,
} from '../../workbook/xlsxHelpers'

/** A workbook to fill in. Its headings are also what the import looks for. */
export interface Template<Field extends string> {
  fileName: string
  note: TextKey
  /** In the order of the columns. */
  headings: Record<Field, TextKey>
  /** Each of them says somewhere that it is not imported. */
  samples: () => Partial<Record<Field, SheetCell>>[]
}

export function writeTemplate<Field extends string>(template: Template<Field>): Promise<ExportResult> {
  const columns = Object.entries(template.headings) as [Field, TextKey][]
  const samples = template.samples()
  const sheet = templateSheet(
    template.note,
    columns.map(([field, heading]) => [heading, ...samples.map(sample => sample[field])]),
  )
  return writeWorkbook(buildStyledWorksheet(sheet), {
    folder: exportSubfolder('emlak'),
    fileName: template.fileName,
    sheetName: t('export.sheet_emlak'),
  })
}

export function findColumns<Field extends string>(
  { headings }: Template<Field>,
  header: string[],
): Record<Field, number> {
  return mapValues(headings, heading => findColumn(header, heading))
}

/** In either language. A template names the chosen currency where the catalog says "(TL)". */
export function findColumn(header: string[], ...headings: TextKey[]): number {
  const texts = headings.flatMap(translationsFor)
  return findHeaderIndex(header, [...texts, ...texts.map(text => text.replace(' (TL)', ''))])
}
