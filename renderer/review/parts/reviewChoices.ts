// What the lawyer chooses before a review: the type of the contract, and whose side to take.

import { clipText } from '../../../shared/base/clipText'
import type { ContractParty, ContractPreview } from '../../../shared/review/contract'
import type { ReviewSeverity, ReviewStance } from '../../../shared/review/report'
import type { Tone } from '../../ui/arrangement'

export const CONTRACT_TYPES = [
  { key: 'generic', label: '通用合同' },
  { key: 'labor', label: '劳动合同' },
  { key: 'sales', label: '买卖合同' },
  { key: 'lease', label: '房屋租赁' },
]

export const SEVERITY_TONES: Record<ReviewSeverity, Tone> = { high: 'danger', medium: 'warning', low: 'quiet' }

export type StanceOption = {
  id: string
  label: string
  /** The full name, where the label cuts it. */
  hint: string
  stance: ReviewStance
  party: ContractParty | null
}

const NEUTRAL = makeStance('neutral', '中立')
const DEFAULT_STANCES = [makeStance('party_a', '甲方立场'), makeStance('party_b', '乙方立场'), NEUTRAL]

/** The contract's own parties, when it names at least two. */
export function stanceOptions(preview: Pick<ContractPreview, 'parties'> | null): StanceOption[] {
  const parties = preview?.parties ?? []
  if (parties.length < 2) return DEFAULT_STANCES
  return [...parties.map(makePartyStance), NEUTRAL]
}

function makeStance(stance: ReviewStance, label: string): StanceOption {
  return { id: stance, label, hint: label, stance, party: null }
}

function makePartyStance(party: ContractParty): StanceOption {
  const { role, name } = party
  const label = name ? `${role}（${shortPartyName(name)}）` : role
  // Two guarantors have the same role.
  return { id: `party:${role}:${name}`, label, hint: name ? `${role}：${name}` : label, stance: 'party', party }
}

const MAX_NAME_LENGTH = 8

function shortPartyName(name: string): string {
  return clipText(name, MAX_NAME_LENGTH, '…')
}
