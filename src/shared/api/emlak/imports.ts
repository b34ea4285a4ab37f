/*
 * Declares the import requests for properties, requests and rent history, and the shapes that a
 * rent history import answers with. All three kinds share the steps up to the preview: template,
 * file choice, then a preview by token. They part at the commit, where rent history also takes
 * options and answers with fewer fields.
 */
import { type Done, request } from '../contract'
import type {
  ExportResult,
  ImportCommitResult,
  ImportFileChoice,
  ImportPreview,
  ImportRowError,
  LeftOut,
} from '../files'
import { isNonEmptyString, isRecordOrLeftOut } from '../rules'

interface SkippedRow {
  row: number
  /** The property, as the file names it. */
  name: string
  period: string
}

/** The month is fully collected already, though not by this row. */
export interface RentConflict extends SkippedRow {
  conflict: true
  db_paid_kurus: number
  file_pay_kurus: number
}

/**
 * Testing `conflict` narrows the type: only when it is true are the two amounts there to read.
 */
export type SkippedRent = RentConflict | (SkippedRow & { conflict: false })

export interface RentHistoryPreview {
  totalRows: number
  validCount: number
  totalKurus: number
  /** The months that the file leaves partly paid. */
  partialCount: number
  skipped: SkippedRent[]
  skippedCount: number
  conflicts: RentConflict[]
  conflictCount: number
  errors: ImportRowError[]
  leftOut: LeftOut
  /** One faulty row keeps the whole file out. */
  canCommit: boolean
}

export interface RentHistoryOptions {
  cash_account_id: number
}

export type RentHistoryResult = Done & Pick<ImportCommitResult, 'created' | 'skipped' | 'errorCount'>

export const imports = {
  properties: cardImport('properties'),
  requests: cardImport('requests'),
  rentHistory: {
    ...untilPreview<RentHistoryPreview>('rentHistory'),
    commitImport: request<(token: string, options: RentHistoryOptions) => RentHistoryResult>(
      'emlak:imports:rentHistory:commit',
      isNonEmptyString,
      isRecordOrLeftOut,
    ),
  },
}

/**
 * Rent history does not use this helper, because its commit needs a second argument and its
 * preview has another shape.
 */
function cardImport(kind: string) {
  return {
    ...untilPreview<ImportPreview>(kind),
    commitImport: request<(token: string) => ImportCommitResult>(`emlak:imports:${kind}:commit`, isNonEmptyString),
  }
}

/**
 * `kind` becomes part of the channel name, so 'properties' gives
 * `emlak:imports:properties:preview`. `Preview` only types the answer; nothing checks it at run
 * time.
 */
function untilPreview<Preview>(kind: string) {
  return {
    downloadTemplate: request<() => ExportResult>(`emlak:imports:${kind}:downloadTemplate`),
    selectImportFile: request<() => ImportFileChoice>(`emlak:imports:${kind}:selectFile`),
    previewImport: request<(token: string) => Preview>(`emlak:imports:${kind}:preview`, isNonEmptyString),
  }
}
