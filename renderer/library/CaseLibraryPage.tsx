// The case library: the guiding cases of the Supreme People's Court, and the cases of its gazette.

import { useSearchParams } from 'react-router'
import { useAnswer } from '../base/useAnswer'
import { useLastValue } from '../base/useLastValue'
import { EmptyState } from '../ui/EmptyState'
import { SearchField } from '../ui/fields'
import { LoadingScreen } from '../ui/LoadingScreen'
import { PageHeader } from '../ui/PageHeader'
import { PageScroll } from '../ui/PageScroll'
import { usePageTitle } from '../ui/pageTitle'
import { TabBar } from '../ui/Tabs'
import { Toolbar } from '../ui/Toolbar'
import { GazetteCaseRows, GuidingCaseRows } from './cases/CaseRows'
import { useCaseKeyword, useCaseSearchText } from './cases/useCaseKeyword'

const COLLECTIONS = {
  guiding: {
    label: '指导性案例',
    subtitle: '最高人民法院发布的指导性案例，供办案参照引用；关联法条可直达本地法库。',
    placeholder: '搜索案由、关键词或裁判要点',
  },
  gazette: {
    label: '公报案例',
    subtitle: '《最高人民法院公报》裁判文书选登与案例，按期号浏览；正文里的法条引用可悬停查原文。',
    placeholder: '搜索案由、当事人、案号或法院',
  },
}
type Collection = keyof typeof COLLECTIONS

const TABS = [
  { id: 'guiding', label: COLLECTIONS.guiding.label },
  { id: 'gazette', label: COLLECTIONS.gazette.label },
] as const

export function CaseLibraryPage() {
  const [address, setAddress] = useSearchParams()
  const collection: Collection = address.get('tab') === 'gazette' ? 'gazette' : 'guiding'
  const { label, subtitle, placeholder } = COLLECTIONS[collection]
  const [text, setText] = useCaseSearchText()
  const { cases, error, rows } = useCases(collection, useCaseKeyword(text))
  usePageTitle(label)
  function choose(wanted: Collection) {
    setText('')
    setAddress(wanted === 'gazette' ? { tab: wanted } : {}, { replace: true })
  }
  return (
    <PageScroll>
      <PageHeader title="案例库" subtitle={subtitle} />
      <TabBar
        label="案例来源"
        tabIdPrefix="cases-tab-"
        panelId="cases-tabpanel"
        tabs={TABS}
        selected={collection}
        onSelect={choose}
      />
      <div role="tabpanel" id="cases-tabpanel" aria-labelledby={`cases-tab-${collection}`}>
        <Toolbar
          search={
            <SearchField
              key={collection}
              label={`搜索${label}`}
              placeholder={placeholder}
              value={text}
              onChange={setText}
            />
          }
          count={cases ? `共 ${cases.length} 件` : ''}
        />
        {cases?.length === 0 && (
          <EmptyState
            title={text.trim() ? '没有匹配的案例' : `本机还没有${label}`}
            hint="这里只有本机收录的案例：没有搜到，不等于没有这样的案例。"
          />
        )}
        {rows}
        {!cases && <LoadingScreen error={error} />}
      </div>
    </PageScroll>
  )
}

/** Each collection keeps its last answer, so that it is there at once when the user comes back to it. */
function useCases(collection: Collection, keyword: string) {
  const isGuiding = collection === 'guiding'
  const guiding = useAnswer(isGuiding ? 'listGuidingCases' : null, keyword)
  const gazette = useAnswer(isGuiding ? null : 'listGazetteCases', keyword)
  const guidingCases = useLastValue(guiding.value)
  const gazetteCases = useLastValue(gazette.value)
  if (isGuiding) {
    const rows = guidingCases && guidingCases.length > 0 && <GuidingCaseRows cases={guidingCases} />
    return { cases: guidingCases, error: guiding.error, rows }
  }
  const rows = gazetteCases && gazetteCases.length > 0 && <GazetteCaseRows cases={gazetteCases} />
  return { cases: gazetteCases, error: gazette.error, rows }
}
