import type { FormEvent } from 'react'
import { formatLawRefText } from '../../../shared/library/lawRefSpans'
import type { CaseSearchResult } from '../../../shared/questions/caseSearch'
import { useTyped } from '../../base/typedTexts'
import { Actions, Hint, Panels, toneClass } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Chip, Chips } from '../../ui/Chips'
import { EmptyState } from '../../ui/EmptyState'
import { Spinner } from '../../ui/LoadingScreen'
import { Panel, PanelHeading } from '../../ui/Panel'
import { useAction } from '../../ui/useAction'
import { findByFacts, useFactsSearch } from './factsSearch'
import { HitEntry } from './SearchHits'
import type { SearchState } from './useSearchView'
import styles from './search.module.css'

export function CaseFactsSearch({ search }: { search: SearchState }) {
  const { found, isBusy, isOvertaken } = useFactsSearch()
  const { value: facts, type } = useTyped('search-facts', '')
  const [find] = useAction(findByFacts, '案情检索没有完成，请再试一次')
  function submit(event: FormEvent) {
    event.preventDefault()
    void find(facts)
  }
  return (
    <>
      <form className={styles.facts} onSubmit={submit}>
        <textarea
          rows={6}
          aria-label="案情描述"
          placeholder="粘贴整段案情，例如：张某入职后约定试用期六个月，期满前公司以不符合录用条件为由解除劳动合同，未支付经济补偿……"
          value={facts}
          onChange={(event) => type(event.target.value)}
        />
        <Actions>
          <Hint>
            配置模型后，案情会发给它提炼争议焦点与检索词；未配置时按关键词直接检索。检索本身只在本机法库与指导性案例中进行。
          </Hint>
          <Button type="submit" variant="primary" disabled={isBusy || !facts.trim()}>
            {isBusy && <Spinner />}
            {isBusy ? '正在分析检索…' : '分析并检索'}
          </Button>
        </Actions>
      </form>
      {isOvertaken && (
        <p className={toneClass('warning')}>
          另一个窗口开始了新的案情检索，这一次没有做完。需要的话，等那边结束后再点「分析并检索」。
        </p>
      )}
      {found && <FoundIssues search={search} found={found} />}
      {!found && (
        <EmptyState
          icon={isBusy && <Spinner />}
          title={isBusy ? '正在分析案情并检索本地法库…' : '把整段案情交给检索'}
          hint={
            !isBusy &&
            '配置了模型时，它会把案情改写为争议焦点与检索词，再在本机命中法条与指导性案例；每一步都展示出来，可逐词点验。'
          }
        />
      )}
    </>
  )
}

function FoundIssues({ search, found }: { search: SearchState; found: CaseSearchResult }) {
  return (
    <Panels>
      <HowItWasFound found={found} />
      {found.issues.map((issue) => (
        <Issue key={issue.issue} search={search} issue={issue} />
      ))}
    </Panels>
  )
}

function HowItWasFound({ found }: { found: CaseSearchResult }) {
  if (found.mode === 'fallback') {
    return <p className={toneClass('warning')}>{found.fallbackReason}，已按下方关键词直接检索本地法库。</p>
  }
  return (
    <Hint>
      模型（{found.model}）已把案情改写为 {found.issues.length}{' '}
      个争议焦点；点击检索词可单独复跑，命中全部可点开核对原文。
    </Hint>
  )
}

type IssueProps = { search: SearchState; issue: CaseSearchResult['issues'][number] }

function Issue({ search: { change, open }, issue: { issue, keywords, articles, cases } }: IssueProps) {
  return (
    <Panel>
      <PanelHeading title={issue} />
      <div className={styles.keywords}>
        <Chips label="检索词">
          {keywords.map((keyword) => (
            <Chip
              key={keyword}
              label={keyword}
              title="用这个词单独检索"
              onToggle={() => change({ mode: 'keyword', kind: 'all', query: keyword })}
            />
          ))}
        </Chips>
      </div>
      {articles.length + cases.length === 0 && <Hint>该争议焦点未命中本地法库，试试点上方检索词单独检索。</Hint>}
      <ul>
        {articles.map(({ articleId, lawTitle, displayNumber, status, snippet }) => (
          <HitEntry
            key={articleId}
            kind="法条"
            title={formatLawRefText(lawTitle, displayNumber)}
            status={status}
            text={snippet}
            onOpen={() => open({ route: `/article/${articleId}` })}
          />
        ))}
        {cases.map(({ caseId, number, title, snippet }) => (
          <HitEntry
            key={caseId}
            kind="指导性案例"
            title={`第${number}号：${title}`}
            text={snippet}
            onOpen={() => open({ route: `/case/${caseId}` })}
          />
        ))}
      </ul>
    </Panel>
  )
}
