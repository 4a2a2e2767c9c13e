// A proposed rewrite beside the text that it would replace, in one paragraph.

import { useMemo } from 'react'
import { diffChars } from '../../shared/base/diffChars'
import styles from './InlineDiff.module.css'

export function InlineDiff({ before, after }: { before: string; after: string }) {
  const runs = useMemo(() => diffChars(before, after), [before, after])
  return (
    <p className={styles.diff}>
      {runs.map(({ type, text }, index) => {
        const Element = ELEMENTS[type]
        // biome-ignore lint/suspicious/noArrayIndexKey: runs are computed as a whole.
        return <Element key={index}>{text}</Element>
      })}
    </p>
  )
}

const ELEMENTS = { same: 'span', del: 'del', add: 'ins' } as const

/** Stands above an `InlineDiff`. */
export function DiffLegend() {
  return (
    <span className={styles.legend}>
      原文 → 建议（<del>删除</del> <ins>新增</ins>）
    </span>
  )
}
