import type { DateRange } from '../../../../shared/api/contract'
import { dayRange, filterList } from '../../../database/lists'
import type { DocumentKind } from '../kinds'

/** A condition on the documents' table under the name `doc`, and its named values. */
export interface LiveDocuments {
  condition: string
  values: Record<string, unknown>
}

/** Gives `cheque.status`; a deleted cheque is none. */
export const JOIN_CHECK = 'LEFT JOIN checks cheque ON cheque.id = doc.related_check_id AND cheque.is_deleted = 0'

/** The documents that count in every report: neither deleted nor cancelled, and dated in the period. */
export function liveDocumentsOf(kind: DocumentKind, period: DateRange): LiveDocuments {
  const { conditions, values } = filterList(dayRange(`doc.${kind.dateColumn}`, period))
  return { condition: `doc.is_deleted = 0 AND doc.is_cancelled = 0${conditions}`, values }
}

/**
 * `FROM … WHERE …` for their live lines, under the name `line`. The cross join makes the documents' dates lead: to
 * group by product, the database would else read the lines of all years in the products' order.
 */
export function fromLinesOf(kind: DocumentKind, { condition }: LiveDocuments): string {
  return `FROM ${kind.table} doc CROSS JOIN ${kind.linesTable} line ON line.${kind.lineLink} = doc.id
    WHERE ${condition} AND line.is_deleted = 0`
}
