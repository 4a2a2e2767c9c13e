// What ships with the program, in the order of the lists.

import { BUILTIN_SKILLS } from '../../shared/skills/builtinSkills'
import type { SkillPackage } from '../../shared/skills/skills'
import { buildPlaybookSkills } from './playbookSkills'

export function builtinSkillPackages(): SkillPackage[] {
  return [...BUILTIN_SKILLS, ...buildPlaybookSkills()]
}
