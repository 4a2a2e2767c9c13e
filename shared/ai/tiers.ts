// The answer tiers: what the user chooses in place of a model. The words name no vendor and no model.

export type AiTier = 'fast' | 'deep' | 'long'

/** In the order in which the pages show them. */
export const AI_TIERS: readonly AiTier[] = ['fast', 'deep', 'long']
export const DEFAULT_AI_TIER: AiTier = 'fast'
/** The header that tells the tier to the maker's gateway. */
export const TIER_HEADER = 'X-Kestrane-Tier'

type TierCopy = { label: string; description: string }

export const AI_TIER_COPY: Readonly<Record<AiTier, TierCopy>> = {
  fast: { label: '快答', description: '几秒出结果，适合日常提问与短材料。' },
  deep: {
    label: '深度',
    description: '多花一点时间逐项核对，适合要出意见的材料。经由境外模型服务，材料按隐私设置处理后出境。',
  },
  long: { label: '长文', description: '适合整本卷宗这类超长材料，一次读完再回答。' },
}

/** In place of a tier's description where the user's own model answers: it gets the same request in each tier. */
export const ONE_MODEL_DESCRIPTION = '现在用的是你自己选的模型：三档都由它回答，没有分别，材料也只发往它。'

const STRONG_MODEL_COPY: TierCopy = {
  label: '强模型',
  description: '换一个更强的模型来答，适合要出意见的材料。经由境外模型服务，材料按隐私设置处理后出境。',
}

export function isAiTier(value: unknown): value is AiTier {
  return AI_TIERS.some((tier) => tier === value)
}

/** An unknown value never fails a request. */
export function parseAiTier(value: unknown): AiTier {
  return isAiTier(value) ? value : DEFAULT_AI_TIER
}

/** The words for a tier under a variant of the experiment "exp-tier-copy". */
export function tierCopy(tier: AiTier, variant?: string | null): TierCopy {
  return tier === 'deep' && variant === 'strong_model' ? STRONG_MODEL_COPY : AI_TIER_COPY[tier]
}

/** The switches that may forbid a tier. */
export type TierGate = { overseasDisabled: boolean; localOnly: boolean }

/** Why a tier may not be used now; null when it may. */
export function tierBlockMessage(tier: AiTier, { overseasDisabled, localOnly }: TierGate): string | null {
  if (tier !== 'deep') return null
  if (localOnly) {
    return '你开着「仅本地模型」，深度档停用：这次没有发送任何材料。改用快答档，或到设置里关掉「仅本地模型」。'
  }
  if (overseasDisabled) {
    return '你开着「深度档不走境外通道」，深度档停用：这次没有发送任何材料。改用快答档，或到设置的「AI 助手」里关掉这个开关。'
  }
  return null
}
