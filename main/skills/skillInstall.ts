// The gate through which packages from outside come in. First the package is shown whole and a token given out; only that
// token installs it, and exactly the package that was shown.

import { randomUUID } from 'node:crypto'
import fs from 'node:fs/promises'
import type { FileActionResult } from '../../shared/app/app'
import { asRecord } from '../../shared/base/asRecord'
import { tellWhereItBelongs } from '../../shared/documents/fileKinds'
import { parseSkillCatalog } from '../../shared/skills/catalog'
import { describeSkillPackage } from '../../shared/skills/disclosure'
import type { SkillCatalogAnswer, SkillFailure, SkillInstallPreview } from '../../shared/skills/operations'
import type { SkillSource } from '../../shared/skills/skills'
import { chooseFile } from '../base/chooseFiles'
import { saveFileForUser } from '../base/saveFile'
import { describeUnopened } from '../base/unopenedFile'
import { describeFetchFailure } from '../corpus/signedFiles'
import { fetchSkillCatalog, fetchSkillPackage } from '../corpus/skillFiles'
import { decodeText } from '../documents/decodeText'
import { getSkillRegistry } from './skillRegistry'

/** One for all windows. */
let pendingSkillInstall: { token: string; raw: unknown; source: SkillSource } | null = null

const PACKAGE_FILES = { name: '技能包', extensions: ['json'] }

export function stageSkillInstall(raw: unknown, source: SkillSource): SkillInstallPreview | SkillFailure {
  const prepared = getSkillRegistry().prepare(raw, source)
  if (prepared.status === 'error') return fail(prepared.message)
  const token = randomUUID()
  pendingSkillInstall = { token, raw, source }
  return { status: 'ok', token, disclosure: describeSkillPackage(prepared.skill, source, prepared.replaces) }
}

export function confirmSkillInstall(token: string): { status: 'ok'; name: string } | SkillFailure {
  const pending = pendingSkillInstall
  // Whatever comes of it, a token serves once.
  pendingSkillInstall = null
  if (!pending || pending.token !== token) {
    return fail(
      '这次没有安装：刚才那份技能包已经失效（关掉了确认窗口，或中间又看了另一个包）。重新点一次「导入技能」，看过内容再确认就会装上。',
    )
  }
  const installed = getSkillRegistry().install(pending.raw, pending.source)
  return installed.status === 'ok' ? { status: 'ok', name: installed.skill.name } : fail(installed.message)
}

export async function previewSkillFromFile(): Promise<SkillInstallPreview | SkillFailure | { status: 'canceled' }> {
  const filePath = await chooseFile({ title: '导入技能', filter: PACKAGE_FILES })
  if (!filePath) return { status: 'canceled' }
  let raw: unknown
  try {
    raw = JSON.parse(decodeText(await fs.readFile(filePath)))
  } catch (error) {
    const damaged = '这个文件读不出来（不是完整的 JSON）：已装的技能不受影响。请确认文件没损坏再试一次。'
    return fail(describeUnopened(error, damaged))
  }
  // To whoever has chosen another file a newer program would be of no use.
  if (asRecord(raw).schemaVersion === undefined) {
    return fail(`${tellWhereItBelongs(raw) ?? '这不是一个技能包文件'}。已装的技能不受影响。`)
  }
  return stageSkillInstall(raw, 'import')
}

export async function previewSkillFromCatalog(catalogPath: string): Promise<SkillInstallPreview | SkillFailure> {
  let raw: unknown
  try {
    raw = await fetchSkillPackage(catalogPath)
  } catch (error) {
    return fail(describeFetchFailure(error, '这个技能没取到：已装的技能不受影响。检查网络后再试一次。'))
  }
  return stageSkillInstall(raw, 'catalog')
}

export async function exportSkillToFile(skillId: string): Promise<FileActionResult> {
  const entry = getSkillRegistry().get(skillId)
  if (!entry) return fail('没有这个技能，没有导出任何文件。到技能页刷新后再试。')
  const fileName = `${entry.skill.id}.json`
  const failure = '技能文件没有保存成功，换个位置再试一次。'
  return saveFileForUser({ title: '导出技能', fileName, filter: PACKAGE_FILES, failure }, () =>
    JSON.stringify(entry.skill, null, 2),
  )
}

/** A catalogue that can't be had is a failure, never an empty list. */
export async function getSkillCatalog(): Promise<SkillCatalogAnswer> {
  let raw: unknown
  try {
    raw = await fetchSkillCatalog()
  } catch (error) {
    return fail(describeFetchFailure(error, '暂时拉不到技能目录：已装的技能照常可用。检查网络后再试一次。'))
  }
  const parsed = parseSkillCatalog(raw)
  if (!parsed.catalog) return fail(parsed.error)
  return { status: 'ok', catalog: parsed.catalog, updates: getSkillRegistry().updatesAgainst(parsed.catalog) }
}

function fail(message: string): SkillFailure {
  return { status: 'failed', message }
}
