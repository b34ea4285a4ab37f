import { memo, type ReactNode } from 'react'
import { type TextKey, useT } from '../i18n'
import { useCurrency } from '../utils/money'
import type { Column, RowAction } from './DataTable'
import type { SortState } from './sortRows'

interface HeaderCellProps<Row> {
  column: Column<Row>
  sort: SortState | undefined
  onSort: (sort: SortState) => void
}

export function HeaderCell<Row>({ column, sort, onSort }: HeaderCellProps<Row>) {
  const t = useT()
  const title = typeof column.header === 'function' ? column.header() : t(column.header)
  const direction = sort?.column === column.key ? sort.direction : undefined
  if (!column.sortBy)
    return (
      <th className={cellClass(column)} title={isCut(column) ? title : undefined}>
        {title}
      </th>
    )
  return (
    <th className={cellClass(column)} aria-sort={direction ?? 'none'}>
      <button
        type="button"
        onClick={() =>
          onSort({ column: column.key, direction: direction === 'descending' ? 'ascending' : 'descending' })
        }
      >
        {title}
        {direction && <span aria-hidden="true"> {direction === 'descending' ? '↓' : '↑'}</span>}
      </button>
    </th>
  )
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
  return (
    <tr
      className={state}
      tabIndex={onOpen && 0}
      onClick={onOpen && (event => isOnRowItself(event.target) && onOpen(row))}
      onKeyDown={onOpen && (event => event.key === 'Enter' && event.target === event.currentTarget && onOpen(row))}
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
      {columns.map(column => {
        const content = column.cell(row)
        return (
          <td
            key={column.key}
            className={cellClass(column, row)}
            title={isCut(column) && typeof content === 'string' ? content : undefined}
          >
            {isBlank(content) ? '-' : content}
          </td>
        )
      })}
      {shownActions !== undefined && (
        <td className="acts">
          {(JSON.parse(shownActions) as ShownAction[]).map(([index, label, isDanger]) => (
            <button
              key={index}
              type="button"
              className={isDanger ? 'btn danger' : 'btn'}
              onClick={() => onAction(row, index)}
            >
              {t(label)}
            </button>
          ))}
        </td>
      )}
    </tr>
  )
})

type ShownAction = [index: number, label: TextKey, isDanger: boolean]

export function describeActions<Row>(actions: readonly RowAction<Row>[], row: Row): string {
  const shown: ShownAction[] = []
  actions.forEach(({ label, isDanger = false, isHidden }, index) => {
    if (!isHidden?.(row)) shown.push([index, label, isDanger])
  })
  return JSON.stringify(shown)
}

const KIND_CLASSES = { number: 'num', amount: 'sum', grow: 'grow', cut: 'cut', wrap: 'wrap' }

export function cellClass<Row>(column: Column<Row>, row?: Row): string | undefined {
  const tone = row === undefined ? undefined : column.tone?.(row)
  return [column.kind && KIND_CLASSES[column.kind], tone].filter(Boolean).join(' ') || undefined
}

function isCut<Row>(column: Column<Row>): boolean {
  return column.kind === 'grow' || column.kind === 'cut'
}

function isBlank(content: ReactNode): boolean {
  return content === null || content === undefined || content === ''
}

function isOnRowItself(target: EventTarget): boolean {
  return !(target as Element).closest('button, a, input, select, textarea, label')
}
