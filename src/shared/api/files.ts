/** Answers that the exports and imports of every area share. */

export interface ExportResult {
  success: true
  fileName: string
  filePath: string
}

/** The chosen file stays in the core; the page holds a token that stands for it. */
export type ImportFileChoice = { success: false } | { success: true; token: string }

export interface ImportRowError {
  /** The row's number in the workbook, counted from 1. */
  row: number
  message: string
}

export interface ImportDuplicate {
  row: number
  name: string
  /** Why it counts as a duplicate, where more than the name can decide. */
  reason?: string
}

/** The template's samples, known by their note; rows of totals; rows of nothing but blanks. */
export type PassedOverReason = 'samples' | 'totals' | 'blank'

/** What an import leaves out of a sheet although nothing is wrong with it. */
export interface LeftOut {
  /** The numbers of these rows. */
  rows: Record<PassedOverReason, number[]>
  /** The columns that hold something and aren't taken, by their headings. */
  columns: string[]
}

export interface ImportPreview {
  totalRows: number
  validCount: number
  errors: ImportRowError[]
  duplicates: ImportDuplicate[]
  leftOut: LeftOut
}

export interface ImportCommitResult {
  success: boolean
  created: number
  skipped: number
  errorCount: number
  errors: ImportRowError[]
  duplicates: ImportDuplicate[]
}
