// A whole screen that takes files from the desktop.

import type { ReactNode } from 'react'
import { type FileDropOptions, useFileDrop } from './fileDrops'
import styles from './FileDropZone.module.css'

type FileDropZoneProps = FileDropOptions & {
  /** Shown over the screen while files hang over it. */
  invitation: string
  children: ReactNode
}

export function FileDropZone({ invitation, children, ...options }: FileDropZoneProps) {
  const { isDragOver, dropTarget } = useFileDrop(options)
  return (
    <div className={styles.zone} {...dropTarget}>
      {children}
      {isDragOver && <p className={styles.invitation}>{invitation}</p>}
    </div>
  )
}
