import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { measureCpu } from '../base/testCpu'
import { openTestDatabase } from '../database/testDatabase'
import { makeTestLaw, storeTestLaw } from '../library/testLaw'
import { bindFolderDir } from './directories'
import { addFolderAnchor } from './events'
import { deleteFolderFact, listFolderFacts, saveFolderFact } from './facts'
import {
  addFolderItem,
  createFolder,
  deleteFolder,
  findFolders,
  foldersForTarget,
  getFolderDetail,
  listFolders,
  removeFolderItem,
  updateFolder,
} from './folders'
import { addFolderSubject, isStatuteVocabulary, listAllSubjects, removeFolderSubject } from './subjects'

let db: ReturnType<typeof openTestDatabase>

beforeEach(() => {
  db = openTestDatabase()
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-02T01:00:00Z') })
})
afterEach(() => {
  vi.useRealTimers()
})

test('the folder last worked on comes first', () => {
  const first = createFolder(db, { name: ' 王某诉鼎川 ', description: ' 货款 ' })
  const second = createFolder(db, { name: '劳动争议' })
  expect(first).toMatchObject({ name: '王某诉鼎川', description: '货款', articleCount: 0, noteCount: 0 })
  expect(listFolders(db).map(({ id }) => id)).toEqual([second.id, first.id])

  nextMinute()
  addFolderItem(db, first.id, 'article', 'some-article')
  expect(listFolders(db).map(({ id }) => id)).toEqual([first.id, second.id])
  expect(updateFolder(db, first.id, { name: '王某诉鼎川（二审）' }).description).toBe('货款')
})

test('a client is found by the name of the case, by its roster and by its records', () => {
  const lease = createFolder(db, { name: '临川置业租赁案', description: '押金未退' })
  const sale = createFolder(db, { name: '买卖合同案' })
  addFolderSubject(db, sale.id, { value: '临川置业有限公司' })
  saveFolderFact(db, sale.id, { field: '案号', value: '（2026）临0101民初77号' })
  const find = (words: string) => findFolders(db, words).map(({ id }) => id)
  expect(find('临川置业').sort()).toEqual([lease.id, sale.id].sort())
  expect(find('临川 押金')).toEqual([lease.id])
  expect(find('民初77')).toEqual([sale.id])
  addFolderSubject(db, sale.id, { value: '阿依古丽·买买提' })
  addFolderSubject(db, sale.id, { value: '宏发五金厂' })
  expect(findFolders(db, '昆山市宏发五金厂').map(({ matches }) => matches)).toEqual([['宏发五金厂']])
  for (const words of ['临川置业、阿依古丽', '阿依古丽•买买提']) expect(find(words)).toEqual([sale.id])
  for (const words of ['临川公司', '临川置业公司']) expect(find(words)).toContain(sale.id)
  expect(find('置业公司')).toEqual([])
  expect(find('杭州临川置业有限公司').sort()).toEqual([lease.id, sale.id].sort())
  expect(findFolders(db, '临川')[0]?.matches).toEqual(['临川置业有限公司'])
  saveFolderFact(db, sale.id, { field: '联系电话', value: '13857432208', source: '其妻孙丽娟13857432208' })
  addFolderAnchor(db, sale.id, { anchorType: 'hearing', date: '2027-01-14', basis: '传票，证人林晓燕到庭' })
  expect(findFolders(db, '孙丽娟')[0]?.matches).toEqual(['其妻孙丽娟13857432208'])
  expect(findFolders(db, '林晓燕')[0]?.matches).toEqual(['传票，证人林晓燕到庭'])
  expect([...find('张三'), ...find(' ')]).toEqual([])
})

test('a description keeps what two windows have written in it, and a name what one has changed', () => {
  const { id } = createFolder(db, { name: '王某诉鼎川', description: '货款' })
  const from = { name: '王某诉鼎川', description: '货款' }
  updateFolder(db, id, { name: '王某诉鼎川（二审）', description: '货款，九月开庭' }, from)
  const { name, description } = updateFolder(db, id, { ...from, description: '欠付货款' }, from)
  expect([name, description]).toEqual(['王某诉鼎川（二审）', '欠付货款，九月开庭'])
})

test('a folder needs a name and must exist to be changed', () => {
  const folder = createFolder(db, { name: '案件' })
  expect(() => createFolder(db, { name: ' ' })).toThrow('案件夹名称不能为空')
  expect(() => updateFolder(db, folder.id, { name: '' })).toThrow('案件夹名称不能为空')
  for (const change of [
    () => updateFolder(db, 'gone', { name: '案件' }),
    () => getFolderDetail(db, 'gone'),
    () => addFolderItem(db, 'gone', 'note', 'some-note'),
    () => addFolderSubject(db, 'gone', { value: '王海涛' }),
    () => saveFolderFact(db, 'gone', { field: '案由', value: '借贷' }),
  ]) {
    expect(change).toThrow('Folder not found: gone')
  }
  deleteFolder(db, 'gone')
})

test('a folder shows its articles in reading order and its notes outside the trash', () => {
  storeTestLaw(db, makeTestLaw('law-b', '乙法', [2, 1]))
  storeTestLaw(db, makeTestLaw('law-a', '丙法', [1]))
  const { id } = createFolder(db, { name: '案件' })
  for (const articleId of ['law-b-0001', 'law-a-0001', 'law-b-0002', 'law-b-0002']) {
    addFolderItem(db, id, 'article', articleId)
  }
  insertNote('older', '2026-03-01T00:00:00Z')
  insertNote('newer', '2026-03-02T00:00:00Z')
  for (const noteId of ['older', 'newer', 'never-existed']) addFolderItem(db, id, 'note', noteId)

  const detail = getFolderDetail(db, id)
  expect(detail.articles.map((article) => article.id)).toEqual(['law-a-0001', 'law-b-0002', 'law-b-0001'])
  expect(detail.notes.map((note) => note.id)).toEqual(['newer', 'older'])
  expect(detail.folder).toMatchObject({ articleCount: 3, noteCount: 2 })

  db.prepare(`UPDATE notes SET is_deleted = 1 WHERE id = 'newer'`).run()
  expect(getFolderDetail(db, id).notes.map((note) => note.id)).toEqual(['older'])
  expect(getFolderDetail(db, id).folder.noteCount).toBe(1)
  expect(foldersForTarget(db, 'note', 'newer')).toEqual([id])

  removeFolderItem(db, id, 'note', 'older')
  expect(foldersForTarget(db, 'note', 'older')).toEqual([])
  expect(() => foldersForTarget(db, 'law' as 'note', 'law-a')).toThrow('Invalid folder target type')
})

test('deleting a folder takes along all that was entered in it, and no note', async () => {
  const { id } = createFolder(db, { name: '案件' })
  insertNote('note', '2026-03-01T00:00:00Z')
  addFolderItem(db, id, 'note', 'note')
  addFolderSubject(db, id, { value: '王海涛' })
  saveFolderFact(db, id, { field: '案由', value: '借贷' })
  await bindFolderDir(db, id, import.meta.dirname)

  deleteFolder(db, id)

  const count = (table: string) => db.prepare(`SELECT COUNT(*) FROM ${table}`).pluck().get()
  for (const table of ['folder_items', 'folder_subjects', 'folder_facts', 'folder_dirs', 'folder_files']) {
    expect(count(table), table).toBe(0)
  }
  expect(count('folder_files_fts')).toBe(0)
  expect(count('notes')).toBe(1)
})

const subjectCases = [
  { value: ' 王海涛 ', kind: 'person', why: 'a short name' },
  { value: '欧阳明华', kind: 'person', why: 'four characters' },
  { value: '鼎川公司', kind: 'company', why: 'an organisation word' },
  { value: '鼎盛兴旺达', kind: 'company', why: 'five characters' },
  { value: '阿卜杜拉江', kind: 'person', why: 'nothing but sounds' },
  { value: '恒泰', kind: 'company', why: 'the sound of a brand' },
]

for (const { value, kind, why } of subjectCases) {
  test(`${value} is taken for a ${kind}: ${why}`, () => {
    const { id } = createFolder(db, { name: '案件' })
    expect(addFolderSubject(db, id, { value })).toMatchObject([{ value: value.trim(), kind, role: '' }])
  })
}

test('several parties typed at once are several', () => {
  const { id } = createFolder(db, { name: '案件' })
  expect(addFolderSubject(db, id, { value: '张伟、鼎川公司，李娜', role: '被告' })).toMatchObject([
    { value: '张伟', kind: 'person', role: '被告' },
    { value: '鼎川公司', kind: 'company', role: '被告' },
    { value: '李娜', kind: 'person', role: '被告' },
  ])
})

test.each([
  ['周敏 吴涛', ['周敏', '吴涛']],
  ['周敏,吴涛和郑海燕', ['周敏', '吴涛', '郑海燕']],
  ['周 敏', ['周敏']],
  ['欧阳 娜娜', ['欧阳娜娜']],
  ['沈阳和平护理院', ['沈阳和平护理院']],
  ['王和平', ['王和平']],
  ['Hansel, Inc.', ['Hansel, Inc.']],
])('%s on the roster', (value, names) => {
  const { id } = createFolder(db, { name: '案件' })
  expect(addFolderSubject(db, id, { value }).map((subject) => subject.value)).toEqual(names)
})

test.each([
  { typed: '原告 赵六', name: '赵六', role: '原告' },
  { typed: '被告一：江河、陈静', name: '江河', role: '被告一' },
  { typed: '第三人赵六', name: '赵六', role: '第三人' },
  { typed: '鼎川机电有限公司（被告）', name: '鼎川机电有限公司', role: '被告' },
  { typed: '当事人传媒有限公司', name: '当事人传媒有限公司', role: '' },
  { typed: '金泰投资（有限合伙）', name: '金泰投资（有限合伙）', role: '' },
])('$typed on the roster is $name, who is looked for in all texts', ({ typed, name, role }) => {
  const { id } = createFolder(db, { name: '案件' })
  expect(addFolderSubject(db, id, { value: typed })[0]).toMatchObject({ value: name, role })
  expect(addFolderSubject(db, id, { value: name, role: '担保人' })[0]).toMatchObject({ value: name, role: '担保人' })
})

test('a party keeps its place on the roster, by which companies are lettered', () => {
  const { id } = createFolder(db, { name: '案件' })
  addFolderSubject(db, id, { value: '鼎川公司' })
  addFolderSubject(db, id, { value: '蓝天公司' })
  nextMinute()
  const roster = addFolderSubject(db, id, { value: '鼎川公司', kind: 'person', role: ' 原告 ' })
  expect(roster).toMatchObject([
    { value: '鼎川公司', kind: 'person', role: '原告' },
    { value: '蓝天公司', kind: 'company', role: '' },
  ])
  expect(removeFolderSubject(db, id, '鼎川公司')).toHaveLength(1)
  expect(() => addFolderSubject(db, id, { value: ' 王 ' })).toThrow('主体名称至少两个字')
  expect(() => addFolderSubject(db, id, { value: '王'.repeat(41) })).toThrow('主体名称过长，请只填名称本身')
  expect(() => addFolderSubject(db, id, { value: '江河 138 1234 5678' })).toThrow('请只填名称本身，证件号和电话')
  expect(addFolderSubject(db, id, { value: '王'.repeat(40) })).toHaveLength(2)
})

test('a party or fact that was deleted by mistake comes back to its place, by which a form takes the first case number', () => {
  const { id } = createFolder(db, { name: '案件' })
  // All in one moment.
  const roster = addFolderSubject(db, id, { value: '鼎川公司、蓝天公司' })
  for (const value of ['（2026）浙0203民初9号', '（2026）浙02民终88号'])
    saveFolderFact(db, id, { field: '案号', value })
  const facts = listFolderFacts(db, id)
  const [party, fact] = [roster[0], facts[0]]
  if (!party || !fact) throw new Error('Nothing to delete')
  removeFolderSubject(db, id, party.value)
  deleteFolderFact(db, id, fact.id)
  nextMinute()
  expect(addFolderSubject(db, id, party)).toEqual(roster)
  expect(saveFolderFact(db, id, fact).map(({ value }) => value)).toEqual(facts.map(({ value }) => value))
})

test('a party of several folders is listed once, as the folder last worked on has it', () => {
  const first = createFolder(db, { name: '一案' })
  const second = createFolder(db, { name: '二案' })
  addFolderSubject(db, first.id, { value: '鼎川公司', role: '原告' })
  nextMinute()
  addFolderSubject(db, second.id, { value: '鼎川公司', role: '被告' })
  addFolderSubject(db, second.id, { value: '王海涛' })
  expect(listAllSubjects(db)).toEqual([
    { folderIds: [second.id, first.id], value: '鼎川公司', kind: 'company', role: '被告' },
    { folderIds: [second.id], value: '王海涛', kind: 'person', role: '' },
  ])
  nextMinute()
  saveFolderFact(db, first.id, { field: '案由', value: '货款' })
  expect(listAllSubjects(db).map(({ folderIds: [latest] }) => latest)).toEqual([first.id, second.id])
})

test('parties named in the texts are suggested, but no term of a statute and no party of the roster', () => {
  storeTestLaw(db, makeTestLaw('law-a', '示例信托公司管理办法', [1]))
  const { id } = createFolder(db, { name: '王海先生的案件', description: '甲方：鼎川公司，乙方：示例信托公司' })
  insertNote('note', '2026-03-01T00:00:00Z', '会谈', '原告李娜，被告张三')
  addFolderItem(db, id, 'note', 'note')
  addFolderSubject(db, id, { value: '张三' })
  expect(getFolderDetail(db, id).subjectSuggestions).toEqual([
    { value: '鼎川公司', kind: 'company', role: '' },
    { value: '王海', kind: 'person', role: '' },
    { value: '李娜', kind: 'person', role: '' },
  ])
})

test('only names are offered for the roster, which counts in all cases', () => {
  const { id } = createFolder(db, { name: '货款', description: '原告连夜搬，被告房屋漏水。甲方于到货后付款。' })
  const sentence = '原告王海涛与被告鼎川公司买卖合同纠纷，被告尚欠货款128万元。原告于判决生效后十日内申请执行。'
  insertNote('note', '2026-03-01T00:00:00Z', '会谈', sentence)
  addFolderItem(db, id, 'note', 'note')
  expect(getFolderDetail(db, id).subjectSuggestions.map(({ value }) => value)).toEqual(['鼎川公司', '王海涛'])
})

test('the texts of a large case are read for names once, not at each click', () => {
  const { id } = createFolder(db, { name: '货款' })
  const sentence = '王建国经理表示鼎川机电有限公司愿意和解，但要求扣除10%。我方律师陈晓东建议先发函。'
  for (let index = 0; index < 30; index++) {
    insertNote(`note ${index}`, '2026-03-01T00:00:00Z', `会谈 ${index}`, sentence.repeat(20))
    addFolderItem(db, id, 'note', `note ${index}`)
  }
  const first = measureCpu(() => getFolderDetail(db, id))
  expect(measureCpu(() => getFolderDetail(db, id))).toBeLessThan(first / 4)
})

const vocabularyCases = [
  { term: '信托公司', isVocabulary: true, why: 'printed in a statute' },
  { term: '鼎川公司', isVocabulary: false, why: 'in none' },
  { term: '远帆公司', isVocabulary: false, why: "only in by-laws of the user's own" },
  { term: '信托', isVocabulary: false, why: 'too short for the index' },
  { term: '"信托公司"', isVocabulary: false, why: 'quoted words are no term, even where a statute quotes them' },
  { term: '信托* OR 公司', isVocabulary: false, why: 'a text is no search expression' },
]

for (const { term, isVocabulary, why } of vocabularyCases) {
  test(`${term} is ${isVocabulary ? '' : 'no '}statute vocabulary: ${why}`, () => {
    storeTestLaw(db, makeTestLaw('law-a', '示例"信托公司"管理办法', [1]))
    storeTestLaw(db, makeTestLaw('by-laws', '北京远帆公司章程', [1]), 'import')
    expect(isStatuteVocabulary(db, term)).toBe(isVocabulary)
  })
}

test('a library that can not be asked makes no name a legal term', () => {
  db.exec('DROP TABLE articles_fts')
  expect(isStatuteVocabulary(db, '信托公司')).toBe(false)
})

test('the same value is one fact with the newest source, another value a second fact', () => {
  const { id } = createFolder(db, { name: '案件' })
  const [first] = saveFolderFact(db, id, { field: ' phone ', value: ' 13800000000 ', source: '手记' })
  nextMinute()
  saveFolderFact(db, id, { field: 'phone', value: '13800000000', method: 'rule', confidence: 0.5 })
  const facts = saveFolderFact(db, id, { field: 'phone', value: '13900000000' })
  expect(facts).toHaveLength(2)
  expect(facts[0]).toEqual({
    ...first,
    source: '',
    method: 'rule',
    confidence: 0.5,
    updatedAt: new Date().toISOString(),
  })
  expect(deleteFolderFact(db, id, first?.id ?? '')).toEqual([facts[1]])
  expect(() => saveFolderFact(db, id, { field: '案由', value: ' ' })).toThrow('事实的字段名与值都不能为空')
})

test('a model can not supply a fact that a rule can check', () => {
  const { id } = createFolder(db, { name: '案件' })
  const fact = { field: 'idCard', value: '11010519491231002X' }
  expect(() => saveFolderFact(db, id, { ...fact, method: 'llm' })).toThrow('「idCard」是可校验字段')
  expect(saveFolderFact(db, id, { ...fact, method: 'rule' })).toHaveLength(1)
  expect(saveFolderFact(db, id, { field: '争议焦点', value: '是否违约', method: 'llm' })).toHaveLength(2)
})

function nextMinute(): void {
  vi.setSystemTime(Date.now() + 60_000)
}

function insertNote(id: string, updatedAt: string, title = '', content = ''): void {
  db.prepare('INSERT INTO notes (id, title, content, created_at, updated_at) VALUES (?, ?, ?, ?, ?)').run(
    id,
    title,
    content,
    updatedAt,
    updatedAt,
  )
}
