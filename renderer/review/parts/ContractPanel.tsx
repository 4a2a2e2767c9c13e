// The contract on the desk: of what type it is, for whom it is read, and the start of its review.

import { useMemo } from 'react'
import { CONTRACT_HEAD, type ContractPreview } from '../../../shared/review/contract'
import type { ChecklistItem } from '../../../shared/review/report'
import { AskAssistantCard } from '../../ai/AskAssistantCard'
import { TierSelector } from '../../ai/TierSelector'
import { useAnswerTier } from '../../ai/useAnswerTier'
import { Actions, Choice, Choices, Hint } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Chip, Chips } from '../../ui/Chips'
import { CONTRACT_TYPES, stanceOptions } from './reviewChoices'
import { chooseContractType, chooseStance, putContract, useReviewDesk } from './reviewDesk'
import { startReview, stopReview } from './reviewRun'
import styles from './review.module.css'

type ContractPanelProps = {
  preview: ContractPreview
  checklist: ChecklistItem[]
  isChecklistOpen: boolean
  onToggleChecklist: () => void
}

export function ContractPanel({ preview, checklist, isChecklistOpen, onToggleChecklist }: ContractPanelProps) {
  const contractType = useReviewDesk((desk) => desk.contractType)
  const stanceId = useReviewDesk((desk) => desk.stanceId)
  const disabledIds = useReviewDesk((desk) => desk.disabledIds)
  const { fileName, clauses, warnings } = preview
  const material = useMemo(() => JSON.stringify({ fileName, clauses }), [fileName, clauses])
  const head = clauses[0]?.heading === CONTRACT_HEAD ? `（含${CONTRACT_HEAD}）` : ''
  const enabledCount = checklist.filter(({ id }) => !disabledIds.includes(id)).length
  return (
    <Choices aria-label="合同">
      <header className={styles.fileName}>
        <h2>{fileName}</h2>
        <Hint>{[`已解析 ${clauses.length} 个条款${head}`, warnings.join('；')].filter(Boolean).join(' · ')}</Hint>
      </header>
      <Button isSmall onClick={() => putContract(null)}>
        更换文件
      </Button>
      <Choice title="合同类型">
        <Chips label="合同类型">
          {CONTRACT_TYPES.map(({ key, label }) => (
            <Chip key={key} label={label} isPressed={key === contractType} onToggle={() => chooseContractType(key)} />
          ))}
        </Chips>
      </Choice>
      <Choice title="审查立场">
        <Chips label="审查立场">
          {stanceOptions(preview).map(({ id, label, hint }) => (
            <Chip key={id} label={label} title={hint} isPressed={id === stanceId} onToggle={() => chooseStance(id)} />
          ))}
        </Chips>
      </Choice>
      <button type="button" className={styles.link} aria-expanded={isChecklistOpen} onClick={onToggleChecklist}>
        {isChecklistOpen ? '收起审查清单' : `审查清单（已启用 ${enabledCount}/${checklist.length} 项）`}
      </button>
      <StartControls preview={preview} checklist={checklist} />
      <AskAssistantCard
        bot="review-bot"
        hint="就这份合同问一句：某条款有什么风险、找一条支持本方的法条。"
        sourceContext={material}
      />
    </Choices>
  )
}

function StartControls({ preview, checklist }: Pick<ContractPanelProps, 'preview' | 'checklist'>) {
  const disabledIds = useReviewDesk((desk) => desk.disabledIds)
  const isRunning = useReviewDesk((desk) => desk.run !== null)
  const hasReport = useReviewDesk((desk) => desk.shown !== null)
  const { tier, setTier, gate } = useAnswerTier('review')
  const enabled = checklist.filter(({ id }) => !disabledIds.includes(id))
  function start() {
    const { contractType, stanceId } = useReviewDesk.getState()
    const options = stanceOptions(preview)
    const { stance, party } = options.find(({ id }) => id === stanceId) ?? { stance: 'neutral' as const, party: null }
    void startReview(preview, {
      contractType,
      stance,
      stanceParty: party,
      enabledChecklistIds: enabled.length === checklist.length ? [] : enabled.map(({ id }) => id),
      parties: preview.parties,
      filePath: preview.filePath,
      tier,
    })
  }
  return (
    <Actions>
      {isRunning ? (
        <Button onClick={stopReview}>停止审查</Button>
      ) : (
        <Button
          variant="primary"
          disabled={!enabled.length}
          title={enabled.length ? undefined : '至少勾选一条审查点'}
          onClick={start}
        >
          {hasReport ? '重新审查' : '开始审查'}
        </Button>
      )}
      <TierSelector value={tier} onChange={setTier} {...gate} />
    </Actions>
  )
}
