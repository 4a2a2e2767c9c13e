// A calculator that is filled in: it computes by itself as soon as nothing is missing.

import { useRef, useState } from 'react'
import type { SkillRunResult } from '../../../shared/skills/runCalculator'
import type { CalculatorSkill, SkillListEntry } from '../../../shared/skills/skills'
import { errorMessage } from '../../ui/errorMessage'
import { reportSkillUse } from '../skillUsage'

const PAUSE_MS = 250

export function useCalculator(entry: SkillListEntry, skill: CalculatorSkill) {
  /** Only what the user has changed: the main process knows the defaults. */
  const [inputs, setInputs] = useState<Record<string, string>>({})
  const [result, setResult] = useState<SkillRunResult | null>(null)
  const [isRunning, setRunning] = useState(false)
  const timer = useRef<number>(undefined)
  const round = useRef(0)

  /** An old figure never stands under new inputs, nor comes back late. */
  function change(name: string, text: string): void {
    const changed = { ...inputs, [name]: text }
    const isComplete = skill.body.inputs.every((input) => {
      return !input.required || input.default !== undefined || changed[input.name]?.trim()
    })
    setInputs(changed)
    setResult(null)
    setRunning(isComplete)
    clearTimeout(timer.current)
    round.current += 1
    if (isComplete) timer.current = window.setTimeout(() => void run(changed, round.current), PAUSE_MS)
  }

  async function run(given: Record<string, string>, asked: number): Promise<void> {
    const answer = await kestrane.runSkill(skill.id, given).catch((error): SkillRunResult => {
      return { ok: false, message: errorMessage(error, '这次没有算出来，请再试一次') }
    })
    if (asked !== round.current) return
    setResult(answer)
    setRunning(false)
    if (answer.ok) reportSkillUse(entry)
  }
  return { inputs, change, result, isRunning, isChanged: Object.keys(inputs).length > 0 }
}
