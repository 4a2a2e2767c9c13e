import { Search } from 'lucide-react'
import { EmptyState } from '../../ui/EmptyState'
import { CloudSuggestions } from './CloudSuggestions'
import type { SearchState, SearchView } from './useSearchView'

type NoHitsProps = {
  view: SearchView
  /** Of the chosen kind; empty for all kinds. */
  kindName: string
  /** The hits of other kinds. */
  hasOthers: boolean
  /** Where else the query was found. */
  placesWithHits: readonly string[]
  onOpen: SearchState['open']
}

export function NoHits(props: NoHitsProps) {
  const query = props.view.query.trim()
  if (!query) {
    return (
      <EmptyState
        icon={<Search />}
        title="输入关键词进行检索"
        hint="Kestrane已支持全文搜索，可以快速查找法律条文、笔记正文以及你设的标签。"
      />
    )
  }
  return (
    <>
      <EmptyState icon={<Search />} {...describeNothing(props)} />
      <CloudSuggestions query={query} onOpen={props.onOpen} />
    </>
  )
}

/** Says only where it was looked for: the answer may decide whether a lawyer takes on a client. */
function describeNothing({ view, kindName, hasOthers, placesWithHits }: NoHitsProps) {
  const { query, kind, filter } = view
  const nothing = `没有匹配“${query.trim()}”的内容`
  const isFiltered = Object.keys(filter).length > 0 && kind !== 'note' && kind !== 'case'
  if (kind !== 'all') {
    const hint = hasOthers ? '别的类型里有，见「全部结果」。' : '别的类型和案件夹见「全部结果」。'
    return { title: `${isFiltered ? '当前筛选下，' : ''}${kindName}里${nothing}`, hint }
  }
  const beside = placesWithHits.length > 0 ? `${placesWithHits.join('和')}之外` : ''
  if (isFiltered) {
    return { title: `${beside && `${beside}，`}当前筛选下${nothing}`, hint: '点「清除」去掉法规筛选再看。' }
  }
  if (beside) return { title: `${beside}${nothing}` }
  return {
    title: `本机${nothing}`,
    hint: '查过法规、案例、笔记和案件夹；案例库、文书、审查报告和卷宗文件的正文不在其中。',
  }
}
