// The built-in checklists of contract review as skills, so that they can be read, exported and shared.

import type { SkillPackage } from '../../shared/skills/skills'
import { getChecklist, getPlaybookLabel } from '../review/checklists'

const PLAYBOOK_TYPES = ['generic', 'labor', 'sales', 'lease'] as const
type PlaybookType = (typeof PLAYBOOK_TYPES)[number]

const PLAYBOOK_SCENES: Record<PlaybookType, string[]> = {
  generic: ['民商事'],
  labor: ['劳动'],
  sales: ['民商事'],
  lease: ['民商事', '房地产'],
}

const PLAYBOOK_LAW_REFS: Record<PlaybookType, string[]> = {
  generic: ['中华人民共和国民法典-0470'],
  labor: ['中华人民共和国劳动合同法-0017', '中华人民共和国民法典-0470'],
  sales: ['中华人民共和国民法典-0596', '中华人民共和国民法典-0470'],
  lease: ['中华人民共和国民法典-0704', '中华人民共和国民法典-0470'],
}

export function buildPlaybookSkills(): SkillPackage[] {
  return PLAYBOOK_TYPES.map(buildPlaybookSkill)
}

/** What holds for every contract stands in the generic one alone. */
function buildPlaybookSkill(contractType: PlaybookType): SkillPackage {
  const label = getPlaybookLabel(contractType)
  const genericIds = new Set(contractType === 'generic' ? [] : getChecklist('generic').map(({ id }) => id))
  const items = getChecklist(contractType)
    .filter(({ id }) => !genericIds.has(id))
    .map(({ title, description }) => ({ title, description }))
  return {
    schemaVersion: 1,
    id: `review-playbook-${contractType}`,
    name: `${label}审查清单`,
    kind: 'playbook',
    summary: `${label}的 ${items.length} 条必查项。`,
    scene: PLAYBOOK_SCENES[contractType],
    lawRefs: PLAYBOOK_LAW_REFS[contractType],
    body: { contractType, items },
    version: '1.0.0',
    author: 'official',
    license: 'CC-BY-4.0',
  }
}
