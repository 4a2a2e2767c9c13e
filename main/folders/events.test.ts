import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { restDayNote } from '../../shared/folders/dueState'
import type { FolderEvent } from '../../shared/folders/folders'
import { openTestDatabase } from '../database/testDatabase'
import { makeTestLaw, storeTestLaw } from '../library/testLaw'
import { dueReminders, upcomingDeadlines } from './dueDates'
import {
  addFolderAnchor,
  addMissingAnchors,
  deleteFolderEvent,
  listFolderEvents,
  updateFolderAnchor,
  updateFolderDeadline,
} from './events'
import { deleteFolderFact, saveFolderFact } from './facts'
import { createFolder, listFolders, updateFolder } from './folders'
import { applyShorthandDraft } from './shorthand'
import { refreshDeadlines } from './startedDeadlines'

let db: ReturnType<typeof openTestDatabase>
let folderId: string

beforeEach(() => {
  vi.stubEnv('TZ', 'Asia/Shanghai')
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-01T23:30:00Z') }) // 07:30 on 2 March there
  db = openTestDatabase()
  folderId = createFolder(db, { name: '王某诉鼎川' }).id
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

test('a key date is stored with the deadline that it starts', () => {
  const events = addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2027-03-01', basis: '送达回证' })
  expect(events).toMatchObject([
    { kind: 'anchor', anchorType: 'judgment_served', title: '判决书送达', daysLeft: -1, status: 'open', explain: [] },
    {
      kind: 'deadline',
      date: '2027-03-16',
      title: '民事一审判决上诉期',
      basis: '送达回证',
      rule: 'civil-appeal-judgment',
      lawRef: '中华人民共和国民事诉讼法第一百七十一条第1款',
      lawArticleId: '',
      lawQuote: expect.stringContaining('十五日内'),
      confidence: 'medium',
      remindAt: ['2027-03-09', '2027-03-13', '2027-03-15', '2027-03-16'],
      isUserEdited: false,
      daysLeft: 14,
    },
  ])
  expect(events[1]?.explain.at(0)).toContain('起算点')
  expect(events[1]?.explain.at(-1)).toContain('注意：本机没有该年度的放假安排')
})

test('the law link of a deadline opens as soon as the library has the law, under whatever id', () => {
  addFolderAnchor(db, folderId, { anchorType: 'admin_act_known', date: '2027-01-10' })
  storeTestLaw(db, { ...makeTestLaw('earlier', '中华人民共和国行政复议法', [20]), status: 'amended' })
  storeTestLaw(db, makeTestLaw('law-073759f2', '中华人民共和国行政复议法', [20]))
  const reconsideration = listFolderEvents(db, folderId).find(({ rule }) => rule === 'admin-reconsideration')
  expect(reconsideration?.lawArticleId).toBe('law-073759f2-0020')
})

test('one key date may start two deadlines or none', () => {
  addFolderAnchor(db, folderId, { anchorType: 'admin_act_known', date: '2027-01-10' })
  addFolderAnchor(db, folderId, { anchorType: 'hearing', date: '2027-03-11', title: ' 第二次开庭 ' })
  expect(listFolderEvents(db, folderId).map(({ date, title }) => `${date} ${title}`)).toEqual([
    '2027-01-10 知道行政行为',
    '2027-03-11 行政复议申请期限',
    '2027-03-11 第二次开庭',
    '2027-07-10 行政诉讼起诉期限',
  ])
})

test('a deadline says that a later act may have overtaken it, until that act or the deadline is gone', () => {
  const listOvertaken = () =>
    [...listFolderEvents(db, folderId), ...upcomingDeadlines(db)].flatMap(({ title, overtaken }) =>
      overtaken ? `${title} ${/（(.+?)）/.exec(overtaken)?.[1]}` : [],
    )
  addFolderAnchor(db, folderId, { anchorType: 'admin_act_known', date: '2027-01-10', basis: '补偿决定' })
  expect(listOvertaken()).toEqual([])
  const events = addFolderAnchor(db, folderId, { anchorType: 'admin_act_known', date: '2027-03-01', basis: '复议决定' })
  const [first, second] = ['行政复议申请期限 2027-03-01', '行政诉讼起诉期限 2027-03-01']
  expect(listOvertaken()).toEqual([first, second, first, second])
  const application = events.find(({ rule }) => rule === 'admin-reconsideration')?.id ?? ''
  updateFolderDeadline(db, folderId, application, { status: 'done' })
  expect(listOvertaken()).toEqual([second, second])
  deleteFolderEvent(db, folderId, events.find(({ basis }) => basis === '复议决定')?.id ?? '')
  expect(listOvertaken()).toEqual([])
})

test('a day that a paper names does not move, and a period from it may', () => {
  addFolderAnchor(db, folderId, { anchorType: 'own_period', kind: '0-day', date: '2027-03-13', title: '要约到期' })
  addFolderAnchor(db, folderId, { anchorType: 'own_period', kind: '10-day', date: '2027-03-03', title: '补交材料' })
  const deadlines = listFolderEvents(db, folderId).filter(({ kind }) => kind === 'deadline')
  expect(deadlines.map(({ title, date, isNamedDay, confidence }) => [title, date, isNamedDay, confidence])).toEqual([
    ['要约到期', '2027-03-13', true, 'high'],
    ['补交材料', '2027-03-13', false, 'high'],
  ])
  expect(deadlines.map(({ explain }) => explain.join().includes('顺延'))).toEqual([false, false])
  expect(deadlines.map(restDayNote)).toEqual(['', expect.stringContaining('2027-03-15，当事人约定的期间按约定')])
})

const refusals = [
  { input: { anchorType: 'toString', date: '2027-03-01' }, message: '认不出这个锚点类型：toString。可选值：hearing、' },
  { input: { anchorType: '', date: '2027-03-01' }, message: '认不出这个锚点类型：。' },
  { input: { anchorType: 'judgment_effective', date: '9999-12-31' }, message: '日期不对头：9999-12-31。从这一天起算' },
  // Typed in January, 12 28 becomes next December.
  { input: { anchorType: 'judgment_served', date: '2027-12-28' }, message: '「判决书送达」只能是已经发生的事' },
  { input: { anchorType: 'complaint_served', date: '2027-12-28' }, message: '「收到起诉状副本」只能是已经发生的事' },
  { input: { anchorType: 'hearing', date: '2027-02-29' }, message: '日期不对头：2027-02-29。请用 YYYY-MM-DD' },
]

for (const { input, message } of refusals) {
  test(`a key date "${input.anchorType}" on ${input.date} is refused`, () => {
    expect(() => addFolderAnchor(db, folderId, input)).toThrow(message)
    expect(() => addFolderAnchor(db, 'gone', input)).toThrow('Folder not found: gone')
    expect(listFolderEvents(db, folderId)).toEqual([])
  })
}

test('correcting a key date keeps its deadlines: their ids, and done where the day is the same', () => {
  const [anchor, reconsideration, litigation] = addFolderAnchor(db, folderId, {
    anchorType: 'admin_act_known',
    date: '2027-01-10',
  }) as Three
  updateFolderDeadline(db, folderId, reconsideration.id, { status: 'done' })
  vi.setSystemTime(Date.now() + 60_000)

  const corrected = updateFolderAnchor(db, folderId, anchor.id, { date: '2027-01-10', basis: '送达回证' })
  expect(corrected).toMatchObject([
    { id: anchor.id, basis: '送达回证' },
    { id: reconsideration.id, basis: '送达回证', status: 'done' },
    { id: litigation.id, basis: '送达回证', status: 'open' },
  ])
  expect(corrected[1]?.explain[0]).toContain('（依据：送达回证）')
  expect(db.prepare('SELECT COUNT(DISTINCT created_at) FROM folder_events').pluck().get()).toBe(1)

  expect(updateFolderAnchor(db, folderId, anchor.id, { date: '2027-01-11' })).toMatchObject([
    { date: '2027-01-11', basis: '' },
    { id: reconsideration.id, date: '2027-03-12', status: 'open', remindAt: expect.arrayContaining(['2027-03-05']) },
    { id: litigation.id, date: '2027-07-11' },
  ])
})

test('a deadline that was done is open again when the court gives more time', () => {
  const keyDate = { anchorType: 'evidence_period_start', date: '2027-02-25', kind: '10-day' }
  const [anchor, deadline] = addFolderAnchor(db, folderId, keyDate) as Three
  updateFolderDeadline(db, folderId, deadline.id, { status: 'done' })
  const longer = updateFolderAnchor(db, folderId, anchor.id, { ...keyDate, kind: '20-day' })
  expect(longer[1]).toMatchObject({ id: deadline.id, date: '2027-03-17', status: 'open' })
})

test('two papers that arrive on one day start a period each, and what a second text says of one is added to it', () => {
  const type = { anchorType: 'admin_act_known', date: '2027-01-10' }
  for (const basis of ['收到责令限期拆除决定', '收到行政复议决定书', '复议决定书送达回证']) {
    addMissingAnchors(db, folderId, [{ ...type, basis }])
  }
  const events = listFolderEvents(db, folderId)
  expect(events.filter(({ kind }) => kind === 'anchor').map(({ basis }) => basis)).toEqual([
    '收到责令限期拆除决定',
    '收到行政复议决定书；复议决定书送达回证',
  ])
  expect(events.filter(({ date }) => date === '2027-01-25')).toHaveLength(2)
})

test('a period that only a second text tells moves the deadline at once', () => {
  for (const basis of ['收到举证通知书', '举证期限七日']) {
    addMissingAnchors(db, folderId, [{ anchorType: 'evidence_period_start', date: '2027-03-01', basis }])
  }
  const stored = listFolderEvents(db, folderId)
  expect(stored.map(({ date }) => date)).toEqual(['2027-03-01', '2027-03-08'])
  expect(refreshDeadlines(db)).toBe(false)
})

test('in a criminal case a judgment is the same event whether its text calls it criminal or not', () => {
  const { id } = createFolder(db, { name: '张三盗窃案（2027）京0105刑初12号' })
  for (const basis of ['送达回证', '收到刑事判决书']) {
    addMissingAnchors(db, id, [{ anchorType: 'judgment_served', date: '2027-01-10', basis }])
  }
  expect(listFolderEvents(db, id).map(({ kind }) => kind)).toEqual(['anchor', 'deadline'])
})

test('a limitation that a letter of demand interrupted runs from there, also after a second text tells of the next one', () => {
  const claim = { anchorType: 'claim_known', date: '2023-05-10', basis: '借款到期' }
  const list = () => listFolderEvents(db, folderId).map(({ date, interruptions }) => `${date} ${interruptions}`.trim())
  const [anchor] = addFolderAnchor(db, folderId, { ...claim, interruptions: '2025年5月6日发函催收' }) as Three
  expect(list()).toEqual(['2023-05-10 2025年5月6日发函催收', '2028-05-06'])
  expect(refreshDeadlines(db)).toBe(false)
  for (let time = 0; time < 2; time++) {
    addMissingAnchors(db, folderId, [{ ...claim, interruptions: '2025-05-06 催收；2026-08-01 部分还款' }])
  }
  expect(list()).toEqual(['2023-05-10 2025年5月6日发函催收；2026-08-01 部分还款', '2029-08-01'])
  updateFolderAnchor(db, folderId, anchor.id, { date: '2023-05-11' })
  expect(list()[1]).toBe('2029-08-01')
  updateFolderAnchor(db, folderId, anchor.id, { date: '2023-05-11', interruptions: '' })
  expect(list()).toEqual(['2023-05-11', '2026-05-11'])
  const refused = { date: '2023-05-11', interruptions: '2072-05-06 发函' }
  expect(() => updateFolderAnchor(db, folderId, anchor.id, refused)).toThrow('2072-05-06 还没有到')
})

test('an award is the same event in a second text that names no commission', () => {
  const { id } = createFolder(db, { name: '鼎川诉泓泰买卖合同纠纷' })
  for (const basis of ['北京仲裁委员会裁决书', '仲裁裁决书送达回证']) {
    addMissingAnchors(db, id, [{ anchorType: 'judgment_served', date: '2027-01-10', basis }])
  }
  expect(listFolderEvents(db, id).map(({ title }) => title)).toEqual(['判决书送达', '申请撤销仲裁裁决期限'])
})

test('a deadline by a rule that no longer exists goes with the next correction', () => {
  const [anchor, deadline] = addFolderAnchor(db, folderId, {
    anchorType: 'judgment_served',
    date: '2027-03-01',
  }) as Three
  db.prepare(`UPDATE folder_events SET rule = 'repealed' WHERE id = ?`).run(deadline.id)
  const events = updateFolderAnchor(db, folderId, anchor.id, { date: '2027-03-01' })
  expect(events.map(({ rule }) => rule)).toEqual(['', 'civil-appeal-judgment'])
})

test('a deadline that the lawyer moved stays where it is, whatever happens to its key date', () => {
  const [anchor, reconsideration] = addFolderAnchor(db, folderId, {
    anchorType: 'admin_act_known',
    date: '2027-01-10',
  }) as Three
  updateFolderDeadline(db, folderId, reconsideration.id, { date: '2027-03-31' })
  // He knew what the law gives: the next start has nothing to say.
  expect(refreshDeadlines(db)).toBe(false)
  const events = updateFolderAnchor(db, folderId, anchor.id, { date: '2027-02-01' })
  expect(events.map(({ date }) => date)).toEqual(['2027-02-01', '2027-03-31', '2027-08-01'])
  expect(events[1]).toMatchObject({ isUserEdited: true, remindAt: expect.arrayContaining(['2027-03-24']) })
  // The lawyer's own day, though it is still the 1st in UTC.
  const change = '律师手改：2027-03-11 → 2027-03-31（2027-03-02）'
  const hint = '注意：按现在的起算日推算，期限届满日是 2027-04-02，比手改的 2027-03-31 晚，请核对。'
  expect(events[1]?.explain[0]).toContain('2027-02-01')
  expect(events[1]?.explain.slice(-2)).toEqual([change, hint])
  const [, movedAgain] = updateFolderDeadline(db, folderId, reconsideration.id, { date: '2027-04-02' })
  expect(movedAgain?.explain.slice(-2)).toEqual([change, '律师手改：2027-03-31 → 2027-04-02（2027-03-02）'])
  const [, agreeing] = updateFolderAnchor(db, folderId, anchor.id, { date: '2027-02-01' })
  expect(agreeing?.explain).toEqual(movedAgain?.explain)
})

test('only a deadline of this folder can be moved, and only to a real day', () => {
  const [anchor, deadline] = addFolderAnchor(db, folderId, {
    anchorType: 'judgment_served',
    date: '2027-03-01',
  }) as Three
  const gone = '这条期限不存在或已被删除，请刷新页面再试。'
  expect(() => updateFolderDeadline(db, folderId, anchor.id, { status: 'done' })).toThrow(gone)
  expect(() => updateFolderDeadline(db, 'other', deadline.id, { status: 'done' })).toThrow(gone)
  expect(() => updateFolderDeadline(db, folderId, deadline.id, { date: '2027-02-30', status: 'done' })).toThrow(
    '日期不对头',
  )
  expect(() => updateFolderAnchor(db, folderId, anchor.id, { date: '' })).toThrow('日期不对头')
  expect(listFolderEvents(db, folderId)).toEqual([anchor, deadline])
})

test('a deleted key date takes all its deadlines along; a deleted deadline comes back with the next correction', () => {
  const [anchor, reconsideration, litigation] = addFolderAnchor(db, folderId, {
    anchorType: 'admin_act_known',
    date: '2027-01-10',
  }) as Three
  const [hearing] = addFolderAnchor(db, folderId, { anchorType: 'hearing', date: '2027-01-01' }) as Three
  updateFolderDeadline(db, folderId, litigation.id, { date: '2027-08-01' })

  expect(deleteFolderEvent(db, folderId, '')).toHaveLength(4)
  expect(deleteFolderEvent(db, folderId, reconsideration.id)).toHaveLength(3)
  expect(updateFolderAnchor(db, folderId, anchor.id, { date: '2027-01-10' })).toHaveLength(4)
  expect(deleteFolderEvent(db, folderId, anchor.id)).toEqual([hearing])
})

test('when storing a deadline fails, the change of its key date is undone', () => {
  const before = addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2027-03-01' }) as Three
  db.exec(`CREATE TRIGGER full_disk BEFORE INSERT ON folder_events WHEN NEW.kind = 'deadline'
    BEGIN SELECT RAISE(ABORT, 'disk full'); END`)
  expect(() => updateFolderAnchor(db, folderId, before[0].id, { date: '2027-03-02' })).toThrow('disk full')
  expect(() => addFolderAnchor(db, folderId, { anchorType: 'ruling_served', date: '2027-03-02' })).toThrow('disk full')
  expect(listFolderEvents(db, folderId)).toEqual(before)
})

test('upcoming are the open deadlines and hearings of all folders, however many are overdue', () => {
  const other = createFolder(db, { name: '另案' })
  addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2027-02-14' }) // due yesterday
  addFolderAnchor(db, other.id, { anchorType: 'admin_act_known', date: '2027-02-01' }) // due in 31 days, and later
  addFolderAnchor(db, other.id, { anchorType: 'hearing', date: '2027-03-09' })
  addFolderAnchor(db, other.id, { anchorType: 'hearing', date: '2027-03-01' }) // held

  expect(upcomingDeadlines(db, { withinDays: 30 })).toMatchObject([
    { date: '2027-03-01', daysLeft: -1, folderId, folderName: '王某诉鼎川' },
    { date: '2027-03-09', daysLeft: 7, folderId: other.id, folderName: '另案', anchorType: 'hearing' },
  ])
  expect(upcomingDeadlines(db, { folderId: other.id, hearingsSince: '2027-03-01' })).toHaveLength(4)
  for (let count = 0; count < 60; count++) {
    addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2026-11-10' })
  }
  expect(upcomingDeadlines(db, { withinDays: 30 })).toHaveLength(62)
})

test('the lawyer is reminded on the reminder days, and every day of what is overdue until it is done', () => {
  const [, deadline] = addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2027-03-01' }) as Three
  const days = ['2027-03-08', '2027-03-09', '2027-03-11', '2027-03-16', '2027-03-17', '2027-05-01']
  expect(days.filter((today) => dueReminders(db, today).length > 0)).toEqual([
    '2027-03-09',
    '2027-03-16',
    '2027-03-17',
    '2027-05-01',
  ])
  updateFolderDeadline(db, folderId, deadline.id, { status: 'done' })
  expect(days.filter((today) => dueReminders(db, today).length > 0)).toEqual([])
  expect(listFolderEvents(db, folderId)).toHaveLength(2)
})

test('the case and the basis tell which period holds, and the lawyer has the last word', () => {
  const [anchor, civil] = addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2027-03-01' }) as Three
  const list = () =>
    listFolderEvents(db, folderId)
      .slice(1)
      .map(({ id, rule, date, status }) => `${id === civil.id ? 'same' : 'new'} ${rule} ${date} ${status}`)
  const [number] = saveFolderFact(db, folderId, { field: '案号', value: '（2026）渝0105刑初88号' })
  expect(list()).toEqual(['same criminal-appeal-judgment 2027-03-11 open'])
  deleteFolderFact(db, folderId, number?.id ?? '')
  expect(list()).toEqual(['same civil-appeal-judgment 2027-03-16 open'])
  updateFolderAnchor(db, folderId, anchor.id, { date: '2027-03-01', basis: '小额诉讼判决书' })
  expect(list()).toEqual(['same final-judgment-retrial 2027-09-01 open'])
  updateFolderAnchor(db, folderId, anchor.id, { date: '2027-03-01', basis: '小额诉讼判决书', kind: 'general' })
  expect(list()).toEqual(['same civil-appeal-judgment 2027-03-16 open'])
})

test('the number of a case counts where the case is described too', () => {
  const { id } = createFolder(db, { name: '周某案', description: '一审，(2027)京0105刑初12号' })
  const list = () => listFolderEvents(db, id).flatMap(({ kind, date }) => (kind === 'deadline' ? date : []))
  addFolderAnchor(db, id, { anchorType: 'judgment_served', date: '2027-03-01' })
  expect(list()).toEqual(['2027-03-11'])
  updateFolder(db, id, { name: '周某案', description: '' })
  expect(list()).toEqual(['2027-03-16'])
})

test('where only the name of the case tells of a shorter period, both are kept until the lawyer refuses one', () => {
  const { id } = createFolder(db, { name: '周某诉县政府责令拆除案' })
  const list = () => listFolderEvents(db, id).filter(({ kind }) => kind === 'deadline')
  addFolderAnchor(db, id, { anchorType: 'admin_act_known', date: '2027-03-01' })
  expect(list().map(({ rule }) => rule)).toEqual(['demolition-order-suit', 'admin-reconsideration', 'admin-litigation'])
  deleteFolderEvent(db, id, list()[0]?.id ?? '')
  refreshDeadlines(db)
  expect(list()).toHaveLength(2)
})

test('of two deadlines of an exception the other stays when one is deleted, and no general one takes its place', () => {
  const input = { date: '2027-03-01', basis: '', kind: 'criminal-protest-request' }
  const [anchor, request] = addFolderAnchor(db, folderId, { ...input, anchorType: 'judgment_served' }) as Three
  const list = () => listFolderEvents(db, folderId).flatMap(({ kind, rule }) => (kind === 'deadline' ? rule : []))
  expect(list()).toEqual(['criminal-protest-request', 'criminal-appeal-judgment'])
  deleteFolderEvent(db, folderId, request.id)
  refreshDeadlines(db)
  expect(list()).toEqual(['criminal-appeal-judgment'])
  updateFolderAnchor(db, folderId, anchor.id, { ...input, date: '2027-02-28' })
  expect(list()).toEqual(['criminal-protest-request', 'criminal-appeal-judgment'])
})

test('a deadline that the lawyer moved stays when another kind of case is chosen, and says that it no longer holds', () => {
  const [anchor, appeal] = addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2027-03-01' }) as Three
  updateFolderDeadline(db, folderId, appeal.id, { date: '2027-03-20' })
  const explain = () => listFolderEvents(db, folderId).find(({ id }) => id === appeal.id)?.explain ?? []
  const kept = explain()
  updateFolderAnchor(db, folderId, anchor.id, { date: '2027-03-01', kind: 'criminal-appeal-judgment' })
  expect(explain()).toEqual([...kept, expect.stringMatching(/^注意：按现在的情形，没有这条期限。.*请核对。$/)])
  expect(refreshDeadlines(db)).toBe(false)
  updateFolderAnchor(db, folderId, anchor.id, { date: '2027-03-01', kind: 'general' })
  expect(explain().at(-1)).toContain('比手改的 2027-03-20 早')
})

test('what the program learns later moves stored deadlines, and what is done stays done', () => {
  const [, deadline] = addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2027-02-12' }) as Three
  updateFolderDeadline(db, folderId, deadline.id, { status: 'done' })
  expect(refreshDeadlines(db)).toBe(false)
  // As an earlier version left them, without the holidays of the year.
  db.exec(`UPDATE folder_events SET date = '2027-02-26', explain_json = '[]' WHERE kind = 'deadline'`)
  expect(refreshDeadlines(db)).toBe(true)
  expect(listFolderEvents(db, folderId)[1]).toMatchObject({ id: deadline.id, date: '2027-02-27', status: 'done' })
  deleteFolderEvent(db, folderId, deadline.id)
  expect(refreshDeadlines(db)).toBe(false)
})

test('a stored explanation that is damaged leaves the folder readable', () => {
  addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2027-03-01' })
  db.exec(`UPDATE folder_events SET explain_json = '{}', remind_at_json = '[', status = ''`)
  expect(listFolderEvents(db, folderId)[1]).toMatchObject({ explain: [], remindAt: [], status: 'open' })
  expect(dueReminders(db, '2027-03-17')).toHaveLength(1)
})

test('confirmed quick notes are stored whole or not at all', () => {
  const facts = [{ field: '案由', value: '借贷' }]
  const updatedAt = listFolders(db)[0]?.updatedAt
  vi.setSystemTime(Date.now() + 60_000)
  expect(() =>
    applyShorthandDraft(db, folderId, { facts, anchors: [{ anchorType: 'hearing', date: '2027-02-30' }] }),
  ).toThrow('日期不对头')
  expect(listFolders(db)[0]?.updatedAt).toBe(updatedAt)

  const detail = applyShorthandDraft(db, folderId, {
    facts,
    anchors: [{ anchorType: 'judgment_served', date: '2027-03-01' }],
  })
  expect(detail.facts).toMatchObject(facts)
  expect(detail.events).toHaveLength(2)
})

test('notes that were pasted into the wrong case first come into the right one too, and into each once', () => {
  const record = { title: '接待记录', text: '张三来电\n判决书收到了' }
  const otherId = createFolder(db, { name: '另案' }).id
  for (const id of [otherId, folderId, folderId]) {
    expect(applyShorthandDraft(db, id, { record }).notes).toMatchObject([{ title: '接待记录' }])
  }
})

/** The first events of a list, which these tests know to be there. */
type Three = [FolderEvent, FolderEvent, FolderEvent]
