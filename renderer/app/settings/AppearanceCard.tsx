import { SegmentedControl } from '../../ui/SegmentedControl'
import { SettingLine } from '../../ui/SettingLine'
import { THEME_MENU_OPTIONS } from '../ThemeMenu'
import type { ThemeMode } from '../theme'
import { SettingsCard } from './SettingsCard'

type AppearanceCardProps = { theme: ThemeMode; onThemeChange: (mode: ThemeMode) => void }

export function AppearanceCard({ theme, onThemeChange }: AppearanceCardProps) {
  return (
    <SettingsCard title="外观">
      <SettingLine label="界面主题" hint="法规和法条的字号在它们页面的右上角，边看边调。">
        <SegmentedControl label="界面主题" options={THEME_MENU_OPTIONS} value={theme} onSelect={onThemeChange} />
      </SettingLine>
    </SettingsCard>
  )
}
