// All settings on one page. A tab shows the cards of what the program has; its choice stands in the address.

import { useEffect, useState } from 'react'
import { useSearchParams } from 'react-router'
import type { AppUpdateInfo, Preferences } from '../../../shared/app/app'
import { useAnswer } from '../../base/useAnswer'
import { Panels } from '../../ui/arrangement'
import { PageHeader } from '../../ui/PageHeader'
import { PageScroll } from '../../ui/PageScroll'
import { TabBar } from '../../ui/Tabs'
import type { ThemeMode } from '../theme'
import { AppearanceCard } from './AppearanceCard'
import { AppLockCard } from './AppLockCard'
import { AccountSyncSettings } from './account/AccountSyncSettings'
import { AiSettingsCards } from './ai/AiSettingsCards'
import { BackupCard } from './BackupCard'
import { LawDataCard } from './LawDataCard'
import { LawyerProfileSettingsCard } from './LawyerProfileSettingsCard'
import { OfficialLawsCard } from './OfficialLawsCard'
import { PrivacySettingsCards } from './PrivacySettingsCards'
import { SoftwareUpdateCard } from './SoftwareUpdateCard'
import { savePreferences } from './savePreferences'
import { UsageAnalyticsCard } from './UsageAnalyticsCard'

const SETTINGS_TABS = [
  { id: 'account', label: '账号' },
  { id: 'general', label: '通用' },
  { id: 'ai', label: 'AI 助手' },
  { id: 'privacy', label: '隐私与安全' },
  { id: 'data', label: '数据' },
] as const

type SettingsTab = (typeof SETTINGS_TABS)[number]['id']

type SettingsPageProps = { theme: ThemeMode; onThemeChange: (mode: ThemeMode) => void }

export function SettingsPage({ theme, onThemeChange }: SettingsPageProps) {
  const { tab, selectSettingsTab } = useSettingsTab()
  const { preferences, changePreferences, showPreferences } = usePreferences()
  const update = useUpdateInfo()
  const cards = {
    account: <AccountSyncSettings />,
    general: (
      <>
        <AppearanceCard theme={theme} onThemeChange={onThemeChange} />
        <SoftwareUpdateCard preferences={preferences} onChange={changePreferences} update={update} />
        <LawyerProfileSettingsCard />
      </>
    ),
    ai: <AiSettingsCards preferences={preferences} onChange={changePreferences} />,
    privacy: (
      <>
        <PrivacySettingsCards preferences={preferences} onChange={changePreferences} onStored={showPreferences} />
        <UsageAnalyticsCard />
        <AppLockCard />
      </>
    ),
    data: (
      <>
        <OfficialLawsCard preferences={preferences} onChange={changePreferences} />
        <BackupCard />
        <LawDataCard />
      </>
    ),
  }
  return (
    <PageScroll>
      <PageHeader title="设置" subtitle="所有设置都存在这台电脑上。" />
      <TabBar
        label="设置分组"
        tabIdPrefix="settings-tab-"
        panelId="settings-tabpanel"
        tabs={SETTINGS_TABS}
        selected={tab}
        onSelect={selectSettingsTab}
      />
      <Panels role="tabpanel" id="settings-tabpanel" aria-labelledby={`settings-tab-${tab}`}>
        {cards[tab]}
      </Panels>
    </PageScroll>
  )
}

/** Changing the tab adds no step to the history. */
function useSettingsTab() {
  const [query, setQuery] = useSearchParams()
  const tab: SettingsTab = SETTINGS_TABS.find(({ id }) => id === query.get('tab'))?.id ?? 'general'
  function selectSettingsTab(id: SettingsTab) {
    setQuery(id === 'general' ? {} : { tab: id }, { replace: true })
  }
  return { tab, selectSettingsTab }
}

/** Asked once a visit, not at every change of the tab: it goes over the network. */
function useUpdateInfo(): AppUpdateInfo | null {
  const [update, setUpdate] = useState<AppUpdateInfo | null>(null)
  useEffect(() => {
    void kestrane.checkAppUpdate().then(setUpdate)
  }, [])
  return update
}

export type PreferencesProps = {
  /** Null until they are here. */
  preferences: Preferences | null
  /** Fails when they couldn't be stored. */
  onChange: (changes: Partial<Preferences>) => Promise<void>
}

function usePreferences() {
  const { value: preferences, replace } = useAnswer('getPreferences')
  const changePreferences = async (changes: Partial<Preferences>) => replace(await savePreferences(changes))
  return { preferences, changePreferences, showPreferences: replace }
}
