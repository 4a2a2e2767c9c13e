import { useState } from 'react'
import type { ReviewFinding, ReviewWording } from '../../../shared/review/report'
import { Actions } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { editFinding, restoreWording } from './findingEdits'
import styles from './review.module.css'

type FindingEditorProps = {
  finding: ReviewFinding
  onChange: (finding: ReviewFinding) => void
  onClose: () => void
}

export function FindingEditor({ finding, onChange, onClose }: FindingEditorProps) {
  const [typed, setTyped] = useState<ReviewWording>(finding)
  const { title, analysis, suggestedText } = typed
  function finish(changed: ReviewFinding) {
    onChange(changed)
    onClose()
  }
  return (
    <div className={styles.editor}>
      <input
        type="text"
        aria-label="意见标题"
        value={title}
        onChange={(event) => setTyped({ ...typed, title: event.target.value })}
      />
      <textarea
        rows={3}
        aria-label="意见分析"
        value={analysis}
        onChange={(event) => setTyped({ ...typed, analysis: event.target.value })}
      />
      <textarea
        rows={2}
        aria-label="修改建议"
        placeholder="修改建议（选填）"
        value={suggestedText}
        onChange={(event) => setTyped({ ...typed, suggestedText: event.target.value })}
      />
      <Actions>
        <Button onClick={() => finish(editFinding(finding, { title, analysis, suggestedText }))}>保存修改</Button>
        <Button variant="quiet" onClick={onClose}>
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
