// What a page asks of skills. Failures are answers with a sentence for the user.

import type { FileActionResult } from '../app/app'
import { request } from '../base/operations'
import type { SkillCatalog, SkillUpdate } from './catalog'
import type { SkillDisclosure } from './disclosure'
import type { SkillRunResult } from './runCalculator'
import type { SkillListEntry } from './skills'

/**
 * Callers tell the answers apart by `status`, so it has to be checked before any other member is
 * read. Uninstalling answers with 'error' instead, which a check for 'failed' doesn't catch.
 */
export type SkillFailure = { status: 'failed'; message: string }
/** `token` installs exactly the package that `disclosure` describes, and only once. */
export type SkillInstallPreview = { status: 'ok'; token: string; disclosure: SkillDisclosure }
export type SkillCatalogAnswer = { status: 'ok'; catalog: SkillCatalog; updates: SkillUpdate[] } | SkillFailure

/**
 * Installing takes two calls: a preview, from a file or from the catalogue, answers with a token,
 * and `confirmSkillInstall` takes that token and nothing else. Only the preview of a file can also
 * end as 'canceled'. The function types here state what the handler of each channel takes and
 * answers, so the two have to change together. `setSkillEnabled` may answer null, which callers
 * must handle.
 */
export const skillOperations = {
  listSkills: request<() => SkillListEntry[]>('skills:list'),
  setSkillEnabled: request<(skillId: string, enabled: boolean) => SkillListEntry | null>('skills:setEnabled'),
  runSkill: request<(skillId: string, inputs: Record<string, string>) => SkillRunResult>('skills:run'),
  recommendSkills: request<(scenes: string[]) => SkillListEntry[]>('skills:recommend'),
  uninstallSkill:
    request<(skillId: string) => { status: 'ok' } | { status: 'error'; message: string }>('skills:uninstall'),
  previewSkillImport:
    request<() => SkillInstallPreview | SkillFailure | { status: 'canceled' }>('skills:previewImport'),
  previewSkillFromCatalog:
    request<(catalogPath: string) => SkillInstallPreview | SkillFailure>('skills:previewCatalog'),
  confirmSkillInstall:
    request<(token: string) => { status: 'ok'; name: string } | SkillFailure>('skills:confirmInstall'),
  exportSkill: request<(skillId: string) => FileActionResult>('skills:export'),
  fetchSkillCatalog: request<() => SkillCatalogAnswer>('skills:catalog'),
}
