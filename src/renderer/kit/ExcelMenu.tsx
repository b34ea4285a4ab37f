import { useT } from '../i18n'
import { DropMenu, type DropMenuItem, type DropMenuProps } from './DropMenu'

export type ExcelMenuItem = DropMenuItem

/** The drop-down with what a list offers for Excel. */
export function ExcelMenu({ label, ...menu }: Omit<DropMenuProps, 'label'> & { label?: string }) {
  const t = useT()
  return <DropMenu label={label ?? t('common.excel_menu')} {...menu} />
}
