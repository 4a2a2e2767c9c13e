import type { ReactNode } from 'react'
import { toneClass } from '../../ui/arrangement'

/** `children` go on in the same sentence. */
export function RisksNotice({ count, children }: { count: number; children: ReactNode }) {
  return (
    <p>
      <strong className={toneClass('warning')}>疑似遗漏 {count} 处</strong>
      {children}
    </p>
  )
}
