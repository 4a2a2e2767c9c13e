// Saves a filled form as a Word file. At that moment, when the lawyer accepts the document, the program learns what it lacks
// of the lawyer's own details; a half-typed name is never stored.

import type { Database } from 'better-sqlite3'
import type { FileActionResult } from '../../shared/app/app'
import { canExport, validateFormValues } from '../../shared/forms/formGate'
import type { FormSchema, FormSlot, FormValues } from '../../shared/forms/formTypes'
import { LAWYER_PROFILE_FIELDS } from '../../shared/forms/lawyerProfile'
import { captureLawyerProfile } from '../../shared/forms/lawyerSlots'
import { lawyerProfile, setPreferences } from '../base/preferences'
import { saveFileForUser } from '../base/saveFile'
import { queryFolders } from '../folders/folderRows'
import { getFormSchema } from './formCatalogue'
import { buildFormDocx } from './formDocx'
import { keepForm } from './keptForms'

/** `remembered` names the details that were stored. */
export async function exportFormDocx(
  db: Database,
  formId: string,
  values: FormValues,
  folderId?: string,
): Promise<FileActionResult<{ remembered?: string[] }>> {
  const schema = getFormSchema(formId)
  if (!schema) return { status: 'failed', message: '找不到这一类文书的模板。重新安装Kestrane即可装上。' }
  // What the page shows may be older than what it sends.
  const issues = validateFormValues(schema, values)
  if (!canExport(issues)) {
    const labels = issues.filter(({ severity }) => severity === 'error').map(({ label }) => label)
    const first = `${labels.slice(0, 3).join('、')}${labels.length > 3 ? '等' : ''}`
    const message = `还有 ${labels.length} 项没过：${first}。这份文书没有导出。在表单里把黄标的那几项补齐再试。`
    return { status: 'failed', message }
  }
  const result = await saveFormDocx(db, schema, values, { folderId })
  if (result.status !== 'success') return result
  const remembered = rememberLawyer(schema.slots, values)
  keepForm(db, schema, { fields: {} }, folderId)
  return remembered.length > 0 ? { ...result, remembered } : result
}

/** For values that have passed the gate. An abort while the dialog is open leaves no file. */
export function saveFormDocx(
  db: Database,
  schema: FormSchema,
  values: FormValues,
  { folderId, signal }: { folderId?: string; signal?: AbortSignal },
): Promise<FileActionResult> {
  const [folder] = folderId ? queryFolders(db, 'WHERE id = ?', folderId) : []
  const request = {
    title: '导出文书',
    fileName: `${nameFile(schema, values, folder?.name)}.docx`,
    filter: { name: 'Word 文档', extensions: ['docx'] },
    failure: '文书没有保存成功，换个保存位置再试一次。',
  }
  return saveFileForUser(request, () => {
    signal?.throwIfAborted()
    return buildFormDocx(schema.id, values)
  })
}

const MAX_CASE_LENGTH = 40

/** With the case, or else its parties: the next client's complaint must not be saved over this one. */
function nameFile({ name, slots }: FormSchema, values: FormValues, caseName?: string): string {
  const parties = slots.flatMap(({ key, carryFrom }) =>
    carryFrom === '当事人' ? String(values[key] ?? '').trim() : [],
  )
  const words = (caseName ?? parties.filter(Boolean).join('、')).slice(0, MAX_CASE_LENGTH)
  return `${name} ${words}`.trim().replace(/[/\\:*?"<>|]/g, '_')
}

/** The labels of what really was stored: the preferences may refuse. */
function rememberLawyer(slots: FormSlot[], values: FormValues): string[] {
  const profile = lawyerProfile()
  const found = captureLawyerProfile(slots, values, profile)
  if (Object.keys(found).length === 0) return []
  const { lawyerProfile: stored } = setPreferences({ lawyerProfile: { ...profile, ...found } })
  return LAWYER_PROFILE_FIELDS.filter(({ key }) => found[key] && stored[key] === found[key]).map(({ label }) => label)
}
