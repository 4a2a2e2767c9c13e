import { memo } from 'react'
import type { GazetteCaseSummary, GuidingCaseSummary } from '../../../shared/corpus/cases'
import { LongList } from '../../ui/LongList'
import { Panel } from '../../ui/Panel'
import { Row, rowsClass } from '../../ui/Rows'
import styles from './cases.module.css'

const SHOWN_KEYWORDS = 6

/** Memo, like the other list: a typed letter draws the field first. */
export const GuidingCaseRows = memo(function GuidingCaseRows({ cases }: { cases: readonly GuidingCaseSummary[] }) {
  return (
    <Panel className={styles.list}>
      <LongList items={cases} className={rowsClass}>
        {(item) => <GuidingCaseRow item={item} />}
      </LongList>
    </Panel>
  )
})

export const GazetteCaseRows = memo(function GazetteCaseRows({ cases }: { cases: readonly GazetteCaseSummary[] }) {
  return (
    <Panel className={styles.list}>
      <LongList items={cases} className={rowsClass}>
        {(item) => <GazetteCaseRow item={item} />}
      </LongList>
    </Panel>
  )
})

const GuidingCaseRow = memo(function GuidingCaseRow({ item }: { item: GuidingCaseSummary }) {
  return (
    <Row
      to={`/case/${item.id}`}
      name={<span title={item.title}>{item.title}</span>}
      place={item.keywords.slice(0, SHOWN_KEYWORDS).join(' · ')}
      facts={item.publishedAt}
      className={styles.guiding}
    >
      <span className={styles.source}>第{item.number}号</span>
    </Row>
  )
})

const GazetteCaseRow = memo(function GazetteCaseRow({ item }: { item: GazetteCaseSummary }) {
  return (
    <Row
      to={`/gazette-case/${item.id}`}
      name={<span title={item.title}>{item.title}</span>}
      place={[item.court, item.caseNumber, item.docType].filter(Boolean).join(' · ')}
      className={styles.gazette}
    >
      <span className={styles.source}>
        {item.issueYear} 年第 {item.issueNo} 期
      </span>
    </Row>
  )
})
