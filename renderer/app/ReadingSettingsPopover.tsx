// How the reader sets the type of the law being read, with the text in view.

import { ALargeSmall } from 'lucide-react'
import type { ReactNode } from 'react'
import { IconButton } from '../ui/Button'
import { Popover, usePopover } from '../ui/Popover'
import { SegmentedControl } from '../ui/SegmentedControl'
import type { ReadingPrefs } from './readingPrefs'
import styles from './ReadingSettingsPopover.module.css'

const READING_SIZE_OPTIONS = [
  { value: 'compact', label: '小' },
  { value: 'standard', label: '中' },
  { value: 'large', label: '大' },
] as const
const READING_LEADING_OPTIONS = [
  { value: 'tight', label: '紧凑' },
  { value: 'standard', label: '标准' },
  { value: 'loose', label: '宽松' },
] as const
const READING_SPACING_OPTIONS = READING_LEADING_OPTIONS
const READING_WIDTH_OPTIONS = [
  { value: 'standard', label: '适中' },
  { value: 'wide', label: '加宽' },
  { value: 'full', label: '全宽' },
] as const
const READING_FONT_OPTIONS = [
  { value: 'sans', label: '黑体' },
  { value: 'serif', label: '宋体' },
] as const

const READING_POPOVER_WIDTH = 268

type ReadingSettingsPopoverProps = { prefs: ReadingPrefs; onChange: (choice: Partial<ReadingPrefs>) => void }

export function ReadingSettingsPopover({ prefs, onChange }: ReadingSettingsPopoverProps) {
  const { anchor, toggle, close } = usePopover()
  return (
    <>
      <IconButton
        icon={<ALargeSmall />}
        label="阅读版式"
        title="阅读版式：字号、行距、宽度"
        aria-expanded={anchor !== null}
        onClick={toggle}
      />
      {anchor && (
        <Popover anchor={anchor} onClose={close} label="阅读版式" width={READING_POPOVER_WIDTH}>
          <ReadingSettings prefs={prefs} onChange={onChange} />
        </Popover>
      )}
    </>
  )
}

function ReadingSettings({ prefs, onChange }: ReadingSettingsPopoverProps) {
  function choose<Field extends keyof ReadingPrefs>(field: Field) {
    return (choice: ReadingPrefs[Field]) => onChange({ [field]: choice })
  }
  return (
    <div className={styles.settings}>
      <ReadingSettingsRow label="字号">
        <SegmentedControl label="字号" options={READING_SIZE_OPTIONS} value={prefs.size} onSelect={choose('size')} />
      </ReadingSettingsRow>
      <ReadingSettingsRow label="行距">
        <SegmentedControl
          label="行距"
          options={READING_LEADING_OPTIONS}
          value={prefs.leading}
          onSelect={choose('leading')}
        />
      </ReadingSettingsRow>
      <ReadingSettingsRow label="段距">
        <SegmentedControl
          label="段距"
          options={READING_SPACING_OPTIONS}
          value={prefs.spacing}
          onSelect={choose('spacing')}
        />
      </ReadingSettingsRow>
      <ReadingSettingsRow label="栏宽">
        <SegmentedControl label="栏宽" options={READING_WIDTH_OPTIONS} value={prefs.width} onSelect={choose('width')} />
      </ReadingSettingsRow>
      <ReadingSettingsRow label="字体">
        <SegmentedControl label="字体" options={READING_FONT_OPTIONS} value={prefs.font} onSelect={choose('font')} />
      </ReadingSettingsRow>
      <label className={styles.justify}>
        <input type="checkbox" checked={prefs.justify} onChange={(event) => choose('justify')(event.target.checked)} />
        两端对齐
      </label>
    </div>
  )
}

function ReadingSettingsRow({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div className={styles.row}>
      <span>{label}</span>
      {children}
    </div>
  )
}
