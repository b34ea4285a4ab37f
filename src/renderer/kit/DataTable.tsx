import { type ReactNode, useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { type TextKey, useT } from '../i18n'
import { BulkActionBar } from './BulkActionBar'
import { Pagination } from './Pagination'
import { moveBetweenRows, useFocusInRows, useScrollingByKeyboard } from './rowFocus'
import { type SortState, sortRows } from './sortRows'
import { describeActions, HeaderCells, isPaired, TableRow, TotalCells } from './tableParts'
import { useLatest } from './useLatest'
import { placeOfPage, usePagination } from './usePagination'
import { useRowsInSight } from './useRowsInSight'
import type { Selection } from './useSelection'

/**
 * One column. Keep the list of columns outside the component (or in a `useMemo`), so that rows are drawn again only
 * when they change.
 */
export interface Column<Row> {
  /** Names the column; `totals` and `startSort` refer to it. */
  key: string
  /** A function where the heading has something to fill in. */
  header: TextKey | (() => string)
  /** What the cell shows; nothing to show appears as "-". */
  cell: (row: Row) => ReactNode
  /**
   * `number`: right-aligned. `amount`: the amount that counts, in bold. `grow`: takes the free width and is cut with "…"
   * (for names and descriptions). `cut`: is cut in small windows only. `brief`: shows only its beginning (for what
   * few rows have). `wrap`: breaks into lines.
   */
  kind?: 'number' | 'amount' | 'grow' | 'cut' | 'brief' | 'wrap'
  /** Colours the cell: `in` for income and what others owe, `out` for expense and debt. */
  tone?: (row: Row) => 'in' | 'out' | 'muted' | 'alert' | undefined
  /** Makes the heading a sort button; gives the value that the rows are ordered by. */
  sortBy?: (row: Row) => string | number | null
  /** For wide tables: the column that shares this one's cell, on a second line. Every record then has two lines. */
  below?: Column<Row>
  /** For the last column of a wide table, an amount or a state: it stands over the row buttons. */
  isOverActions?: boolean
}

/** A button at the end of each row. */
export interface RowAction<Row> {
  label: TextKey
  onClick: (row: Row) => void
  /** For what destroys or cancels. */
  isDanger?: boolean
  /** Rows that lack the button; every row has it unless told otherwise. */
  isHidden?: (row: Row) => boolean
  isDisabled?: (row: Row) => boolean
  /** Marks the button whose work is under way. */
  isBusy?: (row: Row) => boolean
  /** The button's tooltip, such as why it is disabled. */
  title?: (row: Row) => string | undefined
}

interface DataTableProps<Row> {
  columns: readonly Column<Row>[]
  /** `undefined` until the first answer arrives. */
  rows: readonly Row[] | undefined
  isLoading?: boolean
  /** The row's `id` unless told otherwise. */
  rowId?: (row: Row) => number | string
  /** `cancelled` rows are struck through, `off` ones (inactive) are pale. */
  rowState?: (row: Row) => 'cancelled' | 'off' | false | undefined
  /** For a row that tells more about the one above it: what it shows across all columns. */
  rowNote?: (row: Row) => ReactNode
  actions?: readonly RowAction<Row>[]
  /** Click or Enter on a row. */
  onOpen?: (row: Row) => void
  /** From `useSelection`; gives every row a tick box. Each load empties it. */
  selection?: Selection
  /** What the bar over the ticked rows offers; "Bulk Delete" when it has no label. */
  bulkAction?: { label?: string; onClick: () => void }
  startSort?: SortState
  /** For a list too long to be held here: `rows` is one page of it, already in order. */
  paging?: Paging
  /** Back to page 1 when this changes: the list's filters. */
  filters?: unknown
  /** The line under the rows, by column key. */
  totals?: Readonly<Record<string, ReactNode>>
  /** "No records found." when absent. */
  emptyText?: string
  /** `fill`: the page's main list, which takes the rest of the window. `low`: ends at 320 pixels. */
  height?: 'fill' | 'low'
  /** All rows in one go instead of pages of 100. Needs a `height`; only the rows in sight are drawn. */
  isWhole?: boolean
  /** Names the table for screen readers when no heading stands above it. */
  label?: string
}

export interface Paging {
  page: number
  total: number
  /** What the rows on hand were asked for by, as text. Ticks stay from page to page, but not under other filters. */
  answeredFilters: string | undefined
  setPage: (page: number) => void
  sort: SortState
  setSort: (sort: SortState) => void
}

/** Every list of the program: sorting, ticking, paging by 100, row buttons, totals, loading and empty state. */
export function DataTable<Row>(props: DataTableProps<Row>) {
  const {
    columns,
    rows,
    isLoading = false,
    rowId = idOf,
    rowState,
    actions = [],
    selection,
    bulkAction,
    totals,
    paging,
  } = props
  const t = useT()
  const [ownSort, setOwnSort] = useState(props.startSort)
  const sorted = useMemo(() => sortRows(rows ?? [], columns, ownSort, rowId), [rows, columns, ownSort, rowId])
  const ownPages = usePagination(sorted, props.isWhole ? Number.MAX_SAFE_INTEGER : undefined)
  const pages = paging ? { ...ownPages, ...paging, ...placeOfPage(paging.page, paging.total) } : ownPages
  const { sort, setSort } = paging ?? { sort: ownSort, setSort: setOwnSort }
  const box = useRef<HTMLDivElement>(null)
  const inSight = useRowsInSight(pages.pageItems, props.isWhole === true, box)
  const question = JSON.stringify([props.filters ?? paging?.answeredFilters, sort])
  useResetOnChange(question, pages.resetPage)
  // What another search finds is read from its beginning. Scrolling a new table too would make the browser lay out the
  // whole screen before the screen's requests are sent.
  const scrolledFor = useRef(question)
  useEffect(() => {
    if (scrolledFor.current !== question) box.current!.scrollTop = 0
    scrolledFor.current = question
  }, [question])
  useEmptySelectionOnChange(paging ? paging.answeredFilters : rows, selection)

  const latest = useLatest({ actions, selection, onOpen: props.onOpen })
  const onAction = useCallback((row: Row, index: number) => latest.current.actions[index]?.onClick(row), [latest])
  const onToggle = useCallback((id: number) => latest.current.selection?.toggle(id), [latest])
  const onOpen = useCallback((row: Row) => latest.current.onOpen?.(row), [latest])

  const onRowFocus = useFocusInRows(box)
  useScrollingByKeyboard(box)
  const turnTo = (page: number) => {
    pages.setPage(page)
    box.current!.scrollTop = 0
  }

  const pageIds = selection ? pages.pageItems.map(row => rowId(row) as number) : []
  const hasActions = actions.length > 0
  const hasActionCell = hasActions && !columns.at(-1)?.isOverActions
  const columnCount = columns.length + (selection ? 1 : 0) + (hasActionCell ? 1 : 0)
  return (
    <>
      {selection && bulkAction && (
        <BulkActionBar
          count={selection.count}
          actionLabel={bulkAction.label}
          onAction={bulkAction.onClick}
          onClear={selection.clear}
          onFocus={onRowFocus}
        />
      )}
      <div
        ref={box}
        className={['table', props.height, isPaired(columns) && 'paired'].filter(Boolean).join(' ')}
        aria-busy={isLoading && rows !== undefined}
        onScroll={inSight.onScroll}
      >
        <table aria-label={props.label} style={{ marginBlock: `${inSight.before}px ${inSight.after}px` }}>
          <thead>
            <tr>
              {selection && (
                <th>
                  <input
                    type="checkbox"
                    aria-label={t('common.select_all')}
                    checked={selection.isAllSelected(pageIds)}
                    disabled={pageIds.length === 0}
                    onChange={() => selection.toggleAll(pageIds)}
                  />
                </th>
              )}
              <HeaderCells columns={columns} hasActions={hasActions} sort={sort} onSort={setSort} />
            </tr>
          </thead>
          <tbody onKeyDown={moveBetweenRows} onFocus={onRowFocus}>
            {pages.total === 0 && (
              <tr>
                <td className={isLoading ? 'empty loading' : 'empty'} colSpan={columnCount}>
                  {isLoading ? t('common.loading') : rows && (props.emptyText ?? t('common.no_data'))}
                </td>
              </tr>
            )}
            {inSight.rows.map(row =>
              props.rowNote?.(row) ? (
                <tr key={rowId(row)}>
                  <td className="wrap" colSpan={columnCount}>
                    {props.rowNote(row)}
                  </td>
                </tr>
              ) : (
                <TableRow
                  key={rowId(row)}
                  row={row}
                  id={rowId(row)}
                  columns={columns as readonly Column<unknown>[]}
                  state={rowState?.(row) || undefined}
                  isSelected={selection?.isSelected(rowId(row) as number)}
                  shownActions={hasActions ? describeActions(actions, row) : undefined}
                  onAction={onAction as (row: unknown, index: number) => void}
                  onToggle={onToggle}
                  onOpen={props.onOpen && (onOpen as (row: unknown) => void)}
                />
              ),
            )}
          </tbody>
          {totals && pages.total > 0 && (
            <tfoot>
              <tr>
                {selection && <td />}
                <TotalCells columns={columns} totals={totals} />
                {hasActionCell && <td />}
              </tr>
            </tfoot>
          )}
        </table>
      </div>
      <Pagination {...pages} onPageChange={turnTo} />
    </>
  )
}

function idOf(row: unknown): number {
  return (row as { id: number }).id
}

function useResetOnChange(question: string, reset: () => void): void {
  const [answered, setAnswered] = useState(question)
  if (answered === question) return
  setAnswered(question)
  reset()
}

/** Rows that were ticked before a load may be gone after it. */
function useEmptySelectionOnChange(loaded: unknown, selection: Selection | undefined): void {
  const clear = selection?.clear
  const known = useRef(loaded)
  // Before the new rows can be clicked, or this would take the first tick with it.
  useLayoutEffect(() => {
    if (known.current !== loaded) clear?.()
    known.current = loaded
  }, [loaded, clear])
}
