import { type AiTier, parseAiTier, tierBlockMessage } from '../../shared/ai/tiers'
import { getPreferences } from '../base/preferences'

/** What a page asked for: a tier that may be used, or the sentence that refuses it. */
export function gateTier(raw: unknown): { tier: AiTier; refusal?: undefined } | { tier?: undefined; refusal: string } {
  const tier = parseAiTier(raw)
  const { aiOverseasDisabled, aiLocalOnly } = getPreferences()
  const refusal = tierBlockMessage(tier, { overseasDisabled: aiOverseasDisabled, localOnly: aiLocalOnly })
  return refusal === null ? { tier } : { refusal }
}
