import type { ListPage, ListPart } from '../../../shared/api/contract'
import type { DocumentDetail, DocumentFilters, DocumentListRow, TradeDocument } from '../../../shared/api/trade'
import { getDatabase, statement } from '../../database/db'
import { contains, likeParam } from '../../database/likeEscape'
import { cancelStatus, countRows, dayRange, filterList, pageOf, readList, WHOLE_LIST } from '../../database/lists'
import { t } from '../../i18n'
import { assertPaymentType } from './draft'
import { type DocumentKind, SALE } from './kinds'

/** No join, which would also be made for all the documents before a page. */
const ACCOUNT_NAME = '(SELECT name FROM cari_accounts WHERE id = doc.cari_account_id) AS cari_account_name'
const FROM_TAB = 'EXISTS (SELECT 1 FROM open_tab_items WHERE paid_sale_id = doc.id AND is_deleted = 0) AS from_tab'
const PRODUCT_NAMES = `
  group_concat(product.name || '::' || line.quantity_milliunit || '::' || line.unit, ';;' ORDER BY line.id)`
const NAMED_LINES = 'json_group_array(json_array(product.name, line.quantity_milliunit, line.unit) ORDER BY line.id)'

export type NamedLine = [productName: string, quantityMilliunit: number, unit: string]

/** Which documents a list holds: a condition on `doc`, and its values. */
interface Matching {
  condition: string
  values: object
}

/** Every matching document, newest first, or the part of them that is asked for. */
export function listDocuments<Row extends DocumentListRow>(
  kind: DocumentKind,
  filters: DocumentFilters,
  part = WHOLE_LIST,
): Row[] {
  return readDocuments(kind, conditionFor(kind, filters), part)
}

export function listDocumentPage<Row extends DocumentListRow>(
  kind: DocumentKind,
  filters: DocumentFilters,
  part: ListPart,
): ListPage<Row> {
  const matching = conditionFor(kind, filters)
  if (filters.search) return searchPage(kind, matching, part)
  const countAll = () => countRows(`${kind.table} doc WHERE ${matching.condition}`, matching.values)
  return pageOf(readDocuments<Row>(kind, matching, part), part, countAll)
}

/** The documents of the list, one at a time, with lines that no product's name can garble. */
export function* eachDocumentWithLines(
  kind: DocumentKind,
  filters: DocumentFilters,
): Generator<[TradeDocument, NamedLine[]]> {
  const { sql, values } = listQuery(kind, conditionFor(kind, filters), NAMED_LINES, WHOLE_LIST)
  for (const row of getDatabase().prepare<object, DocumentListRow>(sql).iterate(values)) {
    yield [row, JSON.parse(row.product_names!)]
  }
}

/** A cancelled document is found too. */
export function findDocument<Detail extends DocumentDetail>(kind: DocumentKind, id: number): Detail | null {
  const header = statement<Detail>(`
    SELECT ${headerColumns(kind)}, cheque.check_no, cheque.bank_name AS check_bank, cheque.drawer AS check_drawer,
      cheque.due_date AS check_due_date, cheque.status AS check_status
    FROM ${kind.table} doc
    LEFT JOIN checks cheque ON cheque.id = doc.related_check_id AND cheque.is_deleted = 0
    WHERE doc.id = ? AND doc.is_deleted = 0`).get(id)
  if (!header) return null
  const items = statement(`SELECT line.*, product.name AS product_name ${liveLines(kind, '?')} ORDER BY line.id`).all(
    id,
  )
  return { ...header, items }
}

export function requireDocument(kind: DocumentKind, id: number): DocumentDetail {
  const document = findDocument(kind, id)
  if (!document) throw new Error(t(kind.notFound))
  return document
}

export function requireEditable(kind: DocumentKind, id: number): DocumentDetail {
  const document = requireDocument(kind, id)
  if (document.is_cancelled) throw new Error(t(kind.cancelledEdit))
  return document
}

/** A search may go through every line, so it is made once, for the page and its count alike. */
function searchPage<Row extends object>(kind: DocumentKind, matching: Matching, part: ListPart): ListPage<Row> {
  const sql = `SELECT doc.id FROM ${kind.table} doc WHERE ${matching.condition} ${orderOf(kind, part)}`
  const found = getDatabase().prepare(sql).pluck().all(matching.values)
  const ids = JSON.stringify(found.slice(part.offset, part.offset + part.limit))
  const onPage = { condition: 'doc.id IN (SELECT value FROM json_each(@ids))', values: { ids } }
  return { rows: readDocuments<Row>(kind, onPage, { ...part, offset: 0 }), total: found.length }
}

function readDocuments<Row extends object>(kind: DocumentKind, matching: Matching, part: ListPart): Row[] {
  const { sql, values } = listQuery(kind, matching, PRODUCT_NAMES, part)
  return readList<Row>(sql, values)
}

/** `linesAs` is the aggregate that makes one text of a document's live lines. */
function listQuery(kind: DocumentKind, { condition, values }: Matching, linesAs: string, part: ListPart) {
  const sql = `
    SELECT ${headerColumns(kind)}, (SELECT ${linesAs} ${liveLines(kind, 'doc.id')}) AS product_names
    FROM ${kind.table} doc WHERE ${condition} ${orderOf(kind, part)} LIMIT @limit OFFSET @offset`
  return { sql, values: { ...values, limit: part.limit, offset: part.offset } }
}

function orderOf(kind: DocumentKind, { isOldestFirst }: ListPart): string {
  const direction = isOldestFirst ? 'ASC' : 'DESC'
  return `ORDER BY doc.${kind.dateColumn} ${direction}, doc.id ${direction}`
}

/** Every column named here stands in the sales' two `…_listed` indexes, so counting and searching read no rows. */
function conditionFor(kind: DocumentKind, { search, payment_type, status, ...range }: DocumentFilters): Matching {
  if (payment_type) assertPaymentType(kind, payment_type)
  const { conditions, values } = filterList({
    payment: [payment_type, 'doc.payment_type = @payment'],
    ...cancelStatus('doc.is_cancelled', status),
    ...dayRange(`doc.${kind.dateColumn}`, range),
    search: [search && likeParam(search), matchesSearch(kind)],
  })
  return { condition: `doc.is_deleted = 0${conditions}`, values }
}

/**
 * Folding is what takes the time, so each name is folded once and not for every line that it stands on. A number is
 * ASCII, which LIKE folds by itself.
 */
function matchesSearch(kind: DocumentKind): string {
  return String.raw`(doc.${kind.numberColumn} LIKE @search ESCAPE '\'
    OR doc.cari_account_id IN (SELECT id FROM cari_accounts WHERE ${contains('name', 'search')})
    OR doc.id IN (
      SELECT ${kind.lineLink} FROM ${kind.linesTable}
      WHERE is_deleted = 0 AND product_id IN (SELECT id FROM products WHERE ${contains('name', 'search')})))`
}

function headerColumns(kind: DocumentKind): string {
  return `doc.*, ${ACCOUNT_NAME}${kind === SALE ? `, ${FROM_TAB}` : ''}`
}

function liveLines(kind: DocumentKind, documentId: string): string {
  return `FROM ${kind.linesTable} line JOIN products product ON product.id = line.product_id
    WHERE line.${kind.lineLink} = ${documentId} AND line.is_deleted = 0`
}
