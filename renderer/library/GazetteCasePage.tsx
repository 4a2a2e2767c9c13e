import { useParams } from 'react-router'
import { gazetteDay } from '../../shared/corpus/cases'
import { useAnswer } from '../base/useAnswer'
import { usePageTitle } from '../ui/pageTitle'
import { CaseGist, CaseLines, CaseSheet, NoCase } from './cases/CaseSheet'

export function GazetteCasePage() {
  const { caseId = '' } = useParams()
  const { value, isWaiting, error } = useAnswer('getGazetteCase', caseId)
  usePageTitle('公报案例', value?.title)
  if (!value) return <NoCase isWaiting={isWaiting} error={error} />
  const issue = `《最高人民法院公报》${value.issueYear} 年第 ${value.issueNo} 期`
  return (
    <CaseSheet
      kind="公报案例"
      title={value.title}
      meta={[issue, value.category, value.court, value.caseNumber, value.docType].filter(Boolean).join(' · ')}
      source={{ label: '公报网原文', url: value.sourceUrl }}
      writtenOn={gazetteDay(value.issueYear)}
      origin="文书来自《最高人民法院公报》官网公开发布，"
    >
      {value.summary.length > 0 && <CaseGist title="裁判摘要" lines={value.summary} />}
      <CaseLines lines={value.body} />
    </CaseSheet>
  )
}
