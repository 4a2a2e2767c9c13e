// When an answer to the assistant's question counts. One card may stand where the last one stood a moment ago: a double click or
// a held key must not answer both.

import { useEffect, useRef } from 'react'
import type { ApprovalDecision } from '../../../shared/agent/tools'
import { usePageKeys } from '../../ui/layers'
import { type Approval, answerApproval } from '../assistantRun'

/** So long a card has to be on screen before anybody can have read it. */
const READING_MS = 500

/** Answers by button or key, for the panel while it is open. */
export function useApprovalKeys(approval: Approval | null): (decision: ApprovalDecision) => void {
  const seq = approval?.seq
  const isReadable = useRef(false)
  useEffect(() => {
    if (seq === undefined) return
    const timer = setTimeout(() => {
      isReadable.current = true
    }, READING_MS)
    return () => {
      clearTimeout(timer)
      isReadable.current = false
    }
  }, [seq])

  function answer(decision: ApprovalDecision) {
    if (seq === undefined || !isReadable.current) return
    isReadable.current = false
    void answerApproval(seq, decision).catch((error) => {
      isReadable.current = true
      throw error
    })
  }
  usePageKeys((event) => {
    if (event.key !== 'Enter' || event.repeat || seq === undefined || !isFree(document.activeElement)) return
    event.preventDefault()
    answer('allow_once')
  })
  return answer
}

/** Neither a link nor a control, which Enter would press. */
function isFree(focused: Element | null): boolean {
  return !(focused instanceof HTMLElement) || (focused.tabIndex < 0 && !focused.matches('a, button, [role]'))
}
