// The user's own points of a checklist on their way to another installation. The built-in ones are there already.

import fs from 'node:fs/promises'
import type { Database } from 'better-sqlite3'
import type { FileActionResult } from '../../shared/app/app'
import { asRecord } from '../../shared/base/asRecord'
import {
  CHECKLIST_FILE_KIND,
  KESTRANE_FILE_VERSION,
  kestraneFileName,
  wrongKindMessage,
} from '../../shared/documents/fileKinds'
import type { ChecklistImportResult, ChecklistItem } from '../../shared/review/report'
import { chooseFile } from '../base/chooseFiles'
import { getDatabase } from '../base/database'
import { saveFileForUser } from '../base/saveFile'
import { describeUnopened } from '../base/unopenedFile'
import { decodeText } from '../documents/decodeText'
import { createChecklistItem, listCustomChecklistItems } from './checklistItems'
import { getChecklist } from './checklists'

type ChecklistPoint = Pick<ChecklistItem, 'title' | 'description'>
const toPoint = ({ title, description }: ChecklistItem): ChecklistPoint => ({ title, description })
const JSON_FILTER = { name: 'JSON', extensions: ['json'] }

/** The built-in points of the type, then the user's own. */
export function getReviewChecklist(db: Database, contractType: string): ChecklistItem[] {
  return [...getChecklist(contractType), ...listCustomChecklistItems(db, contractType)]
}

export async function exportChecklist(contractType: string): Promise<FileActionResult> {
  const items = listCustomChecklistItems(getDatabase(), contractType).map(toPoint)
  if (!items.length) {
    const message = '只有你自己新增的条目需要导出；这份清单目前全是内置条目，对方的Kestrane里本来就有'
    return { status: 'failed', message }
  }
  const request = {
    title: '导出审查清单',
    fileName: kestraneFileName(CHECKLIST_FILE_KIND, new Date(), contractType),
    filter: JSON_FILTER,
    failure: '文件没有保存成功，请换个保存位置再试',
  }
  return saveFileForUser(request, () => {
    const file = { kind: CHECKLIST_FILE_KIND, version: KESTRANE_FILE_VERSION, contractType }
    return JSON.stringify({ ...file, exportedAt: new Date().toISOString(), items }, null, 2)
  })
}

/** The points join the type that the user has chosen, whatever the file's is. */
export async function importChecklist(contractType: string): Promise<ChecklistImportResult> {
  const filePath = await chooseFile({ title: '导入审查清单', filter: JSON_FILTER })
  if (!filePath) return { status: 'canceled' }
  let raw: unknown
  try {
    raw = JSON.parse(decodeText(await fs.readFile(filePath)))
  } catch (error) {
    console.error('Checklist import failed:', error)
    const foreign = '这不是Kestrane导出的清单文件，或文件已损坏；请选「导出自定义清单」生成的 JSON 文件'
    return { status: 'failed', message: describeUnopened(error, foreign) }
  }
  const db = getDatabase()
  const known = getReviewChecklist(db, contractType).map(({ title }) => title)
  const { items, error } = parseChecklistImport(raw, known)
  if (error) return { status: 'failed', message: error }
  db.transaction(() => {
    for (const { title, description } of items) createChecklistItem(db, contractType, title, description)
  })()
  const message = items.length ? `已导入 ${items.length} 条审查点` : '没有新增：文件里的条目，清单里都有同名的了'
  return { status: 'success', path: filePath, added: items.length, message }
}

/** The points of a file whose titles are new. `error` is for the user, and then there are none. */
export function parseChecklistImport(
  raw: unknown,
  existingTitles: string[],
): { items: ChecklistPoint[]; error?: string } {
  const { kind, items } = asRecord(raw)
  if (kind !== CHECKLIST_FILE_KIND || !Array.isArray(items)) {
    return { items: [], error: wrongKindMessage(raw, CHECKLIST_FILE_KIND) }
  }
  const known = new Set(existingTitles.map((title) => title.trim()))
  const points = items.map((item) => ({ title: readText(item, 'title'), description: readText(item, 'description') }))
  const isNew = ({ title }: ChecklistPoint) => title !== '' && !known.has(title) && known.add(title) !== undefined
  return { items: points.filter(isNew) }
}

function readText(item: unknown, field: string): string {
  const value = asRecord(item)[field]
  return typeof value === 'string' ? value.trim() : ''
}
