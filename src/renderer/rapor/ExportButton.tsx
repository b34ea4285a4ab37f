import { useT } from '../i18n'

export function ExportButton({ isExporting, onClick }: { isExporting: boolean; onClick: () => void }) {
  const t = useT()
  return (
    <button type="button" className="btn" disabled={isExporting} aria-busy={isExporting} onClick={onClick}>
      {t(isExporting ? 'raporlar.exporting' : 'raporlar.export_excel')}
    </button>
  )
}
