// A calculator that is filled in: it computes by itself as soon as nothing is missing.

import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { SkillRunResult } from '../../../shared/skills/runCalculator'
import type { CalculatorSkill, SkillListEntry } from '../../../shared/skills/skills'
import { errorMessage } from '../../ui/errorMessage'
import { reportSkillUse } from '../skillUsage'

const PAUSE_MS = 250

export function useCalculator(entry: SkillListEntry, skill: CalculatorSkill) {
  /** Only what the user has changed: the main process knows the defaults. A map, since an input may be called `toString`. */
  const [inputs, setInputs] = useState<ReadonlyMap<string, string>>(new Map())
  const [result, setResult] = useState<SkillRunResult | null>(null)
  const [isRunning, setRunning] = useState(false)
  const timer = useRef<number>(undefined)
  const round = useRef(0)

  /** An old figure never stands under new inputs or another package, nor comes back late. */
  function compute(given: ReadonlyMap<string, string>): void {
    const isComplete = skill.body.inputs.every((input) => {
      return !input.required || input.default !== undefined || given.get(input.name)?.trim()
    })
    setResult(null)
    setRunning(isComplete)
    clearTimeout(timer.current)
    round.current += 1
    if (isComplete) timer.current = window.setTimeout(() => void run(given, round.current), PAUSE_MS)
  }
  function change(name: string, text: string): void {
    const changed = new Map(inputs).set(name, text)
    setInputs(changed)
    compute(changed)
  }

  async function run(given: ReadonlyMap<string, string>, asked: number): Promise<void> {
    const answer = await kestrane.runSkill(skill.id, Object.fromEntries(given)).catch((error): SkillRunResult => {
      return { ok: false, message: errorMessage(error, '这次没有算出来，请再试一次') }
    })
    if (asked !== round.current) return
    setResult(answer)
    setRunning(false)
    if (answer.ok) reportSkillUse(entry)
  }

  const computeAnew = useEffectEvent(() => inputs.size > 0 && compute(inputs))
  // biome-ignore lint/correctness/useExhaustiveDependencies: the package was replaced, or switched on or off.
  useEffect(() => void computeAnew(), [entry.source, entry.installedAt, entry.enabled])
  return { inputs, change, result, isRunning, isChanged: inputs.size > 0 }
}
