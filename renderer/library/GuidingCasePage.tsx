import { useParams } from 'react-router'
import type { GuidingCase } from '../../shared/corpus/cases'
import { useAnswer } from '../base/useAnswer'
import { usePageTitle } from '../ui/pageTitle'
import { CaseLawLinks } from './cases/CaseLawLinks'
import { CaseGist, CaseLines, CaseSheet, CaseTextSection, NoCase, splitCaseText } from './cases/CaseSheet'
import styles from './cases/cases.module.css'

export function GuidingCasePage() {
  const { caseId = '' } = useParams()
  const { value, isWaiting, error } = useAnswer('getGuidingCase', caseId)
  usePageTitle(value ? describeNumber(value) : '指导性案例', value?.title)
  if (!value) return <NoCase isWaiting={isWaiting} error={error} />
  const { issuedLine, publishedAt, sourceUrl, links, relatedLaws } = value
  return (
    <CaseSheet
      kind={describeNumber(value)}
      title={value.title}
      meta={issuedLine || `发布于 ${publishedAt}`}
      source={{ label: '最高法官网原文', url: sourceUrl }}
      keywords={value.keywords}
      writtenOn={publishedAt}
      origin="文本来自最高人民法院官网公开发布，"
    >
      <CaseGist title="裁判要点" lines={splitCaseText(value.gist)} />
      <section>
        <h2>相关法条</h2>
        {links.length > 0 && <CaseLawLinks links={links} writtenOn={publishedAt} />}
        <div className={styles.relatedLaws}>
          <CaseLines lines={relatedLaws} />
        </div>
      </section>
      <CaseTextSection title="基本案情" text={value.facts} />
      <CaseTextSection title="裁判结果" text={value.result} />
      <CaseTextSection title="裁判理由" text={value.reasoning} />
    </CaseSheet>
  )
}

function describeNumber({ number }: GuidingCase): string {
  return `指导性案例第${number}号`
}
