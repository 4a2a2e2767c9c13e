// All case references of one note: searched, sorted, added to.

import { ArrowLeft } from 'lucide-react'
import { useState } from 'react'
import { holdsWords } from '../../shared/base/holdsWords'
import type { CaseReference, Note } from '../../shared/notes/notes'
import { noteTitle } from '../../shared/notes/notes'
import { useAnswer } from '../base/useAnswer'
import { Hint } from '../ui/arrangement'
import { Button } from '../ui/Button'
import { EmptyState } from '../ui/EmptyState'
import { QuietSelect, SearchField } from '../ui/fields'
import { Toolbar } from '../ui/Toolbar'
import { CaseReferenceCard } from './cases/CaseReferenceCard'
import { CaseReferenceForm } from './cases/CaseReferenceForm'
import { useCaseReferenceForm } from './cases/useCaseReferenceForm'
import styles from './AllCaseReferencesPanel.module.css'

type AllCaseReferencesPanelProps = { note: Note; onBack: () => void }

/** For another note it is another panel. */
export function AllCaseReferencesPanel(props: AllCaseReferencesPanelProps) {
  return <Panel key={props.note.id} {...props} />
}

type Comparison = (one: CaseReference, other: CaseReference) => number
const byUpdate: Comparison = (one, other) => other.updatedAt.localeCompare(one.updatedAt)
/** 2023-5-6 stands before 2023-11-2, and no date before any. */
const DATES = new Intl.Collator('zh-CN', { numeric: true })
const SORTS = {
  updated: { label: '最近更新', compare: byUpdate },
  judgmentDate: {
    label: '裁判日期',
    compare: (one, other) => DATES.compare(other.judgmentDate, one.judgmentDate) || byUpdate(one, other),
  },
  title: {
    label: '案例标题',
    compare: (one, other) => one.title.localeCompare(other.title, 'zh-CN') || byUpdate(one, other),
  },
} satisfies Record<string, { label: string; compare: Comparison }>
type Sort = keyof typeof SORTS

function Panel({ note, onBack }: AllCaseReferencesPanelProps) {
  const { value, reload } = useAnswer('caseReferencesForNote', note.id)
  const [search, setSearch] = useState('')
  const [sort, setSort] = useState<Sort>('updated')
  const references = value ?? []
  const form = useCaseReferenceForm(note.id, references, reload)
  const shown = references.filter((reference) => matches(reference, search)).sort(SORTS[sort].compare)
  return (
    <div className={styles.panel}>
      <Button variant="quiet" isSmall onClick={onBack}>
        <ArrowLeft />
        返回笔记
      </Button>
      <header>
        <Hint>当前笔记</Hint>
        <h3>{noteTitle(note)}</h3>
      </header>
      <Toolbar
        search={<SearchField label="搜索案例" placeholder="搜索案号、法院、观点" value={search} onChange={setSearch} />}
        count={value ? `${references.length} 个关联案例` : ''}
      >
        <QuietSelect aria-label="案例排序" value={sort} onChange={(event) => setSort(event.target.value as Sort)}>
          {Object.entries(SORTS).map(([id, { label }]) => (
            <option key={id} value={id}>
              {label}
            </option>
          ))}
        </QuietSelect>
        <Button isSmall onClick={form.create}>
          添加
        </Button>
      </Toolbar>
      {form.isOpen && (
        <CaseReferenceForm
          key={form.edited?.id}
          noteId={note.id}
          caseReference={form.edited}
          takesFocus={form.takesFocus}
          onCancel={form.close}
          onSaved={form.finish}
        />
      )}
      {shown.map((reference) => (
        <CaseReferenceCard
          key={reference.id}
          caseReference={reference}
          onEdit={() => form.edit(reference)}
          onDeleted={reload}
        />
      ))}
      {value && shown.length === 0 && !form.isOpen && (
        <EmptyState
          title={references.length > 0 ? '未找到匹配案例' : '暂无案例'}
          actions={references.length === 0 && <Button onClick={form.create}>添加</Button>}
        />
      )}
    </div>
  )
}

function matches({ tags, ...reference }: CaseReference, search: string): boolean {
  const { title, caseNumber, court, judgmentDate, source, relevance, summary, quote } = reference
  const texts = [title, caseNumber, court, judgmentDate, source, relevance, summary, quote, tags.join(' ')]
  return holdsWords(texts.join('\n'), search)
}
