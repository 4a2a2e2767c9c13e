// A proposed rewrite beside the text that it would replace, in one paragraph.

import { useMemo } from 'react'
import { diffChars } from '../../shared/base/diffChars'
import styles from './InlineDiff.module.css'

type InlineDiffProps = { before: string; after: string; compare?: typeof diffChars }

export function InlineDiff({ before, after, compare = diffChars }: InlineDiffProps) {
  const runs = useMemo(() => compare(before, after), [compare, before, after])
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
