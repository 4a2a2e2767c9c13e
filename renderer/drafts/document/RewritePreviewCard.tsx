import { useEffect, useRef } from 'react'
import { tellLawyer } from '../../../shared/ai/leftOut'
import { comparableText, type RewritePlacement } from '../../../shared/drafts/draftRewrite'
import { cleanRewriteOutput, splitRewriteHints } from '../../../shared/drafts/rewritePrompts'
import { Hint, toneClass } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Proposal } from '../../ui/Proposal'
import { type DraftContent, useDrafts } from '../draftStore'
import { adoptText } from '../editDraft'
import { closeJob, type RewriteJob, stopJob } from '../rewriteJobs'
import styles from './document.module.css'

const PLACEMENT_WARNINGS: Partial<Record<RewritePlacement['mode'], string>> = {
  whole: '选中的文字在段落原文里没有原样出现（多半跨了格式标记），因此下面是整段的改动， 请对照确认后再采用。',
  nearest: '这段文字在本节出现多次，已按位置挑了最接近的一处，请对照确认。',
}

/** What a section would become. It is compared with the text that stands there now, changes of the last minute included. */
export function RewritePreviewCard({ sectionId, job }: { sectionId: string; job: RewriteJob }) {
  const { heading, runningLabel, reply, isRunning, error, notice, doubts, leftOut = [], place } = job
  const present = useDrafts(({ draft }) => presentText(draft?.content, sectionId))
  const box = useRef<HTMLDivElement>(null)
  const { text, hints } = splitRewriteHints(cleanRewriteOutput(reply))
  const placement = text ? place(present, text) : null
  const placed = placement?.nextText ? placement : null
  const isFinished = !isRunning && reply !== ''
  useEffect(() => {
    if (isFinished) box.current?.scrollIntoView({ behavior: 'smooth', block: 'nearest' })
  }, [isFinished])

  function adopt() {
    closeJob(sectionId)
    adoptText(sectionId, (now) => place(now, text).nextText, { doubts, leftOut })
  }
  return (
    <div ref={box} className={styles.card}>
      <Proposal
        title={heading}
        before={placed ? comparableText(present) : undefined}
        after={placed ? comparableText(placed.nextText) : undefined}
        actions={
          <>
            {isRunning && <Button onClick={() => stopJob(sectionId)}>停止</Button>}
            {!isRunning && placed && (
              <Button variant="primary" onClick={adopt}>
                采用
              </Button>
            )}
            <Button variant="quiet" title="放弃" aria-label="放弃这次改动" onClick={() => closeJob(sectionId)}>
              放弃
            </Button>
            {!isRunning && placed && <Hint>采用后仍可继续改，或一键还原为 AI 原文</Hint>}
          </>
        }
      >
        {error && <p className={toneClass('danger')}>{error}</p>}
        {isRunning && !placed && <Hint>{runningLabel}</Hint>}
        {!isRunning && !placed && !error && <Hint>模型没有写出内容，原文没有变化。</Hint>}
        {notice && <p className={toneClass('warning')}>{notice}</p>}
        {leftOut.length > 0 && <p className={toneClass('warning')}>{tellLawyer(leftOut)}</p>}
        {placed && PLACEMENT_WARNINGS[placed.mode] && (
          <p className={toneClass('warning')}>{PLACEMENT_WARNINGS[placed.mode]}</p>
        )}
        {hints.map((hint) => (
          <p key={hint} className={toneClass('warning')}>
            {hint}
          </p>
        ))}
      </Proposal>
    </div>
  )
}

function presentText(content: DraftContent | undefined, sectionId: string): string {
  return (content?.kind === 'slots' && content.edits.sections[sectionId]) || ''
}
