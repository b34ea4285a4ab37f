/*
 * Looks for one text in the records of several areas and returns short results that say where to
 * navigate. Each group describes its table in pieces of SQL, from which queryOf builds a query;
 * search runs these one after another with the same bound pattern. The results therefore stay
 * together by group, in the order of the list, with at most five from each.
 */
import { type SearchResult, searchTextOf } from '../../../shared/api/rapor/search'
import { statement } from '../../database/db'
import { beginsWith, containsAny, likeParam } from '../../database/likeEscape'
import { t } from '../../i18n'
import { type DocumentKind, PURCHASE, SALE } from '../trade/kinds'

const LIMIT_PER_GROUP = 5

/** All but the first two fields are pieces of the query. */
interface Group extends Pick<SearchResult, 'type' | 'navigateTo'> {
  table: string
  /**
   * It stands between two ANDs without brackets, so a condition with OR has to bring its own.
   */
  only?: string
  /**
   * Plain column names, since queryOf puts the table alias before them; order, title and subtitle
   * may be whole expressions.
   */
  matched: string[]
  order: string
  title: string
  subtitle: string
}

/**
 * The last resort for a title: a record with id 2 and no number is shown as #2.
 */
const NUMBER_SIGN_AND_ID = `'#' || id`

/**
 * These strings become part of the SQL text as they are, so they must stay constants of the
 * program. What the user typed goes in as a parameter.
 */
const GROUPS: readonly Group[] = [
  {
    type: 'cari',
    navigateTo: 'cari',
    table: 'cari_accounts',
    matched: ['name', 'phone', 'tax_number'],
    order: nameFirst('name'),
    title: 'name',
    subtitle: firstOf('phone', 'tax_number'),
  },
  {
    type: 'check',
    navigateTo: 'cek',
    table: 'checks',
    matched: ['check_no', 'drawer', 'bank_name'],
    order: 'due_date DESC',
    title: firstOf('check_no', 'drawer', NUMBER_SIGN_AND_ID),
    // Without a number, the drawer is the title already.
    subtitle: firstOf(`iif(check_no <> '', drawer, NULL)`, 'bank_name'),
  },
  {
    type: 'product',
    navigateTo: 'stok',
    table: 'products',
    only: 'is_service = 0',
    matched: ['name', 'sku', 'barcode'],
    order: nameFirst('name'),
    title: 'name',
    subtitle: firstOf('sku', 'barcode'),
  },
  documentGroup('sale', SALE),
  documentGroup('purchase', PURCHASE),
  {
    type: 'tour',
    navigateTo: 'turizm',
    table: 'tours',
    matched: ['name'],
    order: nameFirst('name', 'start_date DESC'),
    title: 'name',
    subtitle: 'start_date',
  },
  {
    type: 'hotel',
    navigateTo: 'turizm',
    table: 'hotel_reservations',
    matched: ['hotel_name'],
    order: nameFirst('hotel_name', 'check_in_date DESC'),
    title: 'hotel_name',
    subtitle: 'check_in_date',
  },
  {
    type: 'visa',
    navigateTo: 'turizm',
    table: 'visa_applications',
    matched: ['applicant_name', 'country'],
    order: nameFirst('applicant_name', 'application_date DESC'),
    title: 'applicant_name',
    subtitle: 'country',
  },
  {
    type: 'property',
    navigateTo: 'emlak',
    table: 'real_estate_properties',
    matched: ['title', 'address'],
    order: nameFirst('title'),
    title: 'title',
    subtitle: 'address',
  },
  {
    type: 'tab',
    navigateTo: 'restoran',
    table: 'open_tabs',
    only: `status = 'open'`,
    matched: ['table_no'],
    order: 'opened_at DESC',
    title: 'table_no',
    subtitle: 'opened_at',
  },
]

/** The first few records of every group that hold the text. */
export function search(query: string): SearchResult[] {
  // The type is not checked at run time by TypeScript, so a value of another kind is refused here.
  if (typeof query !== 'string') throw new Error(t('globalSearch.err_invalid_query'))
  const text = searchTextOf(query)
  // Null means that the query gives nothing to search for, so the database is not asked.
  if (text === null) return []
  return GROUPS.flatMap(group => statement<SearchResult>(queryOf(group)).all({ pattern: likeParam(text) }))
}

function queryOf({ type, navigateTo, table, only = 'TRUE', matched, order, title, subtitle }: Group): string {
  const columns = matched.map(column => `record.${column}`)
  return `
    SELECT '${type}' AS type, id, COALESCE(${title}, '') AS title, COALESCE(${subtitle}, '') AS subtitle,
      '${navigateTo}' AS navigateTo
    FROM ${table} record
    WHERE is_deleted = 0 AND ${only} AND ${containsAny(columns, 'pattern')}
    ORDER BY ${order} LIMIT ${LIMIT_PER_GROUP}`
}

function documentGroup(type: Group['type'], { name, table, numberColumn, dateColumn }: DocumentKind): Group {
  // The alias record comes from queryOf, and this text works only inside its query.
  const accountName = `SELECT NULLIF(name, '') FROM cari_accounts WHERE id = record.cari_account_id`
  // concat_ws leaves out NULLs together with their separator: a sale without an account reads
  // 2025-03-01, one with an account 2025-03-01 · Ege Gıda.
  return {
    type,
    navigateTo: name,
    table,
    matched: [numberColumn, 'description'],
    order: `${dateColumn} DESC, id DESC`,
    title: firstOf(numberColumn, NUMBER_SIGN_AND_ID),
    subtitle: `concat_ws(' · ', NULLIF(${dateColumn}, ''), (${accountName}))`,
  }
}

/** Names that begin with the text, then all others. */
function nameFirst(column: string, order = column): string {
  // The comparison gives 1 or 0, so descending order puts the matches at the beginning of the name
  // first, before the limit cuts the list.
  return `${beginsWith(column, 'pattern')} DESC, ${order}`
}

/** The first of the texts that is not empty. */
function firstOf(...texts: string[]): string {
  // NULLIF makes an empty text NULL, so that COALESCE moves on to the next. If none is left the
  // result is NULL, which queryOf turns into an empty text. SQLite's COALESCE needs two arguments
  // or more.
  return `COALESCE(${texts.map(text => `NULLIF(${text}, '')`).join(', ')})`
}
