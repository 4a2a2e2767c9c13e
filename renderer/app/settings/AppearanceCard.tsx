import { Panel, PanelHeading } from '../../ui/Panel'
import { SegmentedControl } from '../../ui/SegmentedControl'
import { THEME_MENU_OPTIONS } from '../ThemeMenu'
import type { ThemeMode } from '../theme'
import styles from './SettingsPage.module.css'

type AppearanceCardProps = { theme: ThemeMode; onThemeChange: (mode: ThemeMode) => void }

export function AppearanceCard({ theme, onThemeChange }: AppearanceCardProps) {
  return (
    <Panel>
      <PanelHeading title="外观" />
      <div className={styles.line}>
        <span>界面主题</span>
        <SegmentedControl label="界面主题" options={THEME_MENU_OPTIONS} value={theme} onSelect={onThemeChange} />
      </div>
      <p className={styles.hint}>阅读字号在各阅读页的右上角，边看边调。</p>
    </Panel>
  )
}
