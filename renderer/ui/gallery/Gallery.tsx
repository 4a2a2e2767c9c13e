import { useState } from 'react'
import { MemoryRouter } from 'react-router'
import { ReadingSettingsPopover } from '../../app/ReadingSettingsPopover'
import { useReadingPrefs } from '../../app/readingPrefs'
import { ThemeMenu, useThemeMode } from '../../app/ThemeMenu'
import { ConfirmDialogHost } from '../ConfirmDialog'
import { PageHeader } from '../PageHeader'
import { PageScroll } from '../PageScroll'
import { TabBar } from '../Tabs'
import { ToastViewport } from '../ToastViewport'
import { ControlSamples } from './ControlSamples'
import { TalkPageSample, TextPageSample } from './PageSamples'
import { PieceSamples } from './PieceSamples'
import { ReadingSample } from './ReadingSample'
import { TextSamples } from './TextSamples'
import styles from './Gallery.module.css'

const SECTIONS = [
  { id: 'controls', label: '控件' },
  { id: 'pieces', label: '页面部件' },
  { id: 'pages', label: '整页' },
  { id: 'texts', label: '文字' },
  { id: 'reading', label: '阅读' },
] as const

type Section = (typeof SECTIONS)[number]['id']

export function Gallery() {
  const [theme, setTheme] = useThemeMode()
  const [prefs, setPrefs] = useReadingPrefs()
  // The address can name a section, for whoever photographs them.
  const [section, setSection] = useState((location.hash.slice(1) || 'controls') as Section)
  return (
    <MemoryRouter>
      <PageScroll>
        <div className={styles.bar}>
          <ReadingSettingsPopover prefs={prefs} onChange={setPrefs} />
          <ThemeMenu theme={theme} onThemeChange={setTheme} />
        </div>
        <PageHeader title="界面组件" subtitle="每个组件的各种状态，浅色与深色各看一遍。" />
        <TabBar
          label="组件"
          tabIdPrefix="gallery-tab-"
          panelId="gallery-tabpanel"
          tabs={SECTIONS}
          selected={section}
          onSelect={setSection}
        />
        <div
          role="tabpanel"
          id="gallery-tabpanel"
          aria-labelledby={`gallery-tab-${section}`}
          className={styles.section}
        >
          {section === 'controls' && <ControlSamples />}
          {section === 'pieces' && <PieceSamples />}
          {section === 'pages' && (
            <>
              <TextPageSample />
              <TalkPageSample />
            </>
          )}
          {section === 'texts' && <TextSamples />}
          {section === 'reading' && <ReadingSample />}
        </div>
      </PageScroll>
      <ToastViewport />
      <ConfirmDialogHost />
    </MemoryRouter>
  )
}
