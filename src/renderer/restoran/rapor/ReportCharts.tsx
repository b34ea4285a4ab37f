import type { ReactNode } from 'react'
import { type ReportSection, sharePct, totalKurusOf } from '../../../shared/restoranSections'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { formatQuantity } from '../../utils/formatQuantity'
import { formatCurrency } from '../../utils/money'
import { formatPercent } from '../../utils/parseNumber'
import type { ScreenSections } from './sections'
import './charts.css'

interface Earning {
  total_kurus: number
}

const CHART_HEIGHT = 120
/** So that nothing still shows as something: pixels of a column, percent of a bar. */
const LEAST_SIZE = 2
const MOST_LABELS = 31
/** A few columns stay together instead of spreading over the page. */
const MOST_PIXELS_PER_COLUMN = 40

export function ReportCharts({ sections }: { sections: ScreenSections }) {
  const { daily, hours, topProducts, categories, tables, payments } = sections
  const money = (row: Earning) => formatCurrency(row.total_kurus)
  const moneyAndShareIn = (rows: Earning[]) => (row: Earning) =>
    `${money(row)} (${formatPercent(sharePct(row.total_kurus, totalKurusOf(rows)))})`
  return (
    <>
      <ColumnChart section={daily} labelOf={day => day.date.slice(-2)} />
      <ColumnChart section={hours} labelOf={({ hour }) => String(hour).padStart(2, '0')} />
      <div className="columns" style={{ '--min': '340px' }}>
        <BarChart
          section={topProducts}
          sizeOf={product => product.quantity_milliunit}
          textOf={product => `${formatQuantity(product.quantity_milliunit)} · ${money(product)}`}
        />
        <BarChart section={categories} textOf={moneyAndShareIn(categories.rows)} />
        <BarChart section={tables} textOf={money} />
        <BarChart section={payments} textOf={moneyAndShareIn(payments.rows)} />
      </div>
    </>
  )
}

interface ChartProps<Row> {
  section: ReportSection<Row, string>
}

/** Screen readers get the texts of the tooltips as a list. */
function ColumnChart<Row extends Earning>({ section, labelOf }: ChartProps<Row> & { labelOf: (row: Row) => string }) {
  const { rows } = section
  const scale = scaleOf(rows.map(row => row.total_kurus))
  const labelStep = Math.ceil(rows.length / MOST_LABELS)
  const columns = rows.map((row, index) => ({
    tip: `${nameOf(section, row)}: ${formatCurrency(row.total_kurus)}`,
    label: index % labelStep === 0 ? labelOf(row) : '',
    height: scale(row.total_kurus, CHART_HEIGHT),
  }))
  const percentAt = (place: number) => `${(place * 100) / rows.length}%`
  return (
    <ChartSection section={section}>
      <svg
        className="chart"
        height={CHART_HEIGHT + 20}
        style={{ maxWidth: rows.length * MOST_PIXELS_PER_COLUMN }}
        aria-hidden="true"
      >
        <line className="axis" x2="100%" y1={CHART_HEIGHT + 0.5} y2={CHART_HEIGHT + 0.5} />
        {columns.map(({ tip, label, height }, index) => (
          <g key={tip}>
            <title>{tip}</title>
            <rect
              className="in"
              x={percentAt(index + 0.15)}
              width={percentAt(0.7)}
              y={CHART_HEIGHT - height}
              height={height}
            />
            <text x={percentAt(index + 0.5)} y={CHART_HEIGHT + 16} textAnchor="middle">
              {label}
            </text>
          </g>
        ))}
      </svg>
      <ul className="hidden-text">
        {columns.map(({ tip }) => (
          <li key={tip}>{tip}</li>
        ))}
      </ul>
    </ChartSection>
  )
}

interface BarChartProps<Row> extends ChartProps<Row> {
  sizeOf?: (row: Row) => number
  textOf: (row: Row) => string
}

function BarChart<Row extends Earning>({ section, sizeOf = row => row.total_kurus, textOf }: BarChartProps<Row>) {
  const scale = scaleOf(section.rows.map(sizeOf))
  const bars = section.rows.map((row, id) => ({ id, row, name: nameOf(section, row) }))
  return (
    <ChartSection section={section}>
      <ul className="restoran-bars">
        {bars.map(({ id, row, name }) => (
          <li key={id}>
            <span title={name}>{name}</span>
            <span className="share">
              <i className="in" style={{ width: `${scale(sizeOf(row), 100)}%` }} />
            </span>
            <span>{textOf(row)}</span>
          </li>
        ))}
      </ul>
    </ChartSection>
  )
}

function ChartSection<Row>({ section, children }: ChartProps<Row> & { children: ReactNode }) {
  const t = useT()
  return <Block title={t(section.title)}>{section.rows.length > 0 && children}</Block>
}

function nameOf<Row>(section: ReportSection<Row, string>, row: Row): string {
  return section.columns[0]!.cell(row)
}

/** The largest value takes the full size. */
function scaleOf(values: number[]): (value: number, fullSize: number) => number {
  const largest = Math.max(1, ...values)
  return (value, fullSize) => Math.max(LEAST_SIZE, Math.round((value * fullSize) / largest))
}
