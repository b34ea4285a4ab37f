import { type ComponentType, useLayoutEffect, useRef, useState } from 'react'
import { useT } from '../i18n'
import { TabBar } from '../kit/TabBar'
import { type Confirm, useConfirm } from '../kit/useConfirm'
import { BackupSection } from './BackupSection'
import { CashAccountsSection } from './CashAccountsSection'
import { CompanySection } from './CompanySection'
import { CurrencySection } from './CurrencySection'
import { AppearanceSection, AppInfoSection, LanguageSection, VersionSection } from './generalSections'
import { IdleLockSection } from './IdleLockSection'
import { PasswordSection } from './PasswordSection'
import { VatSection } from './VatSection'

const SETTINGS_TABS = ['general', 'company', 'finance', 'security', 'data'] as const
type SettingsTab = (typeof SETTINGS_TABS)[number]

/** Each section loads its own values when its tab is shown and stores every change by itself. */
const TAB_CONTENTS: Record<SettingsTab, ComponentType<Pick<Confirm, 'confirm'>>> = {
  general: () => (
    <>
      <VersionSection />
      <LanguageSection />
      <AppearanceSection />
      <AppInfoSection />
    </>
  ),
  company: CompanySection,
  finance: () => (
    <>
      <CashAccountsSection />
      <VatSection />
      <CurrencySection />
    </>
  ),
  security: () => (
    <>
      <PasswordSection />
      <IdleLockSection />
    </>
  ),
  data: BackupSection,
}

export function Ayarlar() {
  const t = useT()
  const [tab, setTab] = useState<SettingsTab>('general')
  const { confirm, leave, dialog } = useConfirm()
  const TabContent = TAB_CONTENTS[tab]

  // The tabs stay in sight while a section is scrolled; the next one starts at its top.
  const panel = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const scroller = panel.current?.closest('.main')
    if (scroller) scroller.scrollTop = 0
  }, [tab])

  return (
    <div className="tabbed">
      <TabBar
        isVertical
        tabs={SETTINGS_TABS.map(key => ({ key, label: t(`ayarlar.nav_${key}`) }))}
        activeKey={tab}
        onChange={next => next !== tab && leave(() => setTab(next))}
        ariaLabel={t('ayarlar.nav_label')}
      />
      <div ref={panel} className="stack" role="tabpanel" aria-label={t(`ayarlar.nav_${tab}`)}>
        <TabContent confirm={confirm} />
      </div>
      {dialog}
    </div>
  )
}
