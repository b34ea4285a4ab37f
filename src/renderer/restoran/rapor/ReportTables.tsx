import type { ReportSection } from '../../../shared/restoranSections'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { type Column, DataTable } from '../../kit/DataTable'
import type { ScreenSections } from './sections'

const MOST_ROWS_UNSCROLLED = 12

export function BreakdownTables({ sections }: { sections: ScreenSections }) {
  const t = useT()
  const { daily, topProducts, categories, tables, payments, hours } = sections
  return (
    <div className="columns" style={{ '--min': '340px' }}>
      {[daily, topProducts, categories, tables, payments, hours].map(section => (
        <Block key={section.title} title={t(section.title)}>
          <SectionTable<object> section={section} />
          {section === payments && <p className="hint">{t('restoran_rapor.payments_note')}</p>}
        </Block>
      ))}
    </div>
  )
}

export function LossTables({ sections }: { sections: ScreenSections }) {
  const t = useT()
  return (
    <Block title={t('restoran_rapor.loss_title')}>
      {sections.losses.map(section => (
        <div key={section.title}>
          <h3>{t(section.title)}</h3>
          {section.rows.length > 0 ? (
            <SectionTable section={section} />
          ) : (
            <p className="hint">{t('restoran_rapor.no_records')}</p>
          )}
        </div>
      ))}
      <p className="hint">{t('restoran_rapor.detail_limit_note')}</p>
    </Block>
  )
}

function SectionTable<Row>({ section }: { section: ReportSection<Row, string> }) {
  const t = useT()
  const columns = section.columns.map(
    ({ header, kind, cell }): Column<{ row: Row }> => ({
      key: header,
      header,
      kind,
      cell: ({ row }) => cell(row),
    }),
  )
  return (
    <DataTable
      {...(section.rows.length > MOST_ROWS_UNSCROLLED && { isWhole: true, height: 'low' })}
      label={t(section.title)}
      columns={columns}
      rows={section.rows.map((row, id) => ({ id, row }))}
      emptyText={t('restoran_rapor.no_records')}
    />
  )
}
