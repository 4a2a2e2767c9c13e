// What the assistant wants to do, and the user's word on it.

import type { ApprovalDecision } from '../../../shared/agent/tools'
import { toneClass } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Proposal } from '../../ui/Proposal'
import type { Approval } from '../assistantRun'
import { describeRisk } from './toolLabels'
import styles from './panel.module.css'

type ApprovalCardProps = { approval: Approval; onAnswer: (decision: ApprovalDecision) => void }

export function ApprovalCard({ approval, onAnswer }: ApprovalCardProps) {
  const { risk, summary, diff } = approval
  return (
    <Proposal
      label="操作确认"
      title={`需要你确认：${describeRisk(approval)}`}
      isBlocking
      before={diff?.before}
      after={diff?.after}
      note={diff?.note}
      actions={
        <>
          <Button variant="primary" onClick={() => onAnswer('allow_once')}>
            允许这次
          </Button>
          {risk === 'local_write' && <Button onClick={() => onAnswer('allow_always')}>本次任务中允许此操作</Button>}
          <Button variant="quiet" onClick={() => onAnswer('deny')}>
            不允许
          </Button>
        </>
      }
    >
      <p>{summary}</p>
      {diff?.caution && <p className={`${styles.caution} ${toneClass('warning')}`}>{diff.caution}</p>}
    </Proposal>
  )
}
