import { type ComponentType, useState } from 'react'
import { type TextKey, useT } from '../i18n'
import { TabBar } from '../kit/TabBar'
import { useConfirm } from '../kit/useConfirm'
import { LanSettings } from '../lan/LanSettings'
import { DayEndView } from './gunSonu/DayEndView'
import { CostingView } from './maliyet/CostingView'
import { MenuManager } from './menu/MenuManager'
import { PriceList } from './menu/PriceList'
import { ReceiptPrinterSettings } from './print/ReceiptPrinterSettings'
import { Tables } from './tables/Tables'

/** The page's parts in the order of their buttons. Each is mounted afresh at every click and loads its own data. */
const SECTIONS = {
  masalar: { label: 'restoran.tab_tables', content: Tables },
  menu: { label: 'restoran.tab_menu', content: MenuManager },
  fiyatlar: { label: 'restoran.tab_prices', content: PriceList },
  maliyet: { label: 'restoran.tab_cost', content: CostingView },
  gunsonu: { label: 'restoran.tab_dayend', content: DayEndView },
  yazici: { label: 'restoran.tab_printer', content: ReceiptPrinterSettings },
  mutfak: { label: 'restoran.kitchen_screen_tab', content: LanSettings },
} satisfies Record<string, { label: TextKey; content: ComponentType }>

type SectionKey = keyof typeof SECTIONS

export function Restoran() {
  const t = useT()
  const [shown, setShown] = useState({ key: 'masalar' as SectionKey, visit: 0 })
  const { leave, dialog } = useConfirm()
  const Content = SECTIONS[shown.key].content
  return (
    <>
      <TabBar
        look="title"
        ariaLabel={t('restoran.menu_title')}
        tabs={(Object.keys(SECTIONS) as SectionKey[]).map(key => ({ key, label: t(SECTIONS[key].label) }))}
        activeKey={shown.key}
        onChange={key => leave(() => setShown({ key, visit: shown.visit + 1 }))}
      />
      <Content key={shown.visit} />
      {dialog}
    </>
  )
}
