import type { Column } from '../kit/DataTable'
import { formatDate } from '../utils/dates'
import { formatCurrency } from '../utils/money'

type FieldOf<Row, Value> = { [Field in keyof Row]-?: Row[Field] extends Value ? Field : never }[keyof Row] & string
type Header<Row> = Column<Row>['header']

/** Columns that show one field of a row: `const { text, date, money } = columnsOf<Tour>()`. */
export function columnsOf<Row>() {
  return {
    text: (key: FieldOf<Row, string | null>, header: Header<Row>, kind?: Column<Row>['kind']): Column<Row> => ({
      key,
      header,
      cell: row => row[key] as string | null,
      kind,
    }),
    date: (key: FieldOf<Row, string | null>, header: Header<Row>): Column<Row> => ({
      key,
      header,
      cell: row => formatDate(row[key] as string | null),
    }),
    money: (
      key: FieldOf<Row, number | null | undefined>,
      header: Header<Row>,
      kind: 'number' | 'amount' = 'number',
    ): Column<Row> => ({ key, header, cell: row => formatCurrency(row[key] as number), kind }),
  }
}

/** Two columns in one cell of a wide table. */
export function over<Row>(upper: Column<Row>, lower: Column<Row>): Column<Row> {
  return { ...upper, below: lower }
}
