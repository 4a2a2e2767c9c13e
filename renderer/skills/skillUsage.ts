import type { SkillListEntry } from '../../shared/skills/skills'
import { trackEventSafe } from '../base/usage'

/** The id of a package from a file is the user's own text and may name a client: it isn't told. */
export function reportSkillUse({ skill, source }: SkillListEntry): void {
  trackEventSafe('skill_used', { skill_id: source === 'import' ? 'import' : skill.id })
}
