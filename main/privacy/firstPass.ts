// The first text would wait most of a second until the reader's tables are unpacked and the long patterns compiled: that is done once
// the start has settled.

import { logMainError } from '../base/crashLog'
import { nextTurn } from '../base/pause'
import { beginPass } from './beginPass'
import { maskTermsForNames, maskText } from './masking'
import { readNames } from './nameReader'

const DELAY_MS = 5000
/** Has somebody of each kind: what looks for them loads what it needs. */
const SAMPLE = '原告王建国诉昆山泓泰物流有限公司，老李在场。\n王总电话13800138000，住昆山市前进中路12号。'

export function scheduleFirstPass(): void {
  setTimeout(() => passSample().catch((error) => logMainError('first pass', error)), DELAY_MS).unref()
}

/** Returns the sample as it would go out. */
export async function passSample(): Promise<string> {
  // Half of it in each turn, so that no window waits long.
  readNames(SAMPLE, 1)
  await nextTurn()
  const force = maskTermsForNames(['王建国', '昆山泓泰物流有限公司'])
  return maskText(SAMPLE, beginPass(SAMPLE, { force, redact: [], isStatuteVocabulary: () => false }, [], new Map()))
}
