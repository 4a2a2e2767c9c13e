import fs from 'node:fs'
import path from 'node:path'
import type { Database } from 'better-sqlite3'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { MaskAudit, MaskRisk } from '../../shared/privacy/egress'
import { saveAiRecord } from '../ai/records'
import { setPreferences } from '../base/preferences'
import { measureCpu } from '../base/testCpu'
import { makeTestFolder } from '../base/testFolder'
import { useTestDatabase } from '../database/testDatabase'
import { makeTestLaw, storeTestLaw } from '../library/testLaw'
import { createNote, deleteNote, permanentlyDeleteNotes } from '../notes/notes'
import { beginPass } from '../privacy/beginPass'
import { getLastMaskAudit } from '../privacy/lastMaskAudit'
import { maskText } from '../privacy/masking'
import { restoreText } from '../privacy/restoring'
import { createChecklistItem } from '../review/checklistItems'
import { bindFolderDir, unbindFolderDir } from './directories'
import { addFolderAnchor } from './events'
import { saveFolderFact } from './facts'
import { createFolder, deleteFolder, updateFolder } from './folders'
import { forgetKeptName, listKeptNames } from './knownNames'
import { buildMaskRules, createMaskAuditRecorder, readMaskRules } from './maskRules'
import { addFolderSubject, removeFolderSubject } from './subjects'

let db: Database

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-02T01:00:00Z') })
  db = useTestDatabase()
})
afterEach(() => {
  vi.useRealTimers()
})

test('the parties of all folders come first, the newest folder before the others, then the words of the user', () => {
  addFolder('鼎川案', ['远景科技有限公司', '王海涛', '鼎川机电有限公司'])
  addFolder('蓝海案', ['蓝海科技有限公司', '远景科技有限公司'])
  setPreferences({ maskForceTerms: ['刘总', '北极星计划'], maskRedactTerms: ['暗号'] })
  const rules = buildMaskRules(db)
  expect(rules.redact).toEqual(['暗号'])
  expect(rules.force).toMatchObject([
    { value: '蓝海科技有限公司', kind: 'company', ordinal: 0 },
    { value: '远景科技有限公司', kind: 'company', ordinal: 1 },
    { value: '王海涛', kind: 'person' },
    { value: '鼎川机电有限公司', kind: 'company', ordinal: 0 },
    { value: '刘总', kind: 'person', isAlwaysName: true },
    { value: '北极星计划', kind: 'company', isAlwaysName: true },
  ])
})

test('whom a case is called after is known too', () => {
  for (const name of [
    '云栖酒店诉恒筑、张三买卖合同纠纷',
    '房东诉租客',
    '彩礼与嫁妆纠纷',
    '瀚图与正衡纠纷',
    '槐树湾村诉石门县政府',
  ])
    addFolder(name, [])
  expect(buildMaskRules(db).force).toMatchObject([
    { value: '云栖酒店', kind: 'company' },
    { value: '恒筑', kind: 'company' },
    { value: '张三', kind: 'person' },
    { value: '瀚图', kind: 'company' },
    { value: '正衡', kind: 'company' },
  ])
})

test('a case that is called after its parties has no others for that', () => {
  addFolder('金盛诉海韵买卖合同纠纷', ['南通金盛纺织有限公司', '宁波海韵贸易有限公司'])
  addFolder('建国与丽华离婚案', ['马建国', '赵丽华'])
  expect(write('宁波海韵贸易有限公司收了布，海韵说有色差')).toBe('乙公司收了布，乙公司说有色差')
  expect(write('建国和丽华要离婚，丽华说房子归她')).toBe('马某甲和赵某甲要离婚，赵某甲说房子归她')
})

test('a short name in a title cuts no longer name of a text, and changes no word', () => {
  addFolder('海韵诉晓燕买卖合同纠纷', [])
  addFolder('陈志诉阳光买卖合同纠纷', [])
  expect(write('宁波海韵贸易有限公司收了布，孙晓燕说有色差')).toBe('甲公司收了布，孙某甲说有色差')
  expect(write('房子阳光不足，租金照付吗？')).toBe('房子阳光不足，租金照付吗？')
})

test("a word of the user's own that is short for a party means that party", () => {
  addFolder('租赁', ['覃艺华'])
  setPreferences({ maskForceTerms: ['艺华'], maskRedactTerms: ['王海涛'] })
  expect(write('覃艺华签了字，艺华和阿华都说没钱')).toBe('覃某甲签了字，覃某甲和覃某甲都说没钱')
  expect(write('海涛来电')).toBe('【已隐去1】来电')
})

test('the cases of the library are known by their names, but 张伟案 may be anybody', () => {
  const add = db.prepare("INSERT INTO guiding_cases VALUES (?, 24, ?, '[]', '', '', '', '', '[]', '', '', '', '')")
  add.run('1', '荣宝英诉王阳、永诚财产保险股份有限公司机动车交通事故责任纠纷案')
  add.run('2', '张伟诉李强民间借贷纠纷案')
  expect(write('荣宝英诉王阳案和荣宝英案')).toBe('荣宝英诉王阳案和荣宝英案')
  expect(write('张伟案什么时候开庭？')).toBe('张某甲案什么时候开庭？')
})

test('persons of one surname keep their letters in all texts, and nobody gets that of another, also when he is gone', () => {
  const folderId = addFolder('货款', ['李强', '李军'])
  expect(write('李军到场')).toBe('李某乙到场')
  expect(write('李敏承认收到货款')).toBe('李某丙承认收到货款')
  expect(write('李刚否认收到货款，李某甲另案起诉了李強')).toBe('李某丁否认收到货款，李某甲另案起诉了李某戊')
  removeFolderSubject(db, folderId, '李军')
  removeFolderSubject(db, folderId, '李强')
  addFolderSubject(db, folderId, { value: '李娟' })
  addFolderSubject(db, folderId, { value: '李强' })
  expect(write('李娟、李强、李军和李敏签字')).toBe('李某己、李某甲、李某乙和李某丙签字')
  deleteFolder(db, folderId)
  expect(JSON.stringify(db.prepare('SELECT * FROM person_letters').all())).not.toMatch(/[强军敏刚娟]/)
})

test('among many clients those of the case that a text is about are meant, and others only by their whole names', () => {
  addFolder('押金', ['秦晓燕', '西安佳悦里公寓管理有限公司'])
  addFolder('借款', ['白晓燕', '权志强', '赵海波', '宁波锦绣兰庭置业有限公司'])
  addFolder('工伤', ['姜海涛', '杭州临川置业有限公司', '义乌市宏图电器厂'])
  for (const [text, masked, answer, restored] of [
    ['晓燕的押金佳悦里没退', '秦某甲的押金甲公司没退', '秦某甲可以起诉', '秦晓燕可以起诉'],
    // Who is called 志强 there is no client of another case, nor is the estate another's.
    ['秦晓燕说室友志强住锦绣花园，海波也在', '秦某甲说室友小甲住锦绣花园，海某甲也在', '小甲可以作证', '志强可以作证'],
    ['秦晓燕问了赵　海　波和Zhao Haibo，临川没回', '秦某甲问了赵某甲和赵某甲，甲公司没回', '', ''],
    ['秦晓燕来过。海涛去对账，宏图的货款没到', '秦某甲来过。海某乙去对账，甲公司的货款没到', '', ''],
    // Likely it is the client, and maybe somebody else.
    ['志强不还钱', '权某甲不还钱', '可以起诉权某甲', '可以起诉志强'],
    ['晓燕不还钱', '白某甲不还钱', '可以起诉白某甲', '可以起诉晓燕'],
    ['白晓燕和秦晓燕都来了，晓燕先走', '白某甲和秦某甲都来了，小乙先走', '', ''],
  ] as const) {
    const state = beginPass(text, buildMaskRules(db))
    expect(maskText(text, state)).toBe(masked)
    expect(restoreText(answer, state)).toBe(restored)
  }
})

test('no client of whose case nothing tells takes an ordinary word, nor a committee the place', () => {
  addFolder('货款', ['昆山市开发区明天文具店'])
  addFolder('定金', ['昆山希望食品有限公司'])
  addFolder('借款', ['陈国庆'])
  addFolder('物业费', ['昆山市阳光花园业主委员会'])
  for (const text of ['明天下午两点开庭，原告希望被告书面道歉。国庆期间法院不开庭', '明天不开庭。她住在阳光花园']) {
    const state = beginPass(text, buildMaskRules(db))
    expect(maskText(text, state)).toBe(text)
    expect(state.doubts).toEqual([])
  }
  expect(write('希望食品没付款，国庆说他不知情，阳光花园业委会也没签字')).toBe(
    '乙公司没付款，陈某甲说他不知情，甲小区业委会也没签字',
  )
})

test('deleting a case or a party unmasks nobody whom another text names', () => {
  const folderId = addFolder('云栖酒店诉恒筑', ['周文涛', '贺兰', '恒泰集团'])
  const note = { title: '谈话', content: '周文涛说恒筑欠款，贺兰在场', tags: [], articleIds: [] }
  const { id } = createNote(db, note)
  removeFolderSubject(db, folderId, '贺兰')
  deleteFolder(db, folderId)
  const kept = [
    { value: '贺兰', kind: 'person' },
    { value: '周文涛', kind: 'person' },
    { value: '恒筑', kind: 'company' },
  ]
  expect(listKeptNames(db)).toEqual(kept)
  expect(buildMaskRules(db).force).toMatchObject(kept)
  expect(forgetKeptName(db, '贺兰')).toEqual(kept.slice(1))
  deleteNote(db, id)
  permanentlyDeleteNotes(db, [id])
  deleteFolder(db, addFolder('另案', []))
  expect(listKeptNames(db)).toEqual([])
})

test('to delete a case takes no longer with the names of hundreds that were deleted before', () => {
  const names = Array.from({ length: 300 }, (_, index) => `王${String.fromCharCode(0x5000 + index)}宇`)
  createNote(db, { title: '通讯录', content: `${'双方各执一份。'.repeat(200_000)}${names}`, tags: [], articleIds: [] })
  const measureDeletion = (parties: string[]) => {
    const folderId = addFolder('旧案', parties)
    return measureCpu(() => deleteFolder(db, folderId))
  }
  const first = measureDeletion(names.slice(0, 1))
  measureDeletion(names)
  expect(measureDeletion(names.slice(0, 1))).toBeLessThan(first * 10)
  expect(listKeptNames(db)).toHaveLength(names.length)
})

test('whom only a file in a bound directory may name stays known as long as the directory is bound', async () => {
  const directory = makeTestFolder()
  fs.writeFileSync(path.join(directory, '笔录.txt'), '黄河说他没有签字')
  const other = addFolder('租赁', [])
  await bindFolderDir(db, other, directory)
  deleteFolder(db, addFolder('货款', ['黄河']))
  expect(write('黄河与东方家政签约')).toMatch(/^黄某甲与/)
  unbindFolderDir(db, other, directory)
  deleteFolder(db, addFolder('另案', []))
  expect(listKeptNames(db)).toEqual([])
})

test('a case that gets its number for a name unmasks nobody whom another text names', () => {
  const folderId = addFolder('锦绣江南诉新东阳、恒筑买卖合同纠纷', [])
  createNote(db, { title: '催款', content: '发票寄给新东阳了，这笔钱锦绣江南认账', tags: [], articleIds: [] })
  updateFolder(db, folderId, { name: '（2026）沪0115民初88号' })
  expect(buildMaskRules(db).force.map(({ value }) => value)).toEqual(['锦绣江南', '新东阳'])
})

test('who stands in a note by a short form of his name stays known too', () => {
  const folderId = addFolder('货款', ['杭州临川置业有限公司', '欧阳明远', '恒泰集团'])
  createNote(db, { title: '谈话', content: '临川置业没付款，明远说下周付', tags: [], articleIds: [] })
  deleteFolder(db, folderId)
  expect(listKeptNames(db).map(({ value }) => value)).toEqual(['杭州临川置业有限公司', '欧阳明远'])
})

test('who stands in a note broken over lines, half in bold or colour, in traditional characters or as a tag stays known', () => {
  const names = ['黄河', '贺兰', '江南', '高峰', 'Linda Smith', '周文涛', '白云']
  const folderId = addFolder('货款', [...names, '恒泰集团'])
  const content = '黃\n河说**贺**兰在场，<c red>江</c>南也在，高​峯不在，LINDA\nSmith 也不在'
  createNote(db, { title: '谈话', content, tags: ['周文涛'], articleIds: [] })
  saveAiRecord(db, 'review', '摘要', { text: '白\n云到场' })
  deleteFolder(db, folderId)
  expect(listKeptNames(db).map(({ value }) => value)).toEqual(names)
})

test("who stands only in the source of a fact, the basis of a date or a checklist of one's own stays known too", () => {
  const folderId = addFolder('货款', ['周文涛', '贺兰', '恒泰集团', '欧阳明远'])
  const other = addFolder('租赁', [])
  saveFolderFact(db, other, { field: '电话', value: '13800138000', source: '周文涛的电话是13800138000' })
  addFolderAnchor(db, other, { anchorType: 'hearing', date: '2026-03-20', basis: '贺兰出庭作证' })
  createChecklistItem(db, 'lease', '保证人', '恒泰集团不得做保证人')
  deleteFolder(db, folderId)
  expect(listKeptNames(db).map(({ value }) => value)).toEqual(['周文涛', '贺兰', '恒泰集团'])
})

test("an exported folder letters its companies by its own roster, a newer folder's party too", () => {
  const folderId = addFolder('鼎川案', ['远景科技有限公司', '鼎川机电有限公司'])
  addFolder('蓝海案', ['蓝海科技有限公司', '远景科技有限公司'])
  expect(buildMaskRules(db, folderId).force.slice(0, 2)).toEqual([
    { value: '远景科技有限公司', kind: 'company', ordinal: 0 },
    { value: '鼎川机电有限公司', kind: 'company', ordinal: 1 },
  ])
})

test('what is replaced follows each change, and is made out only once in between', () => {
  const values = () => readMaskRules().force.map(({ value }) => value)
  const folderId = addFolder('货款', ['王海涛'])
  expect(values()).toEqual(['王海涛'])
  expect(readMaskRules()).toBe(readMaskRules())
  addFolderSubject(db, folderId, { value: '林晓雯' })
  expect(values()).toEqual(['王海涛', '林晓雯'])
  setPreferences({ maskForceTerms: ['北极星计划'] })
  expect(values()).toEqual(['王海涛', '林晓雯', '北极星计划'])
  db = useTestDatabase()
  expect(values()).toEqual(['北极星计划'])
})

test('nothing leaves while the parties can not be read', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  db.exec('DROP TABLE folder_subjects')
  expect(() => readMaskRules()).toThrow('本次材料未发送')
})

test('of what a request still contained, the words of statutes are left out, and numbers stay', () => {
  storeTestLaw(db, makeTestLaw('law', '信托贸易管理办法', [1]))
  const risks: MaskRisk[] = [
    { text: '信托贸易', reason: '', canAddTerm: true },
    { text: '刘总', reason: '', canAddTerm: true },
    { text: '123456789012345', reason: '', canAddTerm: false },
  ]
  createMaskAuditRecorder()({ feature: '合同审查', risks } as MaskAudit)
  expect(getLastMaskAudit()).toMatchObject({ feature: '合同审查', risks: risks.slice(1) })
})

/** As it goes out. */
function write(text: string): string {
  return maskText(text, beginPass(text, buildMaskRules(db)))
}

function addFolder(name: string, parties: string[]): string {
  vi.setSystemTime(Date.now() + 60_000)
  const { id } = createFolder(db, { name })
  for (const value of parties) addFolderSubject(db, id, { value })
  return id
}

test('a name that was pasted with invisible characters or blanks is the name as people type it', () => {
  addFolder('案', ['蓝鲸小铺\u200b', '王　明', 'Acme Ltd'])
  expect(buildMaskRules(db).force.map(({ value }) => value)).toEqual(['蓝鲸小铺', '王明', 'Acme Ltd'])
})
