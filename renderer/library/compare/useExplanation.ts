// What a model says about the differences between two articles. One explanation at a time.

import { useEffect, useRef, useState } from 'react'
import { useLocation, useNavigate } from 'react-router'
import type { ChatMessage } from '../../../shared/ai/chat'
import { formatLawRefText } from '../../../shared/library/lawRefSpans'
import type { Article } from '../../../shared/library/laws'
import type { ResolvedLawRef } from '../../../shared/library/search'
import { collectAnswer, noticeOf, type RunningAnswer } from '../../ai/collectAnswer'
import { toast } from '../../ui/toast'
import { lawRefTargetPath } from '../LawRefLink'

/** Keeps the pair for which it was asked, whatever is pressed meanwhile. */
export type Explanation = {
  pairLabel: string
  /** Left first. */
  articleIds: string[]
  text: string
  isGenerating: boolean
  notice: string
}

export function useExplanation() {
  const navigate = useNavigate()
  const { pathname, search, state } = useLocation()
  // What `follow` has left there.
  const kept = Object(state) as { explanation?: Explanation }
  const [explanation, setExplanation] = useState(kept.explanation ?? null)
  const answer = useRef<RunningAnswer>(undefined)
  const change = (part: Partial<Explanation>) => setExplanation((old) => old && { ...old, ...part })
  useEffect(
    () => () => {
      // A lock ends effects too, on a page that stays: there the answer goes on.
      if (!window.location.hash.startsWith('#/compare')) answer.current?.stop()
    },
    [],
  )

  function explain(left: Article, right: Article) {
    if (explanation?.isGenerating) return
    setExplanation({
      pairLabel: describePair(left, right),
      articleIds: [left.id, right.id],
      text: '',
      isGenerating: true,
      notice: '',
    })
    answer.current = collectAnswer({
      messages: buildComparisonMessages(left, right),
      feature: '法条对照',
      onText: (text) => change({ text }),
      onEnd(text, end) {
        change({ text, isGenerating: false, notice: end.kind === 'stopped' ? '' : noticeOf(end) })
        if (end.kind !== 'error') return
        // An empty panel would say nothing.
        if (!text) setExplanation(null)
        toast(end.message, { tone: 'danger' })
      },
    })
  }
  return {
    explanation,
    explain,
    /** Who comes back from a cited article finds the explanation again. */
    follow(target: ResolvedLawRef) {
      void navigate(pathname + search, { replace: true, state: { ...kept, explanation } })
      void navigate(lawRefTargetPath(target))
    },
    /** What has arrived stays. */
    stop: () => answer.current?.stop(),
    close() {
      answer.current?.stop()
      setExplanation(null)
    },
  }
}

function describePair(left: Article, right: Article): string {
  const number = left.displayNumber === right.displayNumber ? '' : `${right.displayNumber} · `
  return `${left.displayNumber} · ${left.lawTitle} ⇄ ${number}${right.lawTitle}`
}

const SYSTEM_TEXT =
  '您是一名资深中国执业律师，擅长比对法律条文差异。只依据给定的两段条文文本进行比对，不引入外部知识；若两段文本完全相同，直接说明相同。'
const TASK =
  '请比对下述两段条文，依次说明：1. 文字层面的变化点；2. 实质规则变化（权利义务、适用范围、数额与期限等）；3. 对实务的影响提示。'

function buildComparisonMessages(left: Article, right: Article): ChatMessage[] {
  const name = ({ lawTitle, displayNumber }: Article) => formatLawRefText(lawTitle, displayNumber)
  const lines = [TASK, '', `【甲】${name(left)}`, left.text, '', `【乙】${name(right)}`, right.text]
  return [
    { role: 'system', content: SYSTEM_TEXT },
    { role: 'user', content: lines.join('\n') },
  ]
}
