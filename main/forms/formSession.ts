// A court form being filled. The page holds the values and sends all of them with each change; nothing of them stays here.

import type { Database } from 'better-sqlite3'
import { extractByRules } from '../../shared/documents/extraction'
import { filledRatio } from '../../shared/forms/formFill'
import { validateFormValues } from '../../shared/forms/formGate'
import {
  type ExtractedFormSession,
  type FilledFormSession,
  type FormSchema,
  type FormSession,
  type FormSummary,
  type FormValues,
  isEmptyValue,
  type OpenedFormSession,
  summarizeFormSchema,
  type UnreadFormSource,
} from '../../shared/forms/formTypes'
import { applyLawyerProfile } from '../../shared/forms/lawyerSlots'
import { chooseFile } from '../base/chooseFiles'
import { getDatabase } from '../base/database'
import { lawyerProfile } from '../base/preferences'
import type { Task } from '../base/serve'
import { readDocumentText } from '../documents/documentTexts'
import type { OcrEngine } from '../documents/localRecognition'
import { listFolderFacts } from '../folders/facts'
import { hasFolder } from '../folders/folderRows'
import { listFolderSubjects } from '../folders/subjects'
import { track } from '../statistics/telemetry'
import { joinBrokenLines } from './brokenLines'
import { placeCarriedFacts } from './carriedFacts'
import { getFormSchema, loadFormSchemas } from './formCatalogue'
import { buildFormPreview } from './formDocx'
import { mapExtractionToSlots } from './formMatching'
import { readKeptForm } from './keptForms'
import { readPaperKind } from './paperKind'

/** With the number of fields that the case fills by itself. */
export function listFormsOfCase(db: Database, folderId: string): FormSummary[] {
  return loadFormSchemas().map((schema) => {
    const { facts } = readFolder(db, folderId, schema, {})
    return { ...summarizeFormSchema(schema), carriedCount: Object.keys(facts).length }
  })
}

/** What the user or a document gave comes first, then the case folder, then the lawyer's own details. */
export function buildFormSession(db: Database, formId: string, values: FormValues, folderId?: string): FormSession {
  const schema = requireSchema(formId)
  const folder = folderId ? readFolder(db, folderId, schema, values) : { roster: [], facts: {}, offers: {} }
  // An emptied slot has a value, the empty text: the folder leaves it alone.
  const carried = schema.slots.filter(({ key }) => values[key] === undefined && folder.facts[key] !== undefined)
  const carriedValues = Object.fromEntries(carried.map(({ key }) => [key, folder.facts[key] ?? '']))
  const filled = applyLawyerProfile(schema.slots, { ...values, ...carriedValues }, lawyerProfile())
  return {
    schema,
    values: filled.values,
    issues: validateFormValues(schema, filled.values, { roster: folder.roster }),
    ...filledRatio(schema, filled.values),
    preview: buildFormPreview(formId, filled.values),
    carried: carried.map(({ label }) => label),
    fixed: filled.labels,
    offers: Object.fromEntries(Object.entries(folder.offers).filter(([key]) => isEmptyValue(filled.values[key]))),
  }
}

/** With what the lawyer has put into the form before. */
export function openFormSession(db: Database, formId: string, folderId?: string): OpenedFormSession {
  const kept = readKeptForm(db, requireSchema(formId), folderId)
  return { ...buildFormSession(db, formId, kept.values, folderId), kept }
}

/** While a form is open its case may be deleted. What was typed doesn't need it. */
export function updateFormSession(db: Database, formId: string, values: FormValues, folderId?: string): FormSession {
  if (folderId === undefined || hasFolder(db, folderId)) return buildFormSession(db, formId, values, folderId)
  return { ...buildFormSession(db, formId, values), isCaseGone: true }
}

const DOCUMENTS = { name: '文档', extensions: ['docx', 'doc', 'pdf', 'txt', 'md'] }

/** What `values` hold stays, and so does what the case has confirmed. Without a path the user chooses a document; null when
 *  none is chosen. Only rules read the facts, never a model. */
export async function extractFormFromDocument(
  task: Task,
  formId: string,
  values: FormValues,
  folderId?: string,
  filePath?: string,
  engine?: OcrEngine,
): Promise<ExtractedFormSession | UnreadFormSource | null> {
  requireSchema(formId)
  const sourceFilePath = filePath ?? (await chooseFile({ title: '选一份已有的文书', filter: DOCUMENTS }))
  if (!sourceFilePath) return null
  // Parties may stand side by side, parted by a tab.
  const source = await readDocumentText(task, sourceFilePath, engine === 'cloud' ? 'cloud' : 'local', {
    keepBreaks: true,
    withoutRemarks: true,
  })
  const { cloudSuggestion } = source
  if (source.status === 'failed') {
    if (!cloudSuggestion) throw new Error(source.message)
    return { message: source.message, sourceFilePath, cloudSuggestion }
  }
  // The lines of a chat, which is no paper, are its messages.
  const isTextOfPaper = /\.txt$/i.test(sourceFilePath) && readPaperKind(source.text, []).kind !== 'other'
  const sourceText = source.ocr || isTextOfPaper ? joinBrokenLines(source.text) : source.text
  const session = fillFormFromText(getDatabase(), formId, values, sourceText, folderId)
  const filledRatio = session.total && Math.round((session.filled / session.total) * 100) / 100
  track('form_convert', { form_type: formId, filled_ratio: filledRatio })
  return { ...session, sourceText, sourceFilePath, ocr: source.ocr, cloudSuggestion }
}

/** The same text tells more once the lawyer has said whom he acts for. */
export function fillFormFromText(
  db: Database,
  formId: string,
  values: FormValues,
  text: string,
  folderId?: string,
): FilledFormSession {
  const schema = requireSchema(formId)
  const known = updateFormSession(db, formId, values, folderId)
  const { found, opposing, ...read } = mapExtractionToSlots(schema, text, extractByRules(text), {
    known: known.values,
    carried: schema.slots.filter(({ label }) => known.carried.includes(label)).map(({ key }) => key),
    undecided: known.offers,
  })
  return { ...updateFormSession(db, formId, { ...values, ...read.values }, folderId), found, opposing }
}

export function requireSchema(formId: string): FormSchema {
  const schema = getFormSchema(formId)
  if (!schema) throw new Error('找不到这一类文书的模板。重新安装Kestrane，再回来开这份文书。')
  return schema
}

/** Reads two lists, not the whole folder: this runs at every letter. */
function readFolder(db: Database, folderId: string, { slots }: FormSchema, given: FormValues) {
  if (!hasFolder(db, folderId)) {
    throw new Error('这份文书的案件夹不存在或已删除，当事人和事实带不进来。')
  }
  const subjects = listFolderSubjects(db, folderId)
  const { values, offers } = placeCarriedFacts(slots, subjects, listFolderFacts(db, folderId), given)
  return { roster: subjects.map(({ value }) => value), facts: values, offers }
}
