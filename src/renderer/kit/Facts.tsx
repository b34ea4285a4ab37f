import type { ReactNode } from 'react'

/** `wide` takes the whole line, `double` two columns, `rest` all after the first; `first` begins a new line. */
export type Fact = readonly [label: string, value: ReactNode, place?: 'wide' | 'double' | 'rest' | 'first']

/** The fields of one record, read only: pairs of a label and its value. An empty value shows as "-". */
export function Facts({ facts }: { facts: readonly Fact[] }) {
  return (
    <dl className="facts">
      {facts.map(([label, value, place]) => (
        <div key={label} className={place}>
          <dt>{label}</dt>
          <dd>{value === null || value === undefined || value === '' ? '-' : value}</dd>
        </div>
      ))}
    </dl>
  )
}
