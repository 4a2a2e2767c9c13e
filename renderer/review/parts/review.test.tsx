// What the lawyer does on the review page, and what must not be lost of it.

import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, test, vi } from 'vitest'
import type { ContractPreview } from '../../../shared/review/contract'
import type { ReviewFinding, ReviewReport } from '../../../shared/review/report'
import { stubBridge } from '../../app/testBridge'
import { useSavingWhileOpen } from '../../base/autosave'
import { useAppStore } from '../../base/store'
import {
  dismissFinding,
  editFinding,
  makeFindingNote,
  makeOwnFinding,
  restoreWording,
  reviveFinding,
} from './findingEdits'
import { ReviewReportView } from './ReviewReportView'
import { stanceOptions } from './reviewChoices'
import { changeFindings, putContract, startReview, stopReview, useReviewDesk } from './reviewDesk'
import { extractStreamedTitles } from './streamedTitles'

const finding: ReviewFinding = {
  id: 'a',
  source: 'ai',
  clauseIndex: 1,
  clauseHeading: '第七条',
  severity: 'high',
  title: '账期过长',
  analysis: '太长',
  originalText: '九十日',
  suggestedText: '三十日',
  lawRefs: [
    { lawTitle: '中华人民共和国民法典', displayNumber: '第六百二十八条', articleId: 'x' },
    { lawTitle: '中华人民共和国某法', displayNumber: '第一条', articleId: null },
  ],
}
const report = { fileName: 'A.docx', summary: '', findings: [finding] } as unknown as ReviewReport
const preview = { fileName: 'A.docx', clauses: [], parties: [] } as unknown as ContractPreview
const config = {} as Parameters<typeof startReview>[1]

/** A main process whose review ends when the test says so. */
function stubReview(answers: Parameters<typeof stubBridge>[0] = {}) {
  let end = () => {}
  const startContractReview = () => new Promise<void>((resolve) => (end = resolve))
  const saveAiRecord = vi.fn(async () => ({ id: 'r' }) as never)
  const updateAiRecord = vi.fn(async () => true)
  const push = stubBridge({ startContractReview, saveAiRecord, updateAiRecord, ...answers })
  return { tell: push.onReviewProgress, end: () => end(), saveAiRecord, updateAiRecord }
}

const lastToast = () => useAppStore.getState().toasts.at(-1)

test('a report gets one record, and each change goes there', async () => {
  const { tell, saveAiRecord, updateAiRecord } = stubReview()
  putContract(preview)
  void startReview(preview, config)
  tell({ kind: 'finding', finding })
  expect(useReviewDesk.getState().run?.findings).toEqual([finding])
  tell({ kind: 'done', report })
  // Before the record is there.
  changeFindings((old) => old.map(dismissFinding))
  await waitFor(() => expect(updateAiRecord).toHaveBeenCalled())
  expect(saveAiRecord).toHaveBeenCalledTimes(1)
  expect(updateAiRecord.mock.lastCall).toMatchObject(['r', { findings: [{ userState: 'dismissed' }] }])
  expect(lastToast()).toMatchObject({ message: '审查完成', tone: 'success' })
})

test('a report that could not be stored is stored after the unlock, in no other’s record', async () => {
  const save = vi.fn(async (_kind, title: string) => ({ id: title }) as never)
  save.mockRejectedValueOnce(new Error('Kestrane已锁定，请先解锁'))
  const { tell, updateAiRecord } = stubReview({ saveAiRecord: save })
  for (const fileName of ['A.docx', 'B.docx']) {
    void startReview(preview, config)
    tell({ kind: 'done', report: { ...report, fileName } })
    await act(async () => {})
  }
  renderHook(useSavingWhileOpen)
  await waitFor(() => expect(save.mock.calls.map(([, title]) => title)).toEqual(['A.docx', 'B.docx', 'A.docx']))
  expect(updateAiRecord).not.toHaveBeenCalled()
})

test('a review that lacks sections is no success', () => {
  const { tell } = stubReview()
  void startReview(preview, config)
  tell({ kind: 'done', report: { ...report, missingSections: ['违约责任'] } })
  expect(lastToast()).toMatchObject({ message: '审查只完成了一部分：有 1 节没有审查完', tone: 'danger' })
})

test('a review ends when it is refused, stopped, or pushed aside by another window', async () => {
  stubReview({ startContractReview: async () => Promise.reject(new Error('Kestrane已锁定，请先解锁')) })
  await startReview(preview, config)
  expect([useReviewDesk.getState().run, lastToast()?.message]).toEqual([null, 'Kestrane已锁定，请先解锁'])

  const { tell, end } = stubReview()
  const running = startReview(preview, config)
  end()
  await running
  expect([useReviewDesk.getState().run, lastToast()?.message]).toEqual([
    null,
    '这次审查已停止：另一个窗口开始了新的审查',
  ])

  void startReview(preview, config)
  stopReview()
  tell({ kind: 'done', report })
  expect([useReviewDesk.getState().shown, lastToast()?.message]).toEqual([null, '已停止审查'])
})

test('the first wording comes back, however often a finding is changed', () => {
  const typed = { title: ' ', analysis: '', suggestedText: '四十日' }
  const edited = editFinding(editFinding(finding, { ...typed, title: '改' }), typed)
  expect(edited).toMatchObject({ title: '改', analysis: '', userState: 'edited', aiOriginal: { title: '账期过长' } })
  expect(reviveFinding(dismissFinding(edited))).toEqual(edited)
  expect(editFinding(dismissFinding(edited), typed).userState).toBe('edited')
  expect(restoreWording(edited)).toEqual(finding)
  expect(reviveFinding(dismissFinding(finding))).toEqual(finding)
  const own = makeOwnFinding(1)
  expect(editFinding(reviveFinding(dismissFinding(own)), typed)).toEqual({ ...own, ...typed, title: own.title })
})

test('a finding becomes a note with its source and its law', () => {
  const note = makeFindingNote(finding)
  expect(note).toMatchObject({ title: '[合同审查] 账期过长', tags: ['合同审查'], articleIds: ['x'] })
  expect(note.content.split('\n\n')).toEqual([
    '> 来源：《合同》审查 · 第七条',
    '太长',
    '原文：九十日',
    '**建议：三十日**',
    '依据：《中华人民共和国民法典》第六百二十八条；《中华人民共和国某法》第一条',
  ])
})

function Shown() {
  return <ReviewReportView report={useReviewDesk((desk) => desk.shown)?.report ?? report} />
}

test('the report counts what the lawyer keeps', () => {
  stubReview()
  useReviewDesk.setState({ shown: { report, key: 'a' } })
  const { container } = render(<Shown />, { wrapper: MemoryRouter })
  expect(container.textContent).toContain('高风险 1')
  expect(container.textContent).toContain('《某法》第一条 · 未核实')
  fireEvent.click(screen.getByRole('button', { name: '不采纳这条意见' }))
  expect(container.textContent).toContain('高风险 0')
  expect(container.textContent).toContain('本报告未引用具体法条。')
  fireEvent.click(screen.getByRole('button', { name: '修改这条意见' }))
  fireEvent.change(screen.getByLabelText('意见标题'), { target: { value: '付款太迟' } })
  fireEvent.click(screen.getByRole('button', { name: '保存修改' }))
  expect(container.textContent).toContain('律师修改 1 条')
  expect(screen.getByRole('heading', { name: '付款太迟' })).toBeTruthy()
})

test('a finding that is being written outlives its page, and goes into what is exported', async () => {
  const exportReviewReport = vi.fn(async () => ({ status: 'canceled' }) as const)
  stubReview({ exportReviewReport })
  useReviewDesk.setState({ shown: { report, key: 'a' } })
  const { unmount } = render(<Shown />, { wrapper: MemoryRouter })
  fireEvent.click(screen.getByRole('button', { name: '修改这条意见' }))
  fireEvent.change(screen.getByLabelText('意见分析'), { target: { value: '付款太迟' } })
  unmount()
  render(<Shown />, { wrapper: MemoryRouter })
  expect(screen.getByLabelText('意见分析')).toHaveProperty('value', '付款太迟')
  fireEvent.click(screen.getByRole('button', { name: '导出报告' }))
  fireEvent.click(await screen.findByText('导出审查报告 Word'))
  await waitFor(() =>
    expect(exportReviewReport.mock.lastCall).toMatchObject([{ findings: [{ analysis: '付款太迟' }] }, 'docx']),
  )
})

test('the stances are the parties of the contract, when it names two', () => {
  const parties = [
    { role: '甲方', name: '青屿建材集团有限公司' },
    { role: '乙方', name: '' },
  ]
  expect(stanceOptions({ parties }).map(({ label }) => label)).toEqual(['甲方（青屿建材集团有限…）', '乙方', '中立'])
  expect(stanceOptions({ parties: parties.slice(1) }).map(({ label }) => label)).toEqual([
    '甲方立场',
    '乙方立场',
    '中立',
  ])
})

test('titles are read from a reply that is still being written', () => {
  const text = '{"findings":[{"title" : "甲\\"乙","x":1},{"title":"\\x"},{"title":"丙"},{"title":"没写'
  expect(extractStreamedTitles(text)).toEqual(['甲"乙', '丙'])
})
