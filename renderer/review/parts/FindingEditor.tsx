import type { ReviewFinding, ReviewWording } from '../../../shared/review/report'
import { Actions } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { editFinding, restoreWording } from './findingEdits'
import { typeWording } from './reviewDesk'
import styles from './review.module.css'

type FindingEditorProps = {
  finding: ReviewFinding
  typed: ReviewWording
  onChange: (finding: ReviewFinding) => void
}

export function FindingEditor({ finding, typed, onChange }: FindingEditorProps) {
  const { title, analysis, suggestedText } = typed
  const type = (changes: Partial<ReviewWording>) =>
    typeWording(finding.id, { title, analysis, suggestedText, ...changes })
  const close = () => typeWording(finding.id, undefined)
  function finish(changed: ReviewFinding) {
    onChange(changed)
    close()
  }
  return (
    <div className={styles.editor}>
      <input
        type="text"
        aria-label="意见标题"
        value={title}
        onChange={(event) => type({ title: event.target.value })}
      />
      <textarea
        rows={3}
        aria-label="意见分析"
        value={analysis}
        onChange={(event) => type({ analysis: event.target.value })}
      />
      <textarea
        rows={2}
        aria-label="修改建议"
        placeholder="修改建议（选填）"
        value={suggestedText}
        onChange={(event) => type({ suggestedText: event.target.value })}
      />
      <Actions>
        <Button onClick={() => finish(editFinding(finding, { title, analysis, suggestedText }))}>保存修改</Button>
        <Button variant="quiet" onClick={close}>
          取消
        </Button>
        {finding.aiOriginal && (
          <Button variant="quiet" onClick={() => finish(restoreWording(finding))}>
            还原为 AI 原始意见
          </Button>
        )}
      </Actions>
    </div>
  )
}
