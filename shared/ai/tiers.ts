// The answer tiers.

export type AiTier = 'fast' | 'deep' | 'long'
