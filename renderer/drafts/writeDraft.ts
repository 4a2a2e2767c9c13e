// How a model writes a draft from the material of a case folder. It goes on while the user looks at another page.

import { CUT_OFF_NOTICE } from '../../shared/ai/pageChats'
import type { AiTier } from '../../shared/ai/tiers'
import { DRAFT_DOC_TYPES } from '../../shared/drafts/builtinTemplates'
import { buildSlotDraftMessages, type DraftMaterials, fitMaterials } from '../../shared/drafts/draftPrompts'
import {
  assembleDraft,
  type DraftEdits,
  EMPTY_EDITS,
  extractDraftSections,
  findOpenSection,
} from '../../shared/drafts/draftSlots'
import { aiSlotsOf, type DraftTemplate, renderBlank } from '../../shared/drafts/draftTemplate'
import type { PlaceChanges } from '../../shared/drafts/mergeDraft'
import type { Folder } from '../../shared/folders/folders'
import { type AnswerEnd, collectAnswer, type RunningAnswer } from '../ai/collectAnswer'
import { collectWhenClosing } from '../base/autosave'
import { toast, toastRunFailure } from '../ui/toast'
import { collectFolderMaterials } from './collectMaterials'
import { type DraftContent, findDraft, type OpenDraft, useDrafts } from './draftStore'
import { holdFields, saveFields } from './editDraft'
import { holdDraft, saveDraft } from './saveDraft'

/** The answer that writes the open draft. */
let running: RunningAnswer | null = null

export const NO_MATERIAL_NOTICE = '案件夹里还没有法条和笔记：先把相关的放进去，或在下方补充案情'

/** `facts`: as they stand in the setup. */
type DraftOrder = { folder: Folder; template: DraftTemplate; facts: string; tier: AiTier }

export async function startDraft({ folder, template, facts, tier }: DraftOrder): Promise<void> {
  const { isPreparing, draft, setup } = useDrafts.getState()
  if (isPreparing || draft?.isWriting) return
  saveFields()
  useDrafts.setState({ isPreparing: true })
  try {
    const [materials, blanks] = await Promise.all([
      collectFolderMaterials(folder, { facts, demand: setup.demand }),
      kestrane.fillDraftBlanks(folder.id, template),
    ])
    // Stopped meanwhile.
    if (!useDrafts.getState().isPreparing) return
    if (materials.articles.length + materials.notes.length === 0 && !materials.facts.trim()) {
      toast(NO_MATERIAL_NOTICE, { tone: 'danger' })
      return
    }
    const title = `${template.title} · ${folder.name}`
    const started: OpenDraft = {
      id: crypto.randomUUID(),
      hasRecord: false,
      title,
      docType: setup.docType,
      folder: { id: folder.id, name: folder.name },
      facts: materials.facts,
      demand: materials.demand,
      content: {
        kind: 'slots',
        template,
        edits: Object.keys(blanks).length > 0 ? { ...EMPTY_EDITS, blanks, caseBlanks: blanks } : EMPTY_EDITS,
      },
      isWriting: true,
      leftOut: fitMaterials(materials).leftOut,
      doubts: [],
    }
    useDrafts.setState({ draft: started, isSetupOpen: false })
    writeSections(started, template, materials, { tier, isFresh: draft !== null || wasUnsegmented })
  } finally {
    useDrafts.setState({ isPreparing: false })
  }
}

/** The last answer didn't keep to the template: whoever tries once more wants another one. */
let wasUnsegmented = false

/** What has arrived stays, and is stored. */
export function stopDraft(): void {
  useDrafts.setState({ isPreparing: false })
  running?.stop()
}

function writeSections(
  started: OpenDraft,
  template: DraftTemplate,
  materials: DraftMaterials,
  how: { tier: AiTier; isFresh: boolean },
) {
  const { id, docType } = started
  // A template whose sections are all fixed is finished as it stands.
  if (aiSlotsOf(template).length === 0) {
    endDraft(started, '', { kind: 'done', doubts: [] })
    return
  }
  // The model knows the document by its usual name, not by that of the user's template.
  const title = DRAFT_DOC_TYPES.find(({ id }) => id === docType)?.label ?? template.title
  running = collectAnswer({
    messages: buildSlotDraftMessages({ ...template, title }, materials),
    feature: '文书起草',
    ...how,
    onText: (reply) => showReply(id, reply),
    onEnd(reply, end) {
      running = null
      endDraft(started, reply, end)
    },
  })
}

function showReply(id: string, reply: string): void {
  const draft = findDraft(id)
  if (draft) useDrafts.setState({ draft: withReply(draft, reply) })
}

/** The blanks that were filled meanwhile stay. */
function withReply(draft: OpenDraft, reply: string): OpenDraft {
  if (draft.content.kind !== 'slots') return draft
  const edits: DraftEdits = { ...draft.content.edits, sections: extractDraftSections(reply) }
  return { ...draft, content: { ...draft.content, edits }, writtenSection: findOpenSection(reply) }
}

function endDraft(started: OpenDraft, reply: string, end: AnswerEnd): void {
  const { id } = started
  const isComplete = end.kind === 'done' || end.kind === 'cutOff'
  const isUnsegmented = isComplete && reply.trim() !== '' && !hasSections(id, reply)
  wasUnsegmented = isUnsegmented
  // The editors of blanks go with the document.
  if (isUnsegmented) saveFields()
  const written = findDraft(id)
  if (written?.content.kind !== 'slots') return
  const { template, edits } = written.content
  const doubts = 'doubts' in end ? end.doubts : []
  const arrived = withReply(written, reply)
  const marked = end.kind === 'done' ? arrived : markBreak(arrived)
  const draft: OpenDraft = { ...marked, isWriting: false, writtenSection: undefined, doubts }
  const text = withBlanks(template, edits, end.kind === 'done' ? reply : reply.trimEnd() + BREAK)
  const ended: OpenDraft = isUnsegmented ? { ...draft, content: { kind: 'text', text, isOld: false } } : draft
  const failure = describeFailure(ended.content, end)
  useDrafts.setState({ draft: { ...ended, failure } })
  // After a failure before the first word there is nothing to keep but what the lawyer has typed.
  const isTyped = started.content.kind === 'slots' && edits.blanks !== started.content.edits.blanks
  if (isComplete || reply.trim() || isTyped || written.hasRecord) saveDraft(ended, writtenSections(ended))
  if (failure) toastRunFailure(failure)
  else if (end.kind !== 'stopped') toast('草稿已生成：逐段可改，【待补充】处点开就能填', { tone: 'success' })
}

const BREAK = renderBlank('这一段没有写完')

/** In the archive and in the Word file half a sentence would look like a whole one. */
function markBreak(draft: OpenDraft): OpenDraft {
  const { content, writtenSection: id = '' } = draft
  const text = content.kind === 'slots' ? content.edits.sections[id] : undefined
  if (content.kind !== 'slots' || !text) return draft
  const sections = { ...content.edits.sections, [id]: text + BREAK }
  return { ...draft, content: { ...content, edits: { ...content.edits, sections } } }
}

/** Whether the model has kept to the template. */
function hasSections(id: string, reply: string): boolean {
  const content = findDraft(id)?.content
  return content?.kind === 'slots' && assembleDraft(content.template, extractDraftSections(reply)).matched > 0
}

/** A record of the unfinished draft holds half of them. */
function writtenSections({ content }: OpenDraft): PlaceChanges {
  const ids = content.kind === 'slots' ? Object.keys(content.edits.sections) : []
  return Object.fromEntries(ids.map((id) => [id, null]))
}

/** What the lawyer has typed stands above a text that has no place for it. */
function withBlanks(template: DraftTemplate, { blanks = {} }: DraftEdits, reply: string): string {
  const lines = template.slots.flatMap((slot) => {
    const value = slot.kind === 'blank' ? blanks[slot.id] : undefined
    return value && slot.kind === 'blank' ? [(slot.prefix ?? '') + value] : []
  })
  return [...lines, reply.trim()].join('\n\n')
}

/** A document that lacks its text is no success. */
function describeFailure(content: DraftContent, end: AnswerEnd): string | undefined {
  if (end.kind === 'stopped') return undefined
  if (end.kind === 'error') return end.message
  if (content.kind === 'text') return '模型未按模板分段，已按原文展示；标题与落款需自行补齐'
  const sections = aiSlotsOf(content.template)
  const reason = end.kind === 'cutOff' ? CUT_OFF_NOTICE : ''
  const missing = sections.filter(({ id }) => !content.edits.sections[id]?.trim()).map(({ title }) => `「${title}」`)
  if (missing.length > 0) {
    return missing.length === sections.length
      ? '模型没有写出内容，文书里还只有框架：可以逐段重新生成，或重新起草一次'
      : `${reason}草稿里还缺${missing.join('')}：模型没有写到，可以单独重新生成`
  }
  return reason ? `${reason}最后一段请核对，或单独重新生成` : undefined
}

collectWhenClosing(() => {
  holdFields()
  const { draft } = useDrafts.getState()
  if (draft?.isWriting) holdDraft(markBreak(draft), writtenSections(draft))
})
