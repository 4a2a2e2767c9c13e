// A card of the settings page: its lines, fields and texts one below the other.

import type { ReactNode } from 'react'
import { Panel, PanelHeading } from '../../ui/Panel'
import styles from './SettingsCard.module.css'

type SettingsCardProps = {
  title: string
  /** At the end of the heading. */
  head?: ReactNode
  children: ReactNode
}

export function SettingsCard({ title, head, children }: SettingsCardProps) {
  return (
    <Panel className={styles.card}>
      <PanelHeading title={title}>{head}</PanelHeading>
      {children}
    </Panel>
  )
}

/** A second subject on the same card, below a line. */
export function SettingsPart({ children }: { children: ReactNode }) {
  return <div className={styles.part}>{children}</div>
}
