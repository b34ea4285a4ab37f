import { type KeyboardEvent, memo, type ReactNode } from 'react'
import { type TextKey, useT } from '../i18n'
import { useCurrency } from '../utils/money'
import type { Column, RowAction } from './DataTable'
import type { SortState } from './sortRows'

interface Sorting {
  sort: SortState | undefined
  onSort: (sort: SortState) => void
}

export function HeaderCells<Row>(props: { columns: readonly Column<Row>[]; hasActions: boolean } & Sorting) {
  const { columns, hasActions, ...sorting } = props
  const t = useT()
  const [own, overActions] = splitColumns(columns, hasActions)
  const sortOf = (column: Column<Row> | undefined) => {
    const sortable = column ? linesOf(column).filter(line => line.sortBy) : []
    if (sortable.length === 0) return undefined
    return sortable.some(line => line.key === props.sort?.column) ? props.sort!.direction : 'none'
  }
  return (
    <>
      {own.map(column => (
        <th key={column.key} className={cellClass(column)} aria-sort={sortOf(column)}>
          {linesOf(column).map(line => (
            <Heading key={line.key} column={line} {...sorting} />
          ))}
        </th>
      ))}
      {hasActions && (
        <th className="acts" aria-sort={sortOf(overActions)}>
          {overActions && <Heading column={overActions} {...sorting} />}
          <span className="hidden-text">{t('common.actions')}</span>
        </th>
      )}
    </>
  )
}

function Heading<Row>({ column, sort, onSort }: { column: Column<Row> } & Sorting) {
  const t = useT()
  const title = typeof column.header === 'function' ? column.header() : t(column.header)
  if (!column.sortBy) return <div title={isCut(column) ? title : undefined}>{title}</div>
  const direction = sort?.column === column.key ? sort.direction : undefined
  return (
    <div>
      <button
        type="button"
        onClick={() =>
          onSort({ column: column.key, direction: direction === 'descending' ? 'ascending' : 'descending' })
        }
      >
        {title}
        {direction && <span aria-hidden="true"> {direction === 'descending' ? '↓' : '↑'}</span>}
      </button>
    </div>
  )
}

export function TotalCells<Row>(props: {
  columns: readonly Column<Row>[]
  totals: Readonly<Record<string, ReactNode>>
}) {
  return props.columns.map(column => (
    <td key={column.key} className={cellClass(column)}>
      {column.below
        ? linesOf(column).map(line => <div key={line.key}>{props.totals[line.key]}</div>)
        : props.totals[column.key]}
    </td>
  ))
}

interface TableRowProps {
  row: unknown
  id: number | string
  columns: readonly Column<unknown>[]
  state: string | undefined
  isSelected: boolean | undefined
  /** Only what the buttons look like, as text: new handlers alone must not draw the row again. */
  shownActions: string | undefined
  onAction: (row: unknown, index: number) => void
  onToggle: (id: number) => void
  onOpen: ((row: unknown) => void) | undefined
}

export const TableRow = memo(function TableRow(props: TableRowProps) {
  const { row, id, columns, state, isSelected, shownActions, onAction, onToggle, onOpen } = props
  const t = useT()
  // Amounts in the cells change with it, though no row does.
  useCurrency()
  const hasTwoLines = isPaired(columns)
  const [own, overActions] = splitColumns(columns, shownActions !== undefined)
  const buttons =
    shownActions &&
    (JSON.parse(shownActions) as ShownAction[]).map(({ index, label, isDanger, isDisabled, isBusy, title }) => (
      <button
        key={index}
        type="button"
        className={isDanger ? 'btn danger' : 'btn'}
        disabled={isDisabled}
        aria-busy={isBusy}
        title={title}
        onClick={() => onAction(row, index)}
      >
        {t(label)}
      </button>
    ))
  return (
    <tr
      className={state}
      tabIndex={onOpen && 0}
      onClick={onOpen && (event => isOnRowItself(event.target) && onOpen(row))}
      onKeyDown={onOpen && (event => takeEnter(event) && onOpen(row))}
    >
      {isSelected !== undefined && (
        <td>
          <input
            type="checkbox"
            aria-label={t('common.select_row')}
            checked={isSelected}
            onChange={() => onToggle(id as number)}
          />
        </td>
      )}
      {own.map(column =>
        hasTwoLines ? (
          <td key={column.key} className={cellClass(column)}>
            {linesOf(column).map(line => (
              <Content key={line.key} as="div" className={line.tone?.(row)} column={line} row={row} />
            ))}
          </td>
        ) : (
          <Content key={column.key} as="td" className={cellClass(column, row)} column={column} row={row} />
        ),
      )}
      {buttons && (
        <td className="acts">
          {overActions && <Content as="div" className={cellClass(overActions, row)} column={overActions} row={row} />}
          {hasTwoLines ? <div>{buttons}</div> : buttons}
        </td>
      )}
    </tr>
  )
})

interface ContentProps {
  as: 'td' | 'div'
  className: string | undefined
  column: Column<unknown>
  row: unknown
}

function Content({ as: Element, className, column, row }: ContentProps) {
  const content = column.cell(row)
  return (
    <Element className={className} title={isCut(column) && typeof content === 'string' ? content : undefined}>
      {isBlank(content) ? '-' : content}
    </Element>
  )
}

interface ShownAction {
  index: number
  label: TextKey
  isDanger?: boolean
  isDisabled?: boolean
  isBusy?: boolean
  title?: string
}

export function describeActions<Row>(actions: readonly RowAction<Row>[], row: Row): string {
  const shown: ShownAction[] = []
  actions.forEach(({ label, isDanger, isHidden, isDisabled, isBusy, title }, index) => {
    if (isHidden?.(row)) return
    shown.push({
      index,
      label,
      isDanger,
      isDisabled: isDisabled?.(row),
      isBusy: isBusy?.(row),
      title: title?.(row),
    })
  })
  return JSON.stringify(shown)
}

/** Whether every record has two lines. */
export function isPaired<Row>(columns: readonly Column<Row>[]): boolean {
  return columns.some(column => column.below || column.isOverActions)
}

function linesOf<Row>(column: Column<Row>): Column<Row>[] {
  return column.below ? [column, column.below] : [column]
}

/** The columns with a cell of their own, and the one that shares the cell of the row buttons. */
function splitColumns<Row>(
  columns: readonly Column<Row>[],
  hasActions: boolean,
): [readonly Column<Row>[], Column<Row>?] {
  const last = columns.at(-1)
  return hasActions && last?.isOverActions ? [columns.slice(0, -1), last] : [columns]
}

const KIND_CLASSES = { number: 'num', amount: 'sum', grow: 'grow', cut: 'cut', brief: 'brief', wrap: 'wrap' }

function cellClass<Row>(column: Column<Row>, row?: Row): string | undefined {
  const tone = row === undefined ? undefined : column.tone?.(row)
  return [column.kind && KIND_CLASSES[column.kind], tone].filter(Boolean).join(' ') || undefined
}

function isCut<Row>(column: Column<Row>): boolean {
  return column.kind === 'grow' || column.kind === 'cut' || column.kind === 'brief'
}

function isBlank(content: ReactNode): boolean {
  return content === null || content === undefined || content === ''
}

/** The key is used up here, or it would go on to press the button that gets the focus in the opened view. */
function takeEnter(event: KeyboardEvent): boolean {
  const isForRow = event.key === 'Enter' && event.target === event.currentTarget
  if (isForRow) event.preventDefault()
  return isForRow
}

function isOnRowItself(target: EventTarget): boolean {
  return !(target as Element).closest('button, a, input, select, textarea, label')
}
