interface ValueRowsProps {
  rows: readonly (readonly [label: string, value: string | undefined])[]
}

/** Labels with their values line by line, so that a long path stays in one piece. */
export function ValueRows({ rows }: ValueRowsProps) {
  return (
    <dl className="rows">
      {rows.map(([label, value]) => (
        <div key={label}>
          <dt>{label}</dt>
          <dd>{value || '-'}</dd>
        </div>
      ))}
    </dl>
  )
}
