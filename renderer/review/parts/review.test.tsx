// What the lawyer does on the review page, and what must not be lost of it.

import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, test, vi } from 'vitest'
import type { Bridge } from '../../../shared/operations'
import type { ContractPreview } from '../../../shared/review/contract'
import type { ReviewFinding, ReviewReport } from '../../../shared/review/report'
import { stubBridge } from '../../app/testBridge'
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
import {
  changeFinding,
  chooseContractType,
  putContract,
  readReportAgain,
  saveWordings,
  storeReport,
  toggleItem,
  typeWording,
  useReviewDesk,
} from './reviewDesk'
import { startReview, stopReview } from './reviewRun'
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
  const saveReviewFinding = vi.fn<Bridge['saveReviewFinding']>(async () => true)
  const push = stubBridge({ startContractReview, saveReviewFinding, ...answers })
  return { tell: push.onReviewProgress, end: () => end(), saveReviewFinding }
}

const shownReport = () => useReviewDesk.getState().shown?.report
const lastToast = () => useAppStore.getState().toasts.at(-1)

test('what the lawyer changes goes into the record of the report, finding by finding', async () => {
  const { tell, saveReviewFinding } = stubReview()
  putContract(preview)
  void startReview(preview, config)
  tell({ kind: 'finding', finding })
  expect(useReviewDesk.getState().run?.findings).toEqual([finding])
  tell({ kind: 'done', report, recordId: 'r', notice: '结果来自存档' })
  expect(lastToast()).toMatchObject({ message: '审查完成。结果来自存档', tone: 'success' })
  changeFinding(dismissFinding(finding))
  await waitFor(() => expect(saveReviewFinding).toHaveBeenCalledWith('r', dismissFinding(finding)))
  expect(shownReport()?.summary).toBe('共提出 1 条审查意见，律师均未采纳。')
})

test('a report that could not be archived stays on the page until it is, with what was changed meanwhile', async () => {
  let end = () => {}
  const saveAiRecord = vi.fn(() => new Promise<never>((resolve) => (end = () => resolve({ id: 'r' } as never))))
  const { tell, saveReviewFinding } = stubReview({ saveAiRecord })
  void startReview(preview, config)
  // The lawyer reads another contract by now.
  putContract({ ...preview, fileName: 'B.docx' })
  tell({ kind: 'done', report, storeFailure: '磁盘已满。' })
  expect(shownReport()).toBe(report)
  const storing = storeReport()
  changeFinding(dismissFinding(finding))
  end()
  await storing
  expect(useReviewDesk.getState().shown?.recordId).toBe('r')
  expect(saveReviewFinding).toHaveBeenCalledExactlyOnceWith('r', dismissFinding(finding))
})

test('a report follows what another window makes of it, but for what is still being written here', async () => {
  const other = { ...finding, id: 'b' }
  const stored = { ...report, findings: [finding, dismissFinding({ ...other, analysis: '改' })] }
  const getAiRecord = vi.fn<Bridge['getAiRecord']>(async () => ({ payload: stored }) as never)
  const { saveReviewFinding } = stubReview({ getAiRecord })
  // An editor that was only opened holds nothing back.
  typeWording('b', {})
  saveReviewFinding.mockReturnValueOnce(new Promise(() => {}))
  useReviewDesk.setState({ shown: { report: { ...report, findings: [finding, other] }, recordId: 'two-windows' } })
  changeFinding(dismissFinding(finding))
  await readReportAgain()
  saveWordings()
  expect(shownReport()?.findings.map(({ userState }) => userState)).toEqual(['dismissed', 'dismissed'])

  getAiRecord.mockResolvedValue(null)
  await readReportAgain()
  expect(useReviewDesk.getState().shown).toEqual({ report: expect.objectContaining({ fileName: 'A.docx' }) })
})

test('another contract is reviewed as what it is', () => {
  putContract(preview)
  chooseContractType('labor')
  toggleItem('l-term')
  putContract({ ...preview, fileName: 'B.docx' })
  expect(useReviewDesk.getState()).toMatchObject({ contractType: 'generic', disabledIds: [] })
})

test('an own finding joins the report once something is written', () => {
  stubReview()
  useReviewDesk.setState({ shown: { report, recordId: 'r' } })
  typeWording('own-1', {})
  saveWordings()
  expect(shownReport()?.findings).toHaveLength(1)
  typeWording('own-1', { analysis: '缺少送达地址' })
  saveWordings()
  expect(shownReport()).toMatchObject({
    findings: [finding, { id: 'own-1', title: '新的审查意见', analysis: '缺少送达地址', userState: 'added' }],
    summary: expect.stringContaining('共提出 2 条审查意见：高风险 1 条、中风险 1 条'),
  })
})

test('a review that lacks sections is no success', () => {
  const { tell } = stubReview()
  void startReview(preview, config)
  tell({ kind: 'done', report: { ...report, missingSections: ['违约责任'] } })
  expect(lastToast()).toMatchObject({ message: '审查只完成了一部分：有 1 节没有审查完', tone: 'danger' })
})

test('a review ends when it is refused, stopped, or ended by the program', async () => {
  stubReview({ startContractReview: async () => Promise.reject(new Error('Kestrane已锁定，请先解锁')) })
  await startReview(preview, config)
  expect([useReviewDesk.getState().run, lastToast()?.message]).toEqual([null, 'Kestrane已锁定，请先解锁'])

  const { tell, end } = stubReview()
  const running = startReview(preview, config)
  end()
  await running
  expect([useReviewDesk.getState().run, lastToast()?.message]).toEqual([null, '这次审查已停止，没有生成报告'])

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
  expect(editFinding(edited, finding)).toEqual(finding)
  expect(reviveFinding(dismissFinding(finding))).toEqual(finding)
  const own = makeOwnFinding('own-1')
  expect(editFinding(reviveFinding(dismissFinding(own)), typed)).toEqual({ ...own, ...typed, title: own.title })
})

test('a finding becomes a note with its source and its law', () => {
  const note = makeFindingNote({ ...finding, suggestedText: '付款\n三十日' })
  expect(note).toMatchObject({ title: '[合同审查] 账期过长', tags: ['合同审查'], articleIds: ['x'] })
  expect(note.content.split('\n\n')).toEqual([
    '> 来源：《合同》审查 · 第七条',
    '太长',
    '原文：九十日',
    '**建议：付款**\n**三十日**',
    '依据：《中华人民共和国民法典》第六百二十八条；《中华人民共和国某法》第一条',
  ])
})

function Shown() {
  return <ReviewReportView shown={useReviewDesk((desk) => desk.shown) ?? { report }} />
}

test('the report counts what the lawyer keeps', () => {
  stubReview()
  useReviewDesk.setState({ shown: { report, recordId: 'r' } })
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

test('advice strikes out no words of the contract', () => {
  stubReview()
  const advised = { ...finding, suggestedText: '建议明确付款期限。' }
  useReviewDesk.setState({ shown: { report: { ...report, findings: [advised] }, recordId: 'r' } })
  const { container } = render(<Shown />, { wrapper: MemoryRouter })
  expect(container.querySelector('blockquote')?.textContent).toBe('九十日')
  expect(container.textContent).toContain('建议：建议明确付款期限。')
})

test('a finding that is being written outlives its page, and goes into what is exported', async () => {
  const exportReviewReport = vi.fn(async () => ({ status: 'canceled' }) as const)
  stubReview({ exportReviewReport })
  useReviewDesk.setState({ shown: { report, recordId: 'r' } })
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
