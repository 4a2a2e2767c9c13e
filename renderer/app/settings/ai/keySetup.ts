// When this installation first reached each step towards a key of its own. It helps to see where somebody is stuck, and
// never leaves the machine.

import { asRecord } from '../../../../shared/base/asRecord'
import { keepInPage, readFromPage } from '../../../ui/pageStorage'

const BYOK_FUNNEL_KEY = 'kestrane-byok-funnel'

export const SETUP_STEPS = { panel: '面板', guide: '向导', paste: '粘贴', verified: '验证通过' } as const
export type SetupStep = keyof typeof SETUP_STEPS
type SetupTimes = Partial<Record<SetupStep, string>>

export function readSetupTimes(): SetupTimes {
  return asRecord(readFromPage(BYOK_FUNNEL_KEY))
}

/** Only the first time counts. */
export function recordSetupStep(step: SetupStep): void {
  const times = readSetupTimes()
  if (!times[step]) keepInPage(BYOK_FUNNEL_KEY, JSON.stringify({ ...times, [step]: new Date().toISOString() }))
}
