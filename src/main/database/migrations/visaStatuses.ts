import type { Database } from 'better-sqlite3'
import { CREATE_VISA_APPLICATIONS_TABLE } from '../schema'
import { columnNames, storedDefinition } from './catalog'
import { clearDanglingLinks, refuseBrokenLinks } from './danglingLinks'
import { quotedList } from './oldLabels'
import { rebuildTable } from './rebuildTable'

const TABLE = 'visa_applications'
const STATUSES = quotedList(['beklemede', 'randevu_alindi', 'onaylandi', 'reddedildi', 'teslim_edildi'])

/** Older lists lack the status for a booked appointment. */
export function convertVisaStatuses(db: Database): void {
  if (storedDefinition(db, TABLE).includes('randevu_alindi') && !holdsUnknownStatus(db)) return
  try {
    rebuildTable(db, TABLE, CREATE_VISA_APPLICATIONS_TABLE, newValues(new Set(columnNames(db, TABLE))))
    clearDanglingLinks(db)
    refuseBrokenLinks(db, [TABLE], 'Visa status migration sonrası veri bütünlüğü hatası:')
  } catch (error) {
    const reason = error instanceof Error ? error.message : String(error)
    throw new Error(
      `visa_applications durum (randevu_alindi) migrasyonu başarısız, değişiklikler geri alındı: ${reason}`,
      { cause: error },
    )
  }
}

function holdsUnknownStatus(db: Database): boolean {
  return db.prepare(`SELECT 1 FROM ${TABLE} WHERE status NOT IN ${STATUSES} LIMIT 1`).get() !== undefined
}

/** The oldest tables lack some of today's required columns or hold nothing in them. */
function newValues(oldColumns: Set<string>): Record<string, string> {
  const oldOr = (column: string, fallback: string) =>
    oldColumns.has(column) ? `COALESCE(${column}, ${fallback})` : fallback
  const now = "strftime('%Y-%m-%dT%H:%M:%fZ', 'now')"
  return {
    status: oldColumns.has('status')
      ? `CASE WHEN status IN ${STATUSES} THEN status ELSE 'beklemede' END`
      : "'beklemede'",
    applicant_name: oldOr('applicant_name', "''"),
    country: oldOr('country', "''"),
    application_date: oldOr('application_date', "date('now')"),
    fee_kurus: oldOr('fee_kurus', '0'),
    is_deleted: oldOr('is_deleted', '0'),
    created_at: oldOr('created_at', now),
    updated_at: oldOr('updated_at', now),
  }
}
