// The answer tier of one feature. Its last choice is remembered; a tier that the settings forbid falls back to the fast one.

import { useEffect, useState } from 'react'
import {
  type AiTier,
  DEFAULT_AI_TIER,
  isAiTier,
  parseAiTier,
  type TierGate,
  tierBlockMessage,
} from '../../shared/ai/tiers'
import { useAnswer } from '../base/useAnswer'
import { keepChoice } from '../ui/keepChoice'
import { keepInPage } from '../ui/pageStorage'

const TIER_FEATURES = ['draft', 'review', 'qa', 'digest'] as const
export type TierFeature = (typeof TIER_FEATURES)[number]

/** Give `gate` to the `TierSelector`. */
export function useAnswerTier(feature: TierFeature) {
  const { value: preferences } = useAnswer('getPreferences')
  const [chosen, setChosen] = useState(() => readStoredTier(feature))
  const gate: TierGate = {
    overseasDisabled: preferences?.aiOverseasDisabled ?? false,
    localOnly: preferences?.aiLocalOnly ?? false,
  }
  const wanted = chosen ?? parseAiTier(preferences?.aiDefaultTier)
  const isBlocked = tierBlockMessage(wanted, gate) !== null

  useEffect(() => {
    if (!isBlocked) return
    keepInPage(tierStorageKey(feature), DEFAULT_AI_TIER)
    setChosen(DEFAULT_AI_TIER)
  }, [isBlocked, feature])

  function setTier(tier: AiTier) {
    setChosen(tier)
    keepChoice(tierStorageKey(feature), tier)
  }
  return { tier: isBlocked ? DEFAULT_AI_TIER : wanted, setTier, gate }
}

/** A new default holds for every feature, also where another tier was chosen before. */
export function forgetChosenTiers(): void {
  for (const feature of TIER_FEATURES) localStorage.removeItem(tierStorageKey(feature))
}

export function tierStorageKey(feature: TierFeature): string {
  return `kestrane-tier-${feature}`
}

function readStoredTier(feature: TierFeature): AiTier | null {
  const stored = localStorage.getItem(tierStorageKey(feature))
  return isAiTier(stored) ? stored : null
}
