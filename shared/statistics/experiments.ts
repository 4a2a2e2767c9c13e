// Which variant of a screen an installation sees. Only its identifier and the configuration decide: the same user gets the
// same variant on every start, offline too.

export type ExperimentConfig = {
  id: string
  variants: string[]
  /** A new one shuffles everybody anew. */
  salt: string
  order: number
  /** At most one in a list. */
  active: boolean
  /** For planning: the control group's rate, and the smallest lift worth detecting. */
  baseline: number
  mde: number
  weights?: number[]
  /** The share of the installations that take part. */
  rollout?: number
  /** An installation takes part in one of the group only. */
  exclusionGroup?: string
}

/** Only the experiments in which the installation takes part. */
export type ExperimentAssignments = Record<string, string>

export const BUILTIN_EXPERIMENTS: ExperimentConfig[] = [
  {
    id: 'exp-deadline-trust',
    variants: ['verifiable', 'disclaimer'],
    salt: 'k19-cutoffs-belief',
    order: 1,
    active: true,
    baseline: 0.3,
    mde: 0.15,
  },
  {
    id: 'exp-region-entry',
    variants: ['tab_always', 'collapsed'],
    salt: 'p73-county-gates',
    exclusionGroup: 'law-library-entry',
    order: 2,
    active: false,
    baseline: 0.2,
    mde: 0.15,
  },
  {
    id: 'exp-skill-entry',
    variants: ['palette_hint', 'sidebar_icon'],
    salt: 'b28-craft-doors',
    order: 3,
    active: false,
    baseline: 0.15,
    mde: 0.15,
  },
  {
    id: 'exp-tier-copy',
    variants: ['deep_analysis', 'strong_model'],
    salt: 'm52-rank-text',
    order: 4,
    active: false,
    baseline: 0.25,
    mde: 0.15,
  },
]

/** The active ones: experiments run one after another, so there is one at most. */
export function activeExperiments(configs: readonly ExperimentConfig[] = BUILTIN_EXPERIMENTS): ExperimentConfig[] {
  const active = configs.filter((config) => config.active)
  if (active.length > 1) {
    const ids = active.map(({ id }) => id).join('、')
    throw new Error(
      `同时开了 ${active.length} 个实验（${ids}）：当前量级下实验必须串行，一次只开一个。改 active 标记前先读 EVIDENCE_TIERING 的说明。`,
    )
  }
  return active
}

/** From 0 up to but not 1. Reports outside the program compute the same, so not a bit of it may change. */
export function hashToUnit(value: string): number {
  let hash = 0x811c9dc5
  for (let index = 0; index < value.length; index++) {
    hash = Math.imul(hash ^ value.charCodeAt(index), 0x01000193)
  }
  hash = Math.imul(hash ^ (hash >>> 15), 0x85ebca6b)
  hash = Math.imul(hash ^ (hash >>> 13), 0xc2b2ae35)
  return ((hash ^ (hash >>> 16)) >>> 0) / 2 ** 32
}

/** Null when the identifier doesn't take part. */
export function assignVariant(anonId: string, config: ExperimentConfig): string | null {
  const { id, salt, variants, rollout = 1 } = config
  if (!anonId || variants.length === 0 || rollout <= 0) return null
  // A key of its own, so that those who take part spread over all variants.
  if (rollout < 1 && hashToUnit(`${salt}:rollout:${anonId}`) >= rollout) return null
  const given = config.weights?.length === variants.length ? config.weights : variants.map(() => 1)
  const weights = given.map((weight) => Math.max(0, weight))
  const total = weights.reduce((sum, weight) => sum + weight, 0)
  if (total <= 0) return null
  let point = hashToUnit(`${salt}:${id}:${anonId}`) * total
  for (const [index, weight] of weights.entries()) {
    point -= weight
    if (point < 0) return variants[index] ?? null
  }
  return variants.at(-1) ?? null
}

export function assignAll(anonId: string, configs: readonly ExperimentConfig[]): ExperimentAssignments {
  const assignments: ExperimentAssignments = {}
  const takenGroups = new Set<string>()
  // Within a group the first id decides, not the order in which the list came.
  const grouped = configs.filter(({ exclusionGroup }) => exclusionGroup).sort((a, b) => a.id.localeCompare(b.id))
  for (const config of [...configs.filter(({ exclusionGroup }) => !exclusionGroup), ...grouped]) {
    const group = config.exclusionGroup
    if (group && takenGroups.has(group)) continue
    const variant = assignVariant(anonId, config)
    if (variant === null) continue
    assignments[config.id] = variant
    if (group) takenGroups.add(group)
  }
  return assignments
}

/** A list with one bad entry is refused whole, as is one with two active experiments. An empty list is a sound one. */
export function sanitizeExperimentConfigs(parsed: unknown): ExperimentConfig[] | null {
  if (!Array.isArray(parsed)) return null
  const configs = parsed.map(toConfig)
  if (!configs.every((config) => config !== null)) return null
  const isSerial = configs.filter(({ active }) => active).length <= 1
  const isUnique = new Set(configs.map(({ id }) => id)).size === configs.length
  return isSerial && isUnique ? configs : null
}

function toConfig(entry: unknown): ExperimentConfig | null {
  if (typeof entry !== 'object' || entry === null) return null
  const { id, variants, salt, order, active, baseline, mde, weights, rollout, exclusionGroup } =
    entry as Partial<ExperimentConfig>
  const isSound =
    isFilledText(id) &&
    isFilledText(salt) &&
    Array.isArray(variants) &&
    variants.length >= 2 &&
    variants.every(isFilledText) &&
    Number.isFinite(order) &&
    typeof active === 'boolean' &&
    typeof baseline === 'number' &&
    typeof mde === 'number' &&
    (weights === undefined ||
      (Array.isArray(weights) && weights.length === variants.length && weights.every(Number.isFinite))) &&
    (rollout === undefined || (typeof rollout === 'number' && rollout >= 0 && rollout <= 1)) &&
    (exclusionGroup === undefined || typeof exclusionGroup === 'string')
  if (!isSound) return null
  return {
    ...{ id, variants, salt, order: order as number, active, baseline, mde },
    ...(weights && { weights }),
    ...(rollout !== undefined && { rollout }),
    ...(exclusionGroup !== undefined && { exclusionGroup }),
  }
}

function isFilledText(value: unknown): value is string {
  return typeof value === 'string' && value !== ''
}
