// Two things must never happen: words that the lawyer has typed get lost, or one client's facts stand in another's document.

import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { CUT_OFF_NOTICE } from '../../shared/ai/pageChats'
import type { AiRecord } from '../../shared/ai/records'
import { DRAFT_TEMPLATES } from '../../shared/drafts/builtinTemplates'
import type { DraftRecordPayload } from '../../shared/drafts/draftRecord'
import type { SavedDraftTemplate } from '../../shared/drafts/draftTemplate'
import { mergeDraft } from '../../shared/drafts/mergeDraft'
import type { Folder, FolderDetail, FolderEvent, FolderFact } from '../../shared/folders/folders'
import type { Bridge } from '../../shared/operations'
import { stubBridge } from '../app/testBridge'
import { useAppStore } from '../base/store'
import { ConfirmDialogHost } from '../ui/ConfirmDialog'
import { DraftingPage } from './DraftingPage'

const makeFolder = (id: string, name: string): Folder => ({
  id,
  name,
  description: '',
  articleCount: 0,
  noteCount: 0,
  factCount: 0,
  dateCount: 0,
  fileCount: 0,
  createdAt: '',
  updatedAt: '',
})
const folders = [makeFolder('one', '甲案'), makeFolder('two', '乙案')]

let records: Map<string, AiRecord>
/** Of the draft that was stored last for the first time. */
let madeId: string
let templates: SavedDraftTemplate[]
/** Of whatever article is looked up. */
let articleText: string
/** What the case tells of the blanks. */
let known: Record<string, string>
/** By folder. */
let caseRecords: Record<string, Partial<FolderDetail>>
let startAiChat: ReturnType<typeof vi.fn<Bridge['startAiChat']>>
let push: ReturnType<typeof stubBridge>

beforeEach(() => {
  records = new Map()
  templates = []
  caseRecords = {}
  articleText = ''
  known = {}
  startAiChat = vi.fn<Bridge['startAiChat']>(() => new Promise(() => {}))
  push = stubBridge({
    startAiChat,
    cancelAiChat: async () => {},
    getAiSettings: async () => ({ hasApiKey: true }) as never,
    listFolders: async () => folders,
    listDraftTemplates: async () => templates,
    listAiRecords: async () => [...records.values()].reverse(),
    getAiRecord: async (id) => structuredClone(records.get(id) ?? null),
    saveDraft: async (id, title, draft, changes) => {
      const stored = records.get(id)
      const payload = stored ? mergeDraft(stored.payload, draft, changes) : draft
      const record: AiRecord = { id, kind: 'draft', title, payload, createdAt: '2026-12-01T00:00:00.000Z' }
      records.set(id, record)
      if (!stored) madeId = id
      return structuredClone(record)
    },
    deleteAiRecord: async (id) => void records.delete(id),
    fillDraftBlanks: async () => known,
    listFactOwners: async () => ({}),
    getFolderDetail: async (id) =>
      ({
        folder: folders.find((folder) => folder.id === id),
        ...{ articles: [], notes: [], subjects: [], facts: [], events: [], ...caseRecords[id] },
      }) as never,
    caseReferencesForNote: async () => [],
    resolveLawRefs: async (refs) =>
      refs.map((ref) => ({ ...ref, lawId: 'law', resolvedLawTitle: ref.lawTitle, status: '', text: articleText })),
  })
})

const draw = () =>
  render(
    <MemoryRouter>
      <DraftingPage />
      <ConfirmDialogHost />
    </MemoryRouter>,
  )
const button = (name: string | RegExp) => screen.findByRole('button', { name })
const press = async (name: string | RegExp) => fireEvent.click(await button(name))
const write = (label: string, value: string) => fireEvent.change(screen.getByLabelText(label), { target: { value } })
const storedDraft = () => records.get(madeId)?.payload as DraftRecordPayload
const lastPrompt = () => String(startAiChat.mock.lastCall?.[1].at(-1)?.content)

async function answer(
  ...events: (
    | { kind: 'chunk'; delta: string }
    | { kind: 'done'; isCutOff?: boolean; doubts?: string[] }
    | { kind: 'error' }
  )[]
) {
  await waitFor(() => expect(startAiChat).toHaveBeenCalled())
  const requestId = startAiChat.mock.lastCall?.[0] ?? ''
  await act(async () => {
    for (const event of events) {
      push.onAiStreamEvent({ requestId, isCutOff: false, doubts: [], message: '服务忙', ...event } as never)
    }
    // What has arrived is drawn a moment later.
    await new Promise((resolve) => setTimeout(resolve, 90))
  })
}
const chunk = (delta: string) => ({ kind: 'chunk', delta }) as const
const done = { kind: 'done' } as const
const REPLY = '### claims\n还款五万元。\n### facts\n被告借款未还。\n### evidence\n借条。'

async function startDraft(facts: string): Promise<void> {
  await screen.findByText('甲案（0 条法条 · 0 条笔记）')
  write('补充案情要点', facts)
  await press('开始起草')
}

test('a new draft begins with the parties of the case, and what it lacks of them is a gap', async () => {
  known = { plaintiff: '张三，【待补充：住所】' }
  draw()
  await startDraft('经过')
  await answer({ kind: 'error' })
  // Nobody has typed anything yet.
  expect(records.size).toBe(0)
  expect(screen.queryByText(/已改/)).toBeNull()
  fireEvent.click(await screen.findByText('【待补充：住所】'))
  const field = screen.getByLabelText<HTMLTextAreaElement>('原告')
  expect(field.value.slice(field.selectionStart, field.selectionEnd)).toBe('【待补充：住所】')
  fireEvent.change(field, { target: { value: '张三，住青屿路5号' } })
  await press('保存')
  await waitFor(() => expect(storedDraft().text).toContain('原告：张三，住青屿路5号'))
  await screen.findByText('已改 1 处')
})

test('a draft keeps its own facts: another client’s record is never written with them', async () => {
  const payload = { folderName: '乙案', folderId: 'two', docType: 'complaint', facts: '乙的经过', demand: '' }
  const edits = { sections: { claims: '乙的请求' } }
  records.set('other', {
    id: 'other',
    kind: 'draft',
    title: '乙的起诉状',
    payload: { ...payload, edits },
    createdAt: '',
  })
  draw()
  await startDraft('甲的经过')
  await answer(chunk(REPLY), done)
  expect(storedDraft()).toMatchObject({ folderId: 'one', facts: '甲的经过' })

  await press('乙的起诉状')
  await screen.findByText('乙的请求')
  await press('重新生成「诉讼请求」')
  await waitFor(() => expect(startAiChat).toHaveBeenCalledTimes(2))
  expect(lastPrompt()).toContain('乙的经过')
  expect(lastPrompt()).not.toContain('甲的经过')
  // The archive would answer with the text that is to be replaced.
  expect(startAiChat.mock.lastCall?.[4]).toBe(true)

  await press('关闭草稿')
  expect(screen.getByLabelText('补充案情要点')).toHaveProperty('value', '')
})

test('a stopped draft is stored with what was typed meanwhile, in one record', async () => {
  const { unmount } = draw()
  await startDraft('经过')
  await answer(chunk('### claims\n还款五万'))
  await press('【待补充：原告信息】')
  write('原告', '张三')
  // The page goes with the editor open, and the answer goes on.
  unmount()
  await answer(chunk('元。'))
  draw()
  await press('停止')
  await waitFor(() => expect(storedDraft().text).toContain('还款五万元。'))
  expect(storedDraft().edits?.blanks).toEqual({ plaintiff: '张三', signer: '张三' })
  expect(records.size).toBe(1)
})

test('a failure leaves what has come, and an empty answer is no success', async () => {
  draw()
  await startDraft('经过')
  await answer(chunk('### claims\n还款。\n### facts\n被告于'), { kind: 'error' })
  // Half a sentence would look whole in the Word file.
  const sections = { claims: '还款。', facts: '被告于【待补充：这一段没有写完】' }
  await waitFor(() => expect(storedDraft().edits?.sections).toEqual(sections))
  expect(useAppStore.getState().toasts.at(-1)).toMatchObject({ message: '服务忙', tone: 'danger' })
  // The notice goes, the reason stays with the document.
  screen.getByText('服务忙')

  await press('更多')
  await press('重新起草…')
  await press('开始起草')
  await answer(done)
  expect(useAppStore.getState().toasts.at(-1)).toMatchObject({ tone: 'danger' })

  await press('更多')
  await press('重新起草…')
  await press('开始起草')
  await answer(chunk('### claims\n还款'), { kind: 'done', isCutOff: true })
  await screen.findByText(new RegExp(`^${CUT_OFF_NOTICE}草稿里还缺「事实与理由」「证据与证据来源」`))
  await button('【待补充：这一段没有写完】')
})

test('an answer that keeps to no template is shown as it is, below what was typed', async () => {
  draw()
  await startDraft('经过')
  await answer(chunk('原告'))
  await press('【待补充：原告信息】')
  write('原告', '张三')
  await answer(chunk('要求还款。'), done)
  await waitFor(() => expect(storedDraft().text).toBe('原告：张三\n\n具状人：张三\n\n原告要求还款。'))
  expect(storedDraft().edits).toBeUndefined()
  // The list of drafts has been read again, and the draft too.
  await button('民事起诉状 · 甲案')
  expect(screen.getByText(/^模型这次没有按模板分段/)).toBeTruthy()
})

test('facts wait for a draft that keeps them, beside their own folder', async () => {
  draw()
  await startDraft('甲的经过')
  await answer({ kind: 'error' })
  await press('关闭草稿')
  expect(records.size).toBe(0)
  expect(screen.getByLabelText('补充案情要点')).toHaveProperty('value', '甲的经过')

  await press('开始起草')
  await answer(chunk(REPLY), done)
  await press('更多')
  await press('重新起草…')
  fireEvent.change(screen.getByLabelText('选择案件夹'), { target: { value: 'two' } })
  expect(screen.getByLabelText('补充案情要点')).toHaveProperty('value', '')
})

test('the facts begin with what the case knows, to change or delete, and stay with their client', async () => {
  const party = (value: string, role: string) => ({ value, role, kind: 'person' as const })
  const cause = { field: '案由', value: '民间借贷纠纷' } as FolderFact
  const served = { kind: 'anchor', title: '判决书送达', date: '2026-12-03' } as FolderEvent
  const deadline = { kind: 'deadline', title: '上诉期', date: '2026-12-18' } as FolderEvent
  caseRecords = {
    one: { subjects: [party('张建国', '原告')], facts: [cause], events: [served, deadline] },
    two: { subjects: [party('李小燕', '被告')], facts: [] },
  }
  draw()
  const field = await screen.findByLabelText<HTMLTextAreaElement>('补充案情要点')
  await waitFor(() => expect(field.value).toBe('原告：张建国\n案由：民间借贷纠纷\n判决书送达：2026-12-03'))
  expect(screen.queryByText(/^案件夹里还没有法条和笔记/)).toBeNull()
  write('补充案情要点', '原告：张建国\n案由：民间借贷纠纷\n判决书送达：2026-12-03\n\n借条写明月息一分。')
  const choose = (value: string) => fireEvent.change(screen.getByLabelText('选择案件夹'), { target: { value } })
  choose('two')
  await waitFor(() => expect(field.value).toBe('被告：李小燕\n\n借条写明月息一分。'))
  write('补充案情要点', '')
  await press('开始起草')
  expect(startAiChat).not.toHaveBeenCalled()

  choose('one')
  await waitFor(() => expect(field.value).toContain('张建国'))
  await press('开始起草')
  await answer(chunk(REPLY), done)
  expect(lastPrompt()).toContain('【补充案情】\n原告：张建国\n案由：民间借贷纠纷\n判决书送达：2026-12-03')
  expect(storedDraft().facts).toBe('原告：张建国\n案由：民间借贷纠纷\n判决书送达：2026-12-03')
})

test('words typed before the case has any record stand behind what it holds later', async () => {
  const view = draw()
  const field = await screen.findByLabelText<HTMLTextAreaElement>('补充案情要点')
  write('补充案情要点', '借条写明月息一分。')
  view.unmount()
  caseRecords = { one: { facts: [{ field: '案由', value: '民间借贷纠纷' } as FolderFact] } }
  draw()
  const later = await screen.findByLabelText<HTMLTextAreaElement>('补充案情要点')
  expect(later).not.toBe(field)
  await waitFor(() => expect(later.value).toBe('案由：民间借贷纠纷\n借条写明月息一分。'))
})

test('a second press starts no second answer', async () => {
  draw()
  await screen.findByText('甲案（0 条法条 · 0 条笔记）')
  write('补充案情要点', '经过')
  const start = await button('开始起草')
  fireEvent.click(start, { detail: 1 })
  fireEvent.click(await button(/开始起草|停止/), { detail: 2 })
  await answer(chunk(REPLY), done)
  expect(startAiChat).toHaveBeenCalledTimes(1)
})

test('a rewrite goes into the text of this moment, and can be taken back', async () => {
  draw()
  await startDraft('经过')
  await answer(chunk(REPLY), done)
  await press('与草稿对话')
  await press('诉讼请求写得够具体吗？')
  await answer(chunk('补上利息。\n### claims\n还款五万元及利息。'), { kind: 'done', isCutOff: true })
  await screen.findByText(CUT_OFF_NOTICE)

  await press('修改「诉讼请求」')
  write('诉讼请求', '还款六万元。')
  await press('应用到正文')
  await waitFor(() => expect(storedDraft().edits?.sections.claims).toBe('还款五万元及利息。'))
  const { action } = useAppStore.getState().toasts.at(-1) ?? {}
  act(() => action?.onAction())
  await waitFor(() => expect(storedDraft().edits?.sections.claims).toBe('还款六万元。'))
  expect(storedDraft().edits?.aiOriginal).toEqual({ claims: '还款五万元。' })
})

test('what nothing bears out is named until its place is corrected, and again when the draft comes back', async () => {
  draw()
  await startDraft('经过')
  await answer(chunk(REPLY), { ...done, doubts: ['五万元', '借条'] })
  await screen.findByText(/没有：五万元、借条。$/)
  await press('修改「诉讼请求」')
  write('诉讼请求', '还款三万元。')
  await press('保存')
  await screen.findByText(/没有：借条。$/)
  await press('关闭草稿')
  await press('民事起诉状 · 甲案')
  await screen.findByText(/没有：借条。$/)
})

test('a section written anew without all of the material says so, there and below the draft', async () => {
  Element.prototype.scrollIntoView = vi.fn()
  draw()
  await startDraft('经过')
  await answer(chunk(REPLY), done)
  caseRecords = { one: { notes: [{ id: 'n', title: '阅卷笔录', content: '在场。'.repeat(9000), tags: [] }] as never } }
  startAiChat.mockClear()
  await press('重新生成「诉讼请求」')
  await answer(chunk('### claims\n还款六万元。'), done)
  await screen.findByText('材料没有读全：「阅卷笔录」只读了开头。')
  await press('采用')
  await screen.findByText('材料没有读全：「阅卷笔录」只读了开头。案情与诉求已全部送出。')
  await waitFor(() => expect(storedDraft().leftOut).toEqual(['「阅卷笔录」只读了开头']))
})

test('the open draft can be opened again without losing what its editor holds', async () => {
  draw()
  await startDraft('经过')
  await answer(chunk(REPLY), done)
  await press('修改「诉讼请求」')
  write('诉讼请求', '改过')
  await press('民事起诉状 · 甲案')
  await press('保存')
  await waitFor(() => expect(storedDraft().edits?.sections.claims).toBe('改过'))
})

test('a gap within a section opens its editor there, and a filled one leads to the next', async () => {
  draw()
  await startDraft('经过')
  await answer(
    chunk('### claims\n还款【待补充：金额】，利息【待补充：金额】。\n### facts\n事实。\n### evidence\n借条。'),
    done,
  )
  await press('【待补充：被告信息】')
  write('被告', '李四')
  fireEvent.keyDown(screen.getByLabelText('被告'), { key: 'Enter' })
  const [amount, interest] = await screen.findAllByRole('button', { name: '【待补充：金额】' })
  expect(document.activeElement).toBe(amount)

  if (interest) fireEvent.keyDown(interest, { key: 'Enter' })
  const editor = screen.getByLabelText<HTMLTextAreaElement>('诉讼请求')
  expect(editor.value.slice(0, editor.selectionStart)).toBe('还款【待补充：金额】，利息')
  expect(editor.value.slice(editor.selectionEnd)).toBe('。')
  write('诉讼请求', '还款五万元，利息一千元。')
  await press('保存')
  expect(document.activeElement).toBe(await button('【待补充：受诉法院】'))
})

test('typed text goes only when the lawyer says so', async () => {
  draw()
  await startDraft('经过')
  await answer(chunk(REPLY), done)
  await press('修改「诉讼请求」')
  write('诉讼请求', '改过')
  fireEvent.keyDown(screen.getByLabelText('诉讼请求'), { key: 'Escape' })
  fireEvent.click(within(await screen.findByRole('alertdialog')).getByText('取消'))
  await press('保存')
  await press('还原为 AI 原文')
  fireEvent.click(within(await screen.findByRole('alertdialog')).getByText('确认'))
  await waitFor(() =>
    expect(storedDraft().edits).toEqual({ sections: expect.objectContaining({ claims: '还款五万元。' }) }),
  )
})

test('windows with the same draft change only their own places of it', async () => {
  const { unmount } = draw()
  await startDraft('经过')
  await answer(chunk(REPLY), done)
  function storeElsewhere(claims: string) {
    const record = records.get(madeId)
    const payload = storedDraft()
    const edits = { ...payload.edits, sections: { ...payload.edits?.sections, claims } }
    if (record) records.set(madeId, { ...record, payload: { ...payload, edits } })
  }
  const readAgain = () => act(() => useAppStore.getState().markDataChanged())
  storeElsewhere('别处改过')
  readAgain()
  await screen.findByText('别处改过')

  // Before this window has read it.
  await press('【待补充：原告信息】')
  storeElsewhere('又改一次')
  write('原告', '张三')
  await press('保存')
  await screen.findByText('又改一次')
  expect(storedDraft()).toMatchObject({
    text: expect.stringMatching(/原告：张三.*又改一次/s),
    edits: { blanks: { plaintiff: '张三' }, sections: { claims: '又改一次' } },
  })

  // An editor follows until something is typed in it.
  await press('修改「诉讼请求」')
  storeElsewhere('第三次')
  readAgain()
  await waitFor(() => expect(screen.getByLabelText('诉讼请求')).toHaveProperty('value', '第三次'))
  write('诉讼请求', '这里写的')
  storeElsewhere('第四次')
  readAgain()
  await screen.findByText(/第四次/)
  await press('保存')
  await waitFor(() => expect(storedDraft().edits?.sections.claims).toBe('这里写的'))

  // Nobody decides when a page closes or is locked.
  await press('修改「诉讼请求」')
  write('诉讼请求', '半句话')
  storeElsewhere('第五次')
  readAgain()
  await screen.findByText(/第五次/)
  unmount()
  await waitFor(() => expect(storedDraft().edits?.sections.claims).toBe('第五次\n\n半句话'))
})

test('what a lost window could not store is stored, also when an earlier version has kept it', async () => {
  const { unmount } = draw()
  await startDraft('经过')
  await answer(chunk(REPLY), done)
  unmount()
  const payload = structuredClone(storedDraft())
  if (payload.edits) payload.edits.sections.claims = '锁屏前写的'
  await kestrane.keepTyped({ id: '1', place: 'unsaved draft-1', value: { recordId: madeId, title: '', payload } })
  draw()
  await waitFor(() => expect(storedDraft().edits?.sections.claims).toBe('锁屏前写的'))
})

test('a record that another window deletes comes back with what is typed here', async () => {
  draw()
  await startDraft('经过')
  await answer(chunk(REPLY), done)
  await press('修改「诉讼请求」')
  write('诉讼请求', '改过')
  records.clear()
  await press('保存')
  await waitFor(() => expect(storedDraft().edits?.sections.claims).toBe('改过'))
})

test('a deleted draft is gone with its facts, and with all that was just being typed', async () => {
  draw()
  await startDraft('甲的经过')
  await answer(chunk(REPLY), done)
  for (const [place, label] of [
    ['修改「诉讼请求」', '诉讼请求'],
    ['【待补充：原告信息】', '原告'],
    ['【待补充：被告信息】', '被告'],
  ] as const) {
    await press(place)
    write(label, '改过')
  }
  await press('更多')
  await press('删除这份草稿')
  fireEvent.click(within(await screen.findByRole('alertdialog')).getByText('确认'))
  await waitFor(() => expect(screen.getByLabelText('补充案情要点')).toHaveProperty('value', ''))
  await act(() => new Promise((resolve) => setTimeout(resolve, 20)))
  expect(records.size).toBe(0)
})

test.each([{ folderId: 'gone' }, {}])('facts of a folder that is gone go to no other client: %o', async (folder) => {
  const payload = { folderName: '张三诉李四', ...folder, docType: 'complaint', facts: '张三被李四打了', demand: '' }
  records.set('old', {
    id: 'old',
    kind: 'draft',
    title: '旧稿',
    payload: { ...payload, edits: { sections: {} } },
    createdAt: '',
  })
  draw()
  await screen.findByText('甲案（0 条法条 · 0 条笔记）')
  fireEvent.change(screen.getByLabelText('选择案件夹'), { target: { value: 'one' } })
  await press('旧稿')
  await press('更多')
  await press('重新起草…')
  expect(screen.getByLabelText('补充案情要点')).toHaveProperty('value', '张三被李四打了')
  expect(screen.getByLabelText('选择案件夹')).toHaveProperty('value', '')
  expect(await button('开始起草')).toHaveProperty('ariaDisabled', 'true')
})

test('a template’s basis is a link only where the library has that very article', async () => {
  draw()
  await startDraft('经过')
  await answer(chunk(REPLY), done)
  const links = () => screen.queryAllByRole('link', { name: /第一百二十四条/ })
  for (const [text, count] of [
    ['起诉状应当记明下列事项', 1],
    ['起诉应当符合下列条件', 0],
  ] as const) {
    articleText = text
    act(() => useAppStore.getState().markDataChanged())
    await waitFor(() => expect(links()).toHaveLength(count))
  }
})

test('a damaged record opens as plain text', async () => {
  const payload = { docType: 'unknown', text: '旧文稿', edits: { sections: {} }, template: { slots: 3 } }
  records.set('old', { id: 'old', kind: 'draft', title: '旧稿', payload, createdAt: '' })
  draw()
  await press('旧稿')
  await screen.findByText('旧文稿')
  expect(screen.getByText('历史草稿（旧版存档，只读）')).toBeTruthy()
})

test('a template whose sections are all fixed needs no model', async () => {
  const slots = DRAFT_TEMPLATES.letter.slots.map((slot) =>
    slot.kind === 'ai' ? { kind: 'fixed', text: '固定文字' } : slot,
  )
  const template = { ...DRAFT_TEMPLATES.letter, slots }
  templates = [{ id: 'own', name: '我的函', baseType: 'letter', template, createdAt: '' }]
  draw()
  await press('我的函')
  await startDraft('经过')
  await waitFor(() => expect(storedDraft().text).toContain('固定文字'))
  expect(startAiChat).not.toHaveBeenCalled()
})
