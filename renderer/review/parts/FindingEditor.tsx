import { useEffect, useRef } from 'react'
import type { ReviewFinding, ReviewWording } from '../../../shared/review/report'
import { confirmGivingUp } from '../../base/typedTexts'
import { Actions } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { editFinding, restoreWording } from './findingEdits'
import { isChanged, typeWording } from './reviewDesk'
import styles from './review.module.css'

type FindingEditorProps = {
  finding: ReviewFinding
  /** Whatever else the editor shows is the finding's. */
  typed: Partial<ReviewWording>
  onChange: (finding: ReviewFinding) => void
  /** The lawyer's own, to be written from the start. */
  isNew?: boolean
}

export function FindingEditor({ finding, typed, onChange, isNew = false }: FindingEditorProps) {
  const wording = { ...finding, ...(isNew && { title: '' }), ...typed }
  const type = (changes: Partial<ReviewWording>) => typeWording(finding.id, { ...typed, ...changes })
  const titleField = useRef<HTMLInputElement>(null)
  useEffect(() => {
    if (isNew) titleField.current?.focus()
  }, [isNew])
  const close = () => typeWording(finding.id, undefined)
  async function cancel() {
    if (!isChanged(finding, { ...finding, ...typed }) || (await confirmGivingUp())) close()
  }
  function finish(changed: ReviewFinding) {
    onChange(changed)
    close()
  }
  return (
    <div className={styles.editor}>
      <input
        ref={titleField}
        type="text"
        aria-label="意见标题"
        placeholder={isNew ? finding.title : undefined}
        value={wording.title}
        onChange={(event) => type({ title: event.target.value })}
      />
      <textarea
        rows={3}
        aria-label="意见分析"
        placeholder="意见分析"
        value={wording.analysis}
        onChange={(event) => type({ analysis: event.target.value })}
      />
      <textarea
        rows={2}
        aria-label="修改建议"
        placeholder="修改建议（选填）"
        value={wording.suggestedText}
        onChange={(event) => type({ suggestedText: event.target.value })}
      />
      <Actions>
        <Button disabled={isNew && !isChanged(finding, wording)} onClick={() => finish(editFinding(finding, wording))}>
          保存修改
        </Button>
        <Button variant="quiet" onClick={() => void cancel()}>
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
