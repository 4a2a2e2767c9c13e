import type { Database } from 'better-sqlite3'
import { beforeEach, expect, test } from 'vitest'
import type { SearchInput } from '../../shared/library/search'
import type { NoteInput } from '../../shared/notes/notes'
import { openTestDatabase } from '../database/testDatabase'
import { createCaseReference } from '../notes/caseReferences'
import { createNote, deleteNote } from '../notes/notes'
import { deleteLaw } from './laws'
import { retrieveQaSources } from './retrieval'
import { search, searchFacets } from './search'
import { makeTestLaw, storeTestLaw } from './testLaw'

let db: Database

beforeEach(() => {
  db = openTestDatabase()
})

test('a phrase is found whole though it was pasted with its quotation marks or the stop behind it', () => {
  storeArticles('damages', '违约条例', ['约定的违约金过高的，可以请求减少。'])
  for (const query of ['“违约金过高”', '"违约金过高"', '违约金过高。', '「违约金过高」，']) {
    expect(search(db, { query }).map(({ looseQuery }) => looseQuery)).toEqual([undefined])
  }
  expect(search(db, { query: '。' })).toHaveLength(1)
})

test('a law is found as the one that is named when its title is pasted with its marks and version', () => {
  const title = '最高人民法院关于适用《中华人民共和国民法典》有关担保制度的解释'
  storeArticles('pledges', title, ['担保物权消灭。'])
  const pasted = [`《${title}》`, '《担保制度解释》', `《${title.replace('《', '〈').replace('》', '〉')}》（2020年）`]
  for (const query of pasted) expect(search(db, { query })[0], query).toMatchObject({ id: 'pledges', isNamed: true })
})

test('every kind of hit says what it is and where it leads, in a fixed order', () => {
  storeArticles('lease-rules', '房屋租赁合同条例', ['租赁合同应当采用书面形式。'])
  const note = writeNote({ title: '押金', content: '**租赁合同**约定押金不退。', articleIds: ['lease-rules-0001'] })
  const reference = createCaseReference(db, {
    noteId: note.id,
    title: '王某诉李某',
    court: '示例市中级人民法院',
    caseNumber: '（2024）示01民终1号',
    relevance: '租赁合同的解除',
    tags: [],
  })

  const hits = search(db, { query: ' 租赁合同 ' })

  expect(hits).toEqual([
    {
      id: 'lease-rules-0001',
      type: 'article',
      title: '房屋租赁合同条例 第一条',
      subtitle: '第一章 总则',
      snippet: '租赁合同应当采用书面形式。',
      status: 'effective',
    },
    {
      id: note.id,
      type: 'note',
      title: '押金',
      subtitle: '个人笔记',
      snippet: '租赁合同约定押金不退。',
      targetArticleId: 'lease-rules-0001',
    },
    {
      id: reference.id,
      type: 'case',
      title: '王某诉李某',
      subtitle: '（2024）示01民终1号 · 示例市中级人民法院',
      snippet: '租赁合同的解除',
      targetArticleId: 'lease-rules-0001',
      targetNoteId: note.id,
    },
    {
      id: 'lease-rules',
      type: 'law',
      title: '房屋租赁合同条例',
      subtitle: '地方性法规',
      snippet: '示例市人民代表大会常务委员会',
      status: 'effective',
    },
  ])
  expect(search(db, { query: '租赁' }).map((hit) => hit.type)).toEqual(['article', 'note', 'case', 'law'])
  expect(search(db, { query: '租赁合同', type: 'case' })).toEqual([hits[2]])
})

test('a note is found by its tag, however short', () => {
  const note = writeNote({ title: '会见', content: '当事人到所。', tags: ['租赁', '租赁合同'] })
  for (const query of ['租赁', '租赁合同']) expect(search(db, { query }).map(({ id }) => id)).toEqual([note.id])
})

test('a short word is looked for in what a note shows, not in its marks and addresses', () => {
  const image = '![](kestrane-att://3f58-a1 =480x)'
  const note = writeNote({ title: '', content: `<c red>租</c>金每月五千元。\n${image}` })
  expect(search(db, { query: '租金' })).toMatchObject([{ id: note.id, snippet: '租金每月五千元。' }])
  for (const query of ['48', '58', 're']) expect(search(db, { query }), query).toEqual([])
})

test('a case number is found whichever brackets and blanks it has', () => {
  const note = writeNote({ title: '判例', content: '参见（2023）京01民初1003号。' })
  const { id } = createCaseReference(db, {
    noteId: note.id,
    title: '某案',
    caseNumber: '(2022)沪0115民初1号',
    tags: [],
  })
  const find = (query: string) => exactHits({ query }).map((hit) => hit.id)
  for (const query of ['(2023)京01民初1003号', '（2023）京01民初1003号']) expect(find(query)).toEqual([note.id])
  for (const query of ['(2022)沪0115民初1号', '（2022）沪0115民初1号']) expect(find(query)).toEqual([id])
  const spaced = writeNote({ title: '庭审', content: '（2024）浙 0106 民初 888 号，法官要求补证。' })
  for (const query of ['(2024)浙0106民初888号', '浙0106民初888']) expect(find(query)).toEqual([spaced.id])
})

test('a citation finds its article first, however it is written', () => {
  storeArticles('labour-law', '中华人民共和国劳动合同法', [
    '第二条没有规定的，依照本法。',
    '用人单位应当支付劳动报酬。',
  ])
  storeArticles('other-law', '劳动合同法 2 实施条例', ['依照劳动合同法 2 执行。'])
  for (const query of ['劳动合同法 2', '劳动合同法2', '《劳动合同法》第2条', '劳动合同法第二条第一款']) {
    expect(search(db, { query })[0]?.id, query).toBe('labour-law-0002')
  }
  expect(search(db, { query: '合同法第二条' })).toEqual([])
})

test('words parted by blanks are found together, wherever each of them stands', () => {
  storeArticles('trial-rules', '劳动合同条例', [
    '在试用期中，用人单位不得随意解除合同。',
    '试用期不得超过六个月。',
    '劳动者可以解除合同。',
  ])
  const note = writeNote({ title: '试用期', content: '解除时要说明理由。' })
  const find = (query: string) => exactHits({ query }).map(({ id }) => id)
  expect(find('试用期 解除')).toEqual(['trial-rules-0001', note.id])
  expect(find('用人 解除')).toEqual(['trial-rules-0001'])
  expect(find('劳动合同条例　六个月')).toEqual(['trial-rules-0002'])
  expect(find('劳动 条例')).toContain('trial-rules')
  expect(exactHits({ query: '试用期 解除', status: 'repealed' }).map(({ id }) => id)).toEqual([note.id])
})

test('a query that stands in no article finds those with most of its words, behind what has it whole', () => {
  storeArticles('rules', '家庭生活条例', ['离婚时分割共同财产。', '离婚应当登记。'])
  storeArticles('code', '家庭法典', ['离婚时，财产由双方协议分割。'], { category: '法律' })
  const note = writeNote({ title: '离婚财产分割', content: '' })
  expect(search(db, { query: '离婚财产分割' }).map(({ id, looseQuery }) => [id, looseQuery])).toEqual([
    [note.id, undefined],
    ['code-0001', '离婚 财产 分割'],
    ['rules-0001', '离婚 财产 分割'],
  ])
  expect(search(db, { query: '家庭条例' })[0]?.id).toBe('rules')
})

test('a hit tells when its article or law is no longer in force', () => {
  const texts = ['租赁合同。', '租赁合同。']
  storeArticles('rules', '示例规则', texts)
  storeArticles('rules', '示例规则', texts.slice(1))
  storeArticles('old', '旧租赁合同条例', texts.slice(1), { status: 'amended' })
  expect(search(db, { query: '租赁合同' }).map((hit) => [hit.id, hit.status])).toEqual([
    ['old-0001', 'amended'],
    ['rules-0001', 'effective'],
    ['rules-0002', 'repealed'],
    ['old', 'amended'],
  ])
  const labels = retrieveQaSources(db, ['租赁合同'], []).map((source) => source.label)
  expect(labels).toEqual(['《旧租赁合同条例》第一条（已被修改）', '《示例规则》第一条', '《示例规则》第二条（已废止）'])
})

test('a query is taken literally, whatever its characters', () => {
  storeArticles('rates', '利率规定', ['利率不得超过100%。', '利率为1000元。', '代码为A_B。', '代码为ACB。'])

  const cases = [
    { query: '100%', finds: ['rates-0001'] },
    { query: '100%\u200b', finds: ['rates-0001'] },
    { query: '0%', finds: ['rates-0001'] },
    { query: 'A_B', finds: ['rates-0003'] },
    { query: '_B', finds: ['rates-0003'] },
    { query: '%', finds: ['rates-0001'] },
    { query: '"OR', finds: [] },
    { query: '利率\0', finds: [] },
    { query: '利率为\0', finds: [] },
    { query: '利'.repeat(20_000), finds: [] },
    { query: '  ', finds: [] },
  ]
  for (const { query, finds } of cases) expect(articleIds({ query }), query.slice(0, 9)).toEqual(finds)
})

test('an abbreviated statute is found by its full name too', () => {
  storeArticles('rules', '示例规则', ['依照民事诉讼法的规定。', '依照民诉法的规定。', '依照刑事诉讼法的规定。'])

  expect(articleIds({ query: '民诉法' }).sort()).toEqual(['rules-0001', 'rules-0002'])
  expect(articleIds({ query: '民诉' })).toEqual(['rules-0001', 'rules-0002'])
  // Only one abbreviation of a query is widened: no article has this one as it stands.
  expect(articleIds({ query: '民诉、刑诉' })).toEqual([])
})

test('a title within a title is found in the marks of a citation', () => {
  storeArticles('rules', '关于适用《租赁法》的解释', ['依照《租赁法》的规定。'])
  expect(search(db, { query: '适用〈租赁法〉的解释' }).map((hit) => hit.id)).toEqual(['rules', 'rules-0001'])
})

test('the law filter narrows articles and laws, and leaves notes as they are', () => {
  storeArticles('old', '旧租赁条例', ['租赁合同。'], { status: 'repealed', effectiveDate: '' })
  storeArticles('new', '新租赁条例', ['租赁合同。'], { effectiveDate: '2024-05-01' })
  const note = writeNote({ title: '租赁合同', content: '' })

  const find = (input: Omit<SearchInput, 'query'>) => search(db, { query: '租赁合同', ...input }).map((hit) => hit.id)

  expect(find({ status: 'repealed' })).toEqual(['old-0001', note.id])
  expect(find({ effectiveFrom: '2024-05-01' })).toEqual(['new-0001', note.id])
  expect(find({ effectiveTo: '2024-04-30' })).toEqual(['old-0001', note.id])
  expect(search(db, { query: '租赁', type: 'law', status: 'effective' }).map((hit) => hit.id)).toEqual(['new'])
})

test('nothing in the trash is found, by the index or by a scan', () => {
  storeArticles('rules', '示例规则', ['租赁合同。'])
  const note = writeNote({ title: '租赁合同', content: '租赁合同' })
  createCaseReference(db, { noteId: note.id, title: '租赁合同案', tags: [] })
  deleteLaw(db, 'rules')
  deleteNote(db, note.id)

  expect([...search(db, { query: '租赁合同' }), ...search(db, { query: '租赁' })]).toEqual([])
})

test('among sixty hits each kind has its places: what mentions a law leaves the law itself in sight', () => {
  storeArticles('other-rules', '某市租赁合同法实施办法', [])
  storeArticles('rules', '租赁合同法', Array(40).fill('租赁合同法。'))
  for (let count = 0; count < 40; count++) writeNote({ title: '租赁合同法', content: '' })

  const hits = search(db, { query: '租赁合同法' })

  expect(hits.map((hit) => hit.type)).toEqual(['law', ...Array(30).fill('article'), ...Array(28).fill('note'), 'law'])
  expect(hits[0]).toMatchObject({ id: 'rules', isNamed: true })
  expect(search(db, { query: '租赁法', type: 'law' })).toMatchObject([{ id: 'rules' }])
})

test('what has the query as it stands is never told among those that lack it, however many there are', () => {
  storeArticles('rules', '某市文明条例', Array(40).fill('不得高空抛物。'))
  for (const title of Array(40).fill('高空抛物案')) writeNote({ title, content: '' })
  expect(search(db, { query: '高空抛物' }).filter(({ looseQuery }) => looseQuery)).toEqual([])
})

test('where only regulations have the words of a query, the articles of statutes that have most of them follow', () => {
  storeArticles('rules', '某市文明条例', Array(12).fill('不得高空抛物。'))
  storeArticles('code', '示例法典', ['禁止从高空抛掷物品。', '出租人交付房屋。'], { category: '法律' })
  expect(search(db, { query: '高空抛物', type: 'article' }).at(-1)).toMatchObject({
    id: 'code-0001',
    looseQuery: '高空 抛物',
  })
})

test('the facets count the laws on the desk', () => {
  for (const [id, status, issuingAuthority] of [
    ['a', 'effective', '国务院'],
    ['b', 'effective', ''],
    ['c', '', '国务院'],
    ['d', 'repealed', '国务院'],
  ] as const) {
    storeArticles(id, id, [], { status, issuingAuthority })
  }
  deleteLaw(db, 'd')

  expect(searchFacets(db)).toEqual({
    statuses: [
      { value: 'effective', count: 2 },
      { value: '', count: 1 },
    ],
    authorities: [{ value: '国务院', count: 2 }],
  })
})

function storeArticles(id: string, title: string, texts: string[], fields = {}) {
  const law = makeTestLaw(
    id,
    title,
    ['第一章 总则', ...texts.keys()].map((entry) => (typeof entry === 'number' ? entry + 1 : entry)),
  )
  for (const [index, text] of texts.entries()) Object.assign(law.articles[index] ?? {}, { text })
  storeTestLaw(db, { ...law, ...fields })
}

function writeNote(input: Pick<NoteInput, 'title' | 'content'> & Partial<NoteInput>) {
  return createNote(db, { tags: [], articleIds: [], ...input })
}

/** Those that have the query as it stands. */
function exactHits(input: SearchInput) {
  return search(db, input).filter(({ looseQuery }) => !looseQuery)
}

function articleIds(input: SearchInput) {
  return exactHits({ ...input, type: 'article' }).map((hit) => hit.id)
}
