// What the user has made of the skills: the packages installed and the ids switched off, in `skills.json`.

import { isRecord } from '../../shared/base/asRecord'
import { validateSkillPackage } from '../../shared/skills/checkPackage'
import type { SkillPackage, SkillSource } from '../../shared/skills/skills'
import { type SettingsFile, settingsFile } from '../base/settingsFile'

export type InstalledSkill = { skill: SkillPackage; source: SkillSource; installedAt: string }
export type SkillStoreState = {
  /** Of built-in and installed skills alike. */
  disabledIds: string[]
  /** In the order of their first installation, as the file has them: another release may know what this one refuses. */
  installed: unknown[]
}

export const EMPTY_SKILL_STATE: SkillStoreState = { disabledIds: [], installed: [] }

export const skillStore: SettingsFile<SkillStoreState> = settingsFile('skills.json', toState, { indent: 2 })

function toState(stored: unknown): SkillStoreState {
  if (!isRecord(stored)) return EMPTY_SKILL_STATE
  const { disabledIds, installed } = stored
  return {
    disabledIds: Array.isArray(disabledIds) ? disabledIds.filter((id) => typeof id === 'string') : [],
    installed: Array.isArray(installed) ? installed : [],
  }
}

/** Without the entries that no page could show. */
export function readInstalled({ installed }: SkillStoreState): InstalledSkill[] {
  return installed.flatMap((entry) => {
    if (!isRecord(entry)) return []
    const source = entry.source === 'catalog' ? 'catalog' : 'import'
    const { skill } = validateSkillPackage(entry.skill, source)
    const installedAt = typeof entry.installedAt === 'string' ? entry.installedAt : ''
    return skill ? [{ skill, source, installedAt }] : []
  })
}

export function isOfSkill(entry: unknown, id: string): boolean {
  return isRecord(entry) && isRecord(entry.skill) && entry.skill.id === id
}
