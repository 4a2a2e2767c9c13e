// The contract on the desk with its review. It belongs to the window: whoever follows a citation to its article comes back
// to the report. What the lawyer changes goes to the archive finding by finding, since another window may show the same
// report.

import { create } from 'zustand'
import type { ContractPreview } from '../../../shared/review/contract'
import type { ReviewFinding, ReviewReport, ReviewWording } from '../../../shared/review/report'
import { putFinding } from '../../../shared/review/reviewStatistics'
import { collectWhenClosing, dropUnsaved, keepSaved, keepUnsaved, listUnsaved, saveRescued } from '../../base/autosave'
import { toast } from '../../ui/toast'
import { editFinding, makeOwnFinding } from './findingEdits'
import { stanceOptions } from './reviewChoices'

export type ReviewRun = {
  /** The lawyer may have put another contract on the desk meanwhile. */
  fileName: string
  stage: string
  findings: ReviewFinding[]
  /** The end of what the model has written. */
  text: string
}

export type ShownReport = {
  report: ReviewReport
  /** Undefined when the report could not be archived, or was deleted there. */
  recordId?: string
  storeFailure?: string
}

type ReviewDesk = {
  preview: ContractPreview | null
  contractType: string
  stanceId: string
  /** Points of the checklist that the next review leaves out. */
  disabledIds: string[]
  run: ReviewRun | null
  shown: ShownReport | null
  /** What was typed in the open editors, by finding. */
  wordings: Record<string, Partial<ReviewWording> | undefined>
}

const EMPTY: ReviewDesk = {
  preview: null,
  contractType: 'generic',
  stanceId: 'party_a',
  disabledIds: [],
  run: null,
  shown: null,
  wordings: {},
}

export const useReviewDesk = create<ReviewDesk>(() => EMPTY)
const { setState, getState } = useReviewDesk

/** Null clears the desk. What was chosen for another contract doesn't hold for this one. */
export function putContract(preview: ContractPreview | null): void {
  saveWordings()
  const { contractType, disabledIds } = EMPTY
  setState({ preview, shown: null, contractType, disabledIds, stanceId: stanceOptions(preview)[0]?.id })
}

export function chooseContractType(contractType: string): void {
  if (contractType !== getState().contractType) setState({ contractType, disabledIds: [] })
}

export function chooseStance(stanceId: string): void {
  setState({ stanceId })
}

export function toggleItem(itemId: string): void {
  const { disabledIds } = getState()
  const others = disabledIds.filter((id) => id !== itemId)
  setState({ disabledIds: others.length < disabledIds.length ? others : [...disabledIds, itemId] })
}

export function openArchivedReport(recordId: string, report: ReviewReport): void {
  saveWordings()
  setState({ preview: null, shown: { report: withUnsaved(recordId, report), recordId } })
}

export function closeReport(): void {
  saveWordings()
  setState({ shown: null })
}

/** Another window may have changed the report, or deleted it. */
export async function readReportAgain(): Promise<void> {
  const recordId = getState().shown?.recordId
  if (!recordId) return
  // What can't be read now stays as it is shown.
  const record = await kestrane.getAiRecord(recordId).catch(() => undefined)
  if (record === undefined || getState().shown?.recordId !== recordId) return
  if (record) setState({ shown: { report: withUnsaved(recordId, record.payload as ReviewReport), recordId } })
  else loseRecord(recordId)
}

/** Makes a record for a report that has none. */
export async function storeReport(): Promise<void> {
  saveWordings()
  const { shown } = getState()
  if (!shown || shown.recordId) return
  const { id: recordId } = await kestrane.saveAiRecord('review', shown.report.fileName, shown.report)
  const { shown: now } = getState()
  if (now?.report.reviewedAt !== shown.report.reviewedAt) return
  setState({ shown: { report: now.report, recordId } })
  // What was changed while the record was made isn't in it.
  for (const finding of now.report.findings) if (!shown.report.findings.includes(finding)) changeFinding(finding)
}

/** Puts a changed or new finding into the report. */
export function changeFinding(finding: ReviewFinding): void {
  const { shown } = getState()
  if (!shown) return
  setState({ shown: { ...shown, report: putFinding(shown.report, finding) } })
  const { recordId } = shown
  if (recordId) keepSaved<Change>(`${changesOf(recordId)}${finding.id}`, { recordId, finding }, writeChange)
}

type Change = { recordId: string; finding: ReviewFinding }

const KEY_PREFIX = 'finding-'
const changesOf = (recordId: string) => `${KEY_PREFIX}${recordId}-`

/** What stands in open editors: it may still be taken back. */
const WORDING_PREFIX = 'wording-'

/** What a lost window had no time to write. */
export function saveRescuedChanges(): void {
  for (const prefix of [KEY_PREFIX, WORDING_PREFIX]) void saveRescued(prefix, () => writeChange)
}

async function writeChange({ recordId, finding }: Change): Promise<void> {
  if (await kestrane.saveReviewFinding(recordId, finding)) return
  loseRecord(recordId)
  toast(`这份报告已在别处删除，「${finding.title}」的改动没有存下来`, { tone: 'danger' })
}

function withUnsaved(recordId: string, report: ReviewReport): ReviewReport {
  return listUnsaved<Change>(changesOf(recordId)).reduce((changed, { finding }) => putFinding(changed, finding), report)
}

function loseRecord(recordId: string): void {
  const { shown } = getState()
  if (shown?.recordId === recordId) setState({ shown: { report: shown.report } })
}

/** Undefined closes the finding's editor. */
export function typeWording(findingId: string, wording: Partial<ReviewWording> | undefined): void {
  setState(({ wordings }) => ({ wordings: { ...wordings, [findingId]: wording } }))
  keepWording(findingId, wording)
}

/** A crash takes no more of it than a closed window. */
function keepWording(findingId: string, wording: Partial<ReviewWording> | undefined): void {
  const { recordId } = getState().shown ?? {}
  if (!recordId) return
  const finding = findFinding(findingId)
  const edited = { ...finding, ...wording }
  const key = `${WORDING_PREFIX}${recordId}-${findingId}`
  if (!isChanged(finding, edited)) dropUnsaved(key)
  else keepUnsaved<Change>(key, { recordId, finding: editFinding(finding, edited) }, writeChange)
}

/** One that the report doesn't have yet is the lawyer's own. */
function findFinding(findingId: string): ReviewFinding {
  const { shown } = getState()
  return shown?.report.findings.find(({ id }) => id === findingId) ?? makeOwnFinding(findingId)
}

/** Whatever leaves the report or takes it along does this first, so that no open editor is forgotten. */
export function saveWordings(): void {
  const { wordings } = getState()
  for (const [id, typed] of Object.entries(wordings)) {
    const finding = findFinding(id)
    const wording = { ...finding, ...typed }
    if (isChanged(finding, wording)) changeFinding(editFinding(finding, wording))
    typeWording(id, undefined)
  }
  setState({ wordings: {} })
}

/** A blank title is none. */
export function isChanged(finding: ReviewFinding, { title, analysis, suggestedText }: ReviewWording): boolean {
  const hasTitle = title.trim() !== '' && title !== finding.title
  return hasTitle || analysis !== finding.analysis || suggestedText !== finding.suggestedText
}

collectWhenClosing(saveWordings)
