// The one place that knows which skills there are and which are switched on. The pages, the case folders and the assistant
// all ask here. Nothing is kept in memory but what ships with the program: a change shows everywhere at the next call.

import { isDeepStrictEqual } from 'node:util'
import { compareVersions, findSkillUpdates, type SkillCatalog, type SkillUpdate } from '../../shared/skills/catalog'
import { validateSkillPackage } from '../../shared/skills/checkPackage'
import type { ReplacedSkill } from '../../shared/skills/disclosure'
import { recommendSkills } from '../../shared/skills/recommendSkills'
import { runCalculator, type SkillRunResult } from '../../shared/skills/runCalculator'
import type { SkillListEntry, SkillPackage, SkillSource } from '../../shared/skills/skills'
import type { SettingsFile } from '../base/settingsFile'
import { builtinSkillPackages } from './builtinSkillPackages'
import {
  EMPTY_SKILL_STATE,
  type InstalledSkill,
  isOfSkill,
  readInstalled,
  type SkillStoreState,
  skillStore,
} from './skillStore'

type Refusal = { status: 'error'; message: string }

export class SkillRegistry {
  readonly #store: Pick<SettingsFile<SkillStoreState>, 'read' | 'change'>
  readonly #now: () => Date
  readonly #builtin = builtinSkillPackages()

  constructor(store: Pick<SettingsFile<SkillStoreState>, 'read' | 'change'>, now = () => new Date()) {
    this.#store = store
    this.#now = now
  }

  /** What ships with the program comes first. An installed package takes the place of a built-in one of its id. */
  list(): SkillListEntry[] {
    const state = this.#read()
    const installed = readInstalled(state)
    const isEnabled = (skill: SkillPackage) => !state.disabledIds.includes(skill.id)
    const installedIds = new Set(installed.map(({ skill }) => skill.id))
    return [
      ...this.#builtin
        .filter(({ id }) => !installedIds.has(id))
        .map((skill) => ({ skill, source: 'builtin' as const, enabled: isEnabled(skill), installedAt: '' })),
      ...installed.map((entry) => ({ ...entry, enabled: isEnabled(entry.skill) })),
    ]
  }

  /** What ships with the program is there also while another program holds the file. */
  #read(): SkillStoreState {
    try {
      return this.#store.read()
    } catch (error) {
      console.error('Failed to read skills state:', error)
      return EMPTY_SKILL_STATE
    }
  }

  get(id: string): SkillListEntry | null {
    return this.list().find(({ skill }) => skill.id === id) ?? null
  }

  enabled(): SkillListEntry[] {
    return this.list().filter(({ enabled }) => enabled)
  }

  /** Null for an id that no skill has. */
  setEnabled(id: string, enabled: boolean): SkillListEntry | null {
    if (!this.get(id)) return null
    this.#change(({ disabledIds, installed }) => {
      const others = disabledIds.filter((disabledId) => disabledId !== id)
      return { disabledIds: [...new Set(enabled ? others : [...others, id])].sort(), installed }
    })
    return this.get(id)
  }

  /** Judges a package and writes nothing. `replaces` is the skill that would go. */
  prepare(
    raw: unknown,
    source: SkillSource,
  ): { status: 'ok'; skill: SkillPackage; replaces: ReplacedSkill | null } | Refusal {
    // A copy would hide what the next release brings in its place.
    const same = this.list().find((entry) => entry.source === 'builtin' && isDeepStrictEqual(entry.skill, raw))
    if (same) return refuse(`「${same.skill.name}」随Kestrane分发，本机已经有了，不用再装。`)
    const { skill, errors } = validateSkillPackage(raw, source)
    if (!skill) {
      const others = errors.length > 1 ? `（另有 ${errors.length - 1} 处问题）` : ''
      return refuse(`这个技能装不上：${errors[0]}${others}。已装的技能不受影响。`)
    }
    const present = this.get(skill.id)
    if (present && present.source !== 'builtin' && compareVersions(skill.version, present.skill.version) < 0) {
      const { name, version } = present.skill
      return refuse(
        `本机的「${name}」是 ${version}，这个文件是更旧的 ${skill.version}：没有改动任何东西。要装回旧版请先停用再卸载现有的那个。`,
      )
    }
    return { status: 'ok', skill, replaces: present && { name: present.skill.name, version: present.skill.version } }
  }

  /** Judges the package again, by the state of this moment. An installed skill is switched on. */
  install(raw: unknown, source: SkillSource): { status: 'ok'; skill: SkillPackage; replaced: boolean } | Refusal {
    const prepared = this.prepare(raw, source)
    if (prepared.status === 'error') return prepared
    const { skill } = prepared
    const entry: InstalledSkill = { skill, source, installedAt: this.#now().toISOString() }
    let replaced = false
    return this.#answer(
      ({ disabledIds, installed }) => {
        replaced = installed.some((present) => isOfSkill(present, skill.id))
        return {
          disabledIds: disabledIds.filter((id) => id !== skill.id),
          installed: replaced
            ? installed.map((present) => (isOfSkill(present, skill.id) ? entry : present))
            : [...installed, entry],
        }
      },
      () => ({ status: 'ok', skill, replaced }),
    )
  }

  /** A built-in skill whose place the package had taken comes back. */
  uninstall(id: string): { status: 'ok' } | Refusal {
    if (this.get(id)?.source === 'builtin') {
      return refuse('这是随Kestrane分发的内置技能，不能卸载，可以把它停用。')
    }
    return this.#answer(
      ({ disabledIds, installed }) => ({
        disabledIds,
        installed: installed.filter((present) => !isOfSkill(present, id)),
      }),
      () => ({ status: 'ok' }),
    )
  }

  recommendFor(scenes: readonly string[], limit = 3): SkillListEntry[] {
    return recommendSkills(this.list(), scenes, limit)
  }

  run(id: string, inputs: Record<string, unknown>): SkillRunResult {
    const entry = this.get(id)
    if (!entry) return { ok: false, message: `没有「${id}」这个技能：到技能页看看是不是还没安装。` }
    if (!entry.enabled) {
      return { ok: false, message: `技能「${entry.skill.name}」已停用：这次没有计算。到技能页启用它就能用。` }
    }
    return runCalculator(entry.skill, inputs)
  }

  updatesAgainst(catalog: SkillCatalog): SkillUpdate[] {
    return findSkillUpdates(this.list(), catalog)
  }

  #answer<Answer>(edit: (state: SkillStoreState) => SkillStoreState, answer: () => Answer): Answer | Refusal {
    try {
      this.#change(edit)
      return answer()
    } catch (error) {
      return refuse((error as Error).message)
    }
  }

  /** Throws a sentence for the user. */
  #change(edit: (state: SkillStoreState) => SkillStoreState): void {
    try {
      this.#store.change(edit)
    } catch (error) {
      console.error('Failed to save skills state:', error)
      throw new Error('技能的改动没有保存成功，已装的技能保持原样。请检查磁盘空间后再试一次。')
    }
  }
}

let registry: SkillRegistry | undefined

export function getSkillRegistry(): SkillRegistry {
  registry ??= new SkillRegistry(skillStore)
  return registry
}

function refuse(message: string): Refusal {
  return { status: 'error', message }
}
