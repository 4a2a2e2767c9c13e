import type { CaseReference } from '../../../shared/notes/notes'
import { Actions } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { confirmDialog } from '../../ui/ConfirmDialog'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import styles from './cases.module.css'

type CaseReferenceCardProps = { caseReference: CaseReference; onEdit: () => void; onDeleted: () => void }

/** Its head opens and closes the details. */
export function CaseReferenceCard({ caseReference, onEdit, onDeleted }: CaseReferenceCardProps) {
  const { id, title, judgmentDate, caseNumber, court, source, relevance, summary, quote, tags, url } = caseReference
  const [remove] = useAction(async () => {
    if (!(await confirmDialog('删除关联案例？只会删除此笔记下的案例引用，不会影响笔记内容。'))) return
    await kestrane.deleteCaseReference(id)
    toast('案例已删除')
    onDeleted()
  }, '案例没有删除，请再试一次')
  return (
    <details className={styles.reference}>
      <summary>
        <b>{title}</b>
        <small>{[judgmentDate || '未注明日期', caseNumber].filter(Boolean).join(' · ')}</small>
        <small>{[court, source].filter(Boolean).join(' · ') || '手动录入'}</small>
        {relevance && <small className={styles.relevance}>关联：{relevance}</small>}
      </summary>
      {summary && <CaseReferenceDetailBlock title="摘要" value={summary} />}
      {quote && <CaseReferenceDetailBlock title="裁判观点" value={quote} />}
      {tags.length > 0 && <small>{tags.map((tag) => `#${tag}`).join('　')}</small>}
      <Actions>
        {url && (
          <a href={url} target="_blank" rel="noreferrer">
            来源链接
          </a>
        )}
        <Button variant="quiet" isSmall onClick={onEdit}>
          编辑案例
        </Button>
        <Button variant="quiet" isSmall onClick={() => remove()}>
          删除案例
        </Button>
      </Actions>
    </details>
  )
}

function CaseReferenceDetailBlock({ title, value }: { title: string; value: string }) {
  return (
    <div>
      <small>{title}</small>
      <p>{value}</p>
    </div>
  )
}
