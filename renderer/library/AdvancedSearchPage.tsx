// The search with filters, and the search by the facts of a case.

import { PageHeader } from '../ui/PageHeader'
import { PageScroll } from '../ui/PageScroll'
import { SegmentedControl } from '../ui/SegmentedControl'
import { CaseFactsSearch } from './search/CaseFactsSearch'
import { KeywordSearch } from './search/KeywordSearch'
import { useSearchView } from './search/useSearchView'

const MODES = [
  { value: 'keyword', label: '关键词检索' },
  { value: 'facts', label: '案情检索' },
] as const

export function AdvancedSearchPage() {
  const search = useSearchView()
  const { view, change } = search
  return (
    <PageScroll>
      <PageHeader title="高级检索" subtitle="按条件检索法条、笔记与法规名称；案情检索支持整段案情描述。" />
      <SegmentedControl label="检索方式" options={MODES} value={view.mode} onSelect={(mode) => change({ mode })} />
      {view.mode === 'keyword' ? <KeywordSearch search={search} /> : <CaseFactsSearch search={search} />}
    </PageScroll>
  )
}
