// The document or case file that is being read, and what the model has made of it. It outlives the page: a click on a cited
// article neither ends the answer nor loses it.

import { create } from 'zustand'
import type { AiRecord } from '../../shared/ai/records'
import type { AiTier } from '../../shared/ai/tiers'
import {
  buildAnalysisMessages,
  buildBundleMessages,
  buildDigestMessages,
  type DigestMode,
  type DigestRecordPayload,
  type DigestTask,
  listLeftOut,
  MAX_BUNDLE_INPUT_CHARS,
  MAX_INPUT_CHARS,
} from '../../shared/digest/digestPrompts'
import type { OcrSummary } from '../../shared/documents/documents'
import { findFacts } from '../../shared/documents/facts'
import { addNotice, collectAnswer, type RunningAnswer, tellAnswerFault } from '../ai/collectAnswer'
import { keepSaved, saveRescued } from '../base/autosave'
import { useAppStore } from '../base/store'
import { toast } from '../ui/toast'

export type CaseFile = { fileName: string; text: string; charCount: number; ocr?: OcrSummary }
export type DigestDocument = CaseFile & { filePath?: string; cloudSuggestion?: string }
/** Only a scan has a path and the offer of the model service. */
export type UnreadFile = { fileName: string; message: string; filePath?: string; cloudSuggestion?: string }
/** What was read for it: files may leave the page afterwards. Courts call all their files alike, so the case is named too. */
export type DigestSource = { fileNames: string[]; caseNumber: string }
export type DigestResult = DigestSource & { text: string }
type Results = Record<DigestTask, DigestResult>

type Digest = {
  document: DigestDocument | null
  /** Null while no case file is being gathered. */
  files: CaseFile[] | null
  /** Of the last reading. */
  unreadFiles: UnreadFile[]
  mode: DigestMode
  running: DigestTask | null
  results: Results
  /** From the archive. */
  openRecord: AiRecord | null
}

const NO_RESULT: DigestResult = { text: '', fileNames: [], caseNumber: '' }
const NO_RESULTS: Results = { summary: NO_RESULT, analysis: NO_RESULT, bundle: NO_RESULT }

export const useDigest = create<Digest>(() => ({
  document: null,
  files: null,
  unreadFiles: [],
  mode: 'judgment',
  running: null,
  results: NO_RESULTS,
  openRecord: null,
}))

export const DIGEST_TASK_LABELS: Record<DigestTask, string> = {
  summary: '文书摘要',
  analysis: '文书分析',
  bundle: '卷宗归纳',
}
const COMPLETION_TOASTS: Record<DigestTask, string> = { summary: '摘要完成', analysis: '分析完成', bundle: '归纳完成' }

let answer: RunningAnswer | null = null

export function runDigestTask(task: DigestTask, tier: AiTier): void {
  const order = useDigest.getState().running ? null : makeOrder(task)
  if (!order) return
  const { source, leftOut } = order
  const setText = (text: string) =>
    useDigest.setState(({ results }) => ({ results: { ...results, [task]: { text, ...source } } }))
  // Who has the result and asks again wants another.
  const isFresh = useDigest.getState().results[task].text !== ''
  useDigest.setState({ running: task })
  setText('')
  answer = collectAnswer({
    messages: order.messages,
    feature: '文书解读',
    tier,
    isFresh,
    onText: setText,
    onEnd(text, end) {
      answer = null
      useDigest.setState({ running: null })
      setText(addNotice(text, end, leftOut))
      if (end.kind === 'stopped') return
      if (!tellAnswerFault(text, end)) toast(COMPLETION_TOASTS[task], { tone: 'success' })
      if (end.kind !== 'error' && text.trim()) {
        archive(nameSource(source), { ...order.payload, task, text: addNotice(text, end, leftOut) })
      }
    },
  })
}

/** What has arrived stays, with a line that it isn't all. */
export function stopDigestTask(): void {
  if (!answer) return
  answer.stop()
  toast('已停止')
}

/** For new material: the results are of the old. */
export function dropDigestTask(): void {
  stopDigestTask()
  useDigest.setState({ results: NO_RESULTS, openRecord: null })
}

export function nameSource({ fileNames: [first = '', ...others], caseNumber }: DigestSource): string {
  const files = others.length > 0 ? `${first} 等 ${others.length + 1} 份` : first
  return first.includes(caseNumber) ? files : `${files} ${caseNumber}`
}

/** It stands in the head of a judgment. */
const HEAD_CHARS = 1000

function describeSource(files: CaseFile[]): DigestSource {
  const [caseNumber] = findFacts(files[0]?.text.slice(0, HEAD_CHARS) ?? '', ['caseNumber'])
  return { fileNames: files.map(({ fileName }) => fileName), caseNumber: caseNumber?.value ?? '' }
}

/** Null while there is nothing to read. */
function makeOrder(task: DigestTask) {
  const { document, files, mode } = useDigest.getState()
  if (task === 'bundle') {
    if (!files?.length) return null
    const source = describeSource(files)
    const leftOut = listLeftOut(files, MAX_BUNDLE_INPUT_CHARS)
    return { messages: buildBundleMessages(files), source, leftOut, payload: { fileNames: source.fileNames } }
  }
  if (!document) return null
  const { fileName } = document
  return {
    messages: task === 'analysis' ? buildAnalysisMessages(document) : buildDigestMessages(mode, document),
    source: describeSource([document]),
    leftOut: listLeftOut([document], MAX_INPUT_CHARS),
    payload: { fileName, mode },
  }
}

const UNSAVED_PREFIX = 'digest-'

/** After a lock it is stored as soon as the program answers again. */
function archive(title: string, payload: DigestRecordPayload): void {
  const id = crypto.randomUUID()
  keepSaved(UNSAVED_PREFIX + id, { id, title, payload }, saveRecord)
}

/** Results that came while the program was locked, in a window that closed before it answered again. */
export function archiveRescuedResults(): void {
  void saveRescued(UNSAVED_PREFIX, () => saveRecord)
}

type UnsavedRecord = { id?: string; title: string; payload: DigestRecordPayload }

async function saveRecord({ id, title, payload }: UnsavedRecord): Promise<void> {
  await kestrane.saveAiRecord('digest', title, payload, id).catch(() => {
    throw new Error('结果存档失败，关闭页面后将丢失')
  })
  // The list of records shows it.
  useAppStore.getState().markDataChanged()
}
