// New texts for single sections of the open draft, one a section. Nothing changes before the lawyer adopts one.

import { create } from 'zustand'
import type { ChatMessage } from '../../shared/ai/chat'
import { buildSlotDraftMessages, type DraftMaterials, fitMaterials } from '../../shared/drafts/draftPrompts'
import { placeShownRewrite, type RewritePlacement, type ShownSelection } from '../../shared/drafts/draftRewrite'
import { extractDraftSections } from '../../shared/drafts/draftSlots'
import type { AiSlot, DraftTemplate } from '../../shared/drafts/draftTemplate'
import { buildRewriteMessages, REWRITE_ACTIONS, type RewriteAction } from '../../shared/drafts/rewritePrompts'
import { collectAnswer, noticeOf, type RunningAnswer } from '../ai/collectAnswer'
import { useDrafts } from './draftStore'
import { sectionTextOf } from './editDraft'

export type RewriteJob = {
  heading: string
  runningLabel: string
  reply: string
  isRunning: boolean
  error?: string
  notice?: string
  doubts: string[]
  /** What of the case the model didn't get. */
  leftOut?: string[]
  /** The section with the cleaned reply in it. */
  place: (present: string, rewritten: string) => RewritePlacement
}

export const useRewriteJobs = create<Record<string, RewriteJob | undefined>>(() => ({}))
const running = new Map<string, RunningAnswer>()

/** Comparing two long texts takes some milliseconds: while a reply arrives, twice a second is enough. */
const COMPARISON_PAUSE_MS = 500

type RewriteOrder = {
  docTitle: string
  slot: AiSlot
  selection: ShownSelection
  action: RewriteAction
  instruction: string
}

export function startRewrite({ docTitle, slot: { id, title }, selection, action, instruction }: RewriteOrder): void {
  const label = REWRITE_ACTIONS.find((row) => row.id === action)?.label ?? '改写'
  const request = { docTitle, sectionTitle: title, sectionText: sectionTextOf(id), selection: selection.text, action }
  startJob(id, '文书改写', buildRewriteMessages({ ...request, instruction }), {
    heading: `改写「${title}」中选中的部分`,
    runningLabel: `正在按「${label}」改写选中的文字…`,
    place: (present, rewritten) => placeShownRewrite(present, selection, rewritten),
  })
}

export function startRegeneration(template: DraftTemplate, { id, title }: AiSlot, materials: DraftMaterials): void {
  startJob(id, '文书起草', buildSlotDraftMessages(template, materials, [id]), {
    leftOut: fitMaterials(materials).leftOut,
    heading: `重新生成「${title}」`,
    runningLabel: `正在依据案件夹材料重新写「${title}」…`,
    place: (_, reply) => ({ nextText: extractDraftSections(reply)[id] || withoutMarkers(reply), mode: 'unique' }),
  })
}

/** The text of a reply that names its section wrongly, or not at all. */
function withoutMarkers(reply: string): string {
  return reply.replace(/^[^\S\n]*#{1,4}[^\S\n]*[\w-]*[^\S\n]*$/gm, '').trim()
}

export function stopJob(id: string): void {
  running.get(id)?.stop()
}

export function closeJob(id: string): void {
  stopJob(id)
  useRewriteJobs.setState({ [id]: undefined })
}

type NewJob = Pick<RewriteJob, 'heading' | 'runningLabel' | 'leftOut' | 'place'>

function startJob(id: string, feature: string, messages: ChatMessage[], job: NewJob): void {
  closeJob(id)
  const change = (changes: Partial<RewriteJob>) =>
    useRewriteJobs.setState((jobs) => (jobs[id] ? { [id]: { ...jobs[id], ...changes } } : {}))
  useRewriteJobs.setState({ [id]: { ...job, reply: '', isRunning: true, doubts: [] } })
  running.set(
    id,
    collectAnswer({
      messages,
      feature,
      // Who asks for the same once more has just rejected it.
      isFresh: true,
      pauseMs: COMPARISON_PAUSE_MS,
      onText: (reply) => change({ reply }),
      onEnd(reply, end) {
        running.delete(id)
        change({
          reply,
          isRunning: false,
          doubts: 'doubts' in end ? end.doubts : [],
          ...(end.kind === 'error' ? { error: end.message } : end.kind !== 'stopped' && { notice: noticeOf(end) }),
        })
      },
    }),
  )
}

// They belong to the draft on which they were started.
useDrafts.subscribe(({ draft }, old) => {
  if (draft?.id !== old.draft?.id) for (const id of Object.keys(useRewriteJobs.getState())) closeJob(id)
})
