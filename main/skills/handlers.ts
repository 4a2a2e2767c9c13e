// The pages' requests about skills. What a page sends is made text first.

import type { skillOperations } from '../../shared/skills/operations'
import type { HandlersOf } from '../base/serve'
import {
  confirmSkillInstall,
  exportSkillToFile,
  getSkillCatalog,
  previewSkillFromCatalog,
  previewSkillFromFile,
} from './skillInstall'
import { getSkillRegistry } from './skillRegistry'

export const skillHandlers = {
  listSkills: () => getSkillRegistry().list(),
  setSkillEnabled: (skillId, enabled) => getSkillRegistry().setEnabled(String(skillId ?? ''), Boolean(enabled)),
  runSkill: (skillId, inputs) => getSkillRegistry().run(String(skillId ?? ''), inputs ?? {}),
  recommendSkills: (scenes) => getSkillRegistry().recommendFor(Array.isArray(scenes) ? scenes.map(String) : []),
  uninstallSkill: (skillId) => getSkillRegistry().uninstall(String(skillId ?? '')),
  previewSkillImport: () => previewSkillFromFile(),
  previewSkillFromCatalog: (catalogPath) => previewSkillFromCatalog(String(catalogPath ?? '')),
  confirmSkillInstall: (token) => confirmSkillInstall(String(token ?? '')),
  exportSkill: (skillId) => exportSkillToFile(String(skillId ?? '')),
  fetchSkillCatalog: () => getSkillCatalog(),
} satisfies HandlersOf<typeof skillOperations>
