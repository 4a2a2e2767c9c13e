import type { Database } from 'better-sqlite3'
import { beforeEach, expect, test } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import { createCaseReference } from '../notes/caseReferences'
import { createNote } from '../notes/notes'
import { findCasesByKeywords } from './keywordSearch'
import { retrieveQaSources, searchCaseFactsHits } from './retrieval'
import { makeTestLaw, storeTestLaw } from './testLaw'

let db: Database

beforeEach(() => {
  db = openTestDatabase()
  const law = makeTestLaw('lease', '示例市房屋租赁条例', [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12])
  for (const article of law.articles) article.text = `押金${'等'.repeat(article.articleNumber)}。`
  Object.assign(law.articles[11] ?? {}, { text: '押金与违约金并用。' })
  storeTestLaw(db, law)
})

test('the sources come in their order: named articles, found ones, notes, guiding cases, recorded cases', () => {
  const note = createNote(db, { title: '押金', content: ' 押金不退 ', tags: [], articleIds: [] })
  const empty = createNote(db, { title: '押金空白', content: '', tags: [], articleIds: [] })
  createCaseReference(db, { noteId: empty.id, title: '押金案', summary: '要旨', quote: '原文', tags: [] })
  storeGuidingCase(7, '押金返还纠纷案', '押金应当返还。')
  storeGuidingCase(8, '押金无要旨案', ' ')

  const sources = retrieveQaSources(
    db,
    ['押金', ' '],
    [
      { lawTitle: '房屋租赁条例', articleNumber: 12 },
      { lawTitle: '房屋租赁条例', articleNumber: 12 },
      { lawTitle: '房屋租赁条例', articleNumber: 99 },
    ],
  )

  const found = [1, 2, 3, 4, 5, 6].map((number) => `lease-${String(number).padStart(4, '0')}`)
  expect(sources.map((source) => source.targetId)).toEqual(['lease-0012', ...found, note.id, 'guiding-7', empty.id])
  expect(sources.filter((source) => !found.includes(source.targetId))).toEqual([
    {
      kind: 'article',
      targetId: 'lease-0012',
      label: '《示例市房屋租赁条例》第十二条',
      excerpt: '押金与违约金并用。',
      isNamed: true,
    },
    { kind: 'note', targetId: note.id, label: '个人笔记《押金》', excerpt: '押金不退' },
    { kind: 'case', targetId: 'guiding-7', label: '指导性案例第7号：押金返还纠纷案', excerpt: '押金应当返还。' },
    { kind: 'note', targetId: empty.id, label: '你记录的案例《押金案》', excerpt: '要旨\n原文' },
  ])
})

test('a question for cases gets those of the gazette too', () => {
  const store = db.prepare(`
    INSERT INTO gazette_cases (id, title, category, issue_year, issue_no, case_number, court, doc_type, summary, body, source_url)
    VALUES (?, '罗某租赁合同纠纷案', '', 2025, 1, '', '', '', ?, '', '')`)
  store.run('gazette-1', '出租人不得更换门锁。')
  store.run('gazette-2', '')
  storeGuidingCase(7, '更换门锁案', '应当先行催告。')
  const excerpt = '出租人不得更换门锁。'
  expect(retrieveQaSources(db, ['租赁合同', '门锁'], [])).toEqual([
    { kind: 'gazetteCase', targetId: 'gazette-1', label: '公报案例：罗某租赁合同纠纷案', excerpt },
    { kind: 'case', targetId: 'guiding-7', label: '指导性案例第7号：更换门锁案', excerpt: '应当先行催告。' },
  ])
})

test('a long note is read where the keywords stand, and both the lawyer and the model see that there is more', () => {
  const content = `${'开场白。'.repeat(1000)}竞业限制补偿金按月支付。${'其他。'.repeat(1000)}`
  createNote(db, { title: '会谈', content, tags: [], articleIds: [] })
  const [source] = retrieveQaSources(db, ['竞业限制补偿金', '会谈'], [])
  expect(source?.label).toBe('个人笔记《会谈》（节选，全文 7,012 字）')
  expect(source?.excerpt).toMatch(/^….*竞业限制补偿金按月支付。.*…$/s)
})

test('an article that several keywords find comes first, and nine articles at most are there', () => {
  const find = (keywords: string[], numbers: number[] = []) => {
    const refs = numbers.map((articleNumber) => ({ lawTitle: '房屋租赁条例', articleNumber }))
    return retrieveQaSources(db, keywords, refs).map((source) => Number(source.targetId.slice(-4)))
  }

  expect(find(['押金', '违约金', '并用', '坏\0字'])).toEqual([12, 1, 2, 3, 4, 5, 6])
  expect(find(['押金'], [8, 9, 10, 11, 7])).toEqual([8, 9, 10, 11, 7, 1, 2, 3, 4])
  expect(find([])).toEqual([])
})

test('the article that holds all keywords comes first, though each of them has better hits', () => {
  const numbers = Array.from({ length: 21 }, (_, index) => index + 1)
  const law = makeTestLaw('sale', '示例市买卖条例', numbers)
  for (const article of law.articles) article.text = article.articleNumber % 2 ? '违约责任。' : '解除合同。'
  Object.assign(law.articles[20] ?? {}, { text: `${'当事人应当依照诚信原则行事。'.repeat(2)}解除合同不影响违约责任。` })
  storeTestLaw(db, law)
  expect(retrieveQaSources(db, ['违约责任', '解除合同'], [])[0]?.targetId).toBe('sale-0021')
})

test('a statute is found though it words the matter otherwise', () => {
  const law = makeTestLaw('labour', '劳动合同法', [38])
  Object.assign(law.articles[0] ?? {}, { text: '用人单位未依法为劳动者缴纳社会保险费的，劳动者可以解除劳动合同。' })
  storeTestLaw(db, { ...law, category: '法律' })
  expect(retrieveQaSources(db, ['未缴纳社会保险费'], [])[0]?.targetId).toBe('labour-0038')
  const sources = retrieveQaSources(db, ['押金', '被迫辞职'], [], ['单位未依法缴纳社会保险费劳动者可以解除合同'])
  expect(sources[0]?.targetId).toBe('labour-0038')
})

test('the hits for an issue hold eight articles and four guiding cases', () => {
  for (const number of [1, 2, 3, 4, 5, 6]) storeGuidingCase(number, `押金案${number}`, `${'理'.repeat(number * 30)}`)

  const hits = searchCaseFactsHits(db, ['押金', '违约金'])

  expect(hits.articles).toHaveLength(8)
  // It holds both words.
  expect(hits.articles[0]).toEqual({
    articleId: 'lease-0012',
    lawTitle: '示例市房屋租赁条例',
    displayNumber: '第十二条',
    status: 'effective',
    snippet: '押金与违约金并用。',
  })
  expect(hits.cases.map((hit) => hit.number)).toEqual([6, 5, 4, 3])
  expect(hits.cases[0]?.snippet).toBe(`${'理'.repeat(120)}…`)
  expect(searchCaseFactsHits(db, [])).toEqual({ articles: [], cases: [] })
})

test('questions and the assistant find a case by its number', () => {
  for (const number of [4, 24]) storeGuidingCase(number, '甲诉乙', '要点')
  db.exec(`INSERT INTO gazette_cases (id, title, category, issue_year, issue_no, case_number, court, doc_type, summary, body, source_url)
    VALUES ('gazette', '丙诉丁', '', 2024, 1, '（2023）示民终5号', '', '', '', '', '')`)
  const find = (query: string) => findCasesByKeywords(db, query, 5).items.map(({ caseId }) => caseId)
  for (const asked of ['指导案例24号', '指导性案例第24号', '第24号指导案例']) {
    expect(retrieveQaSources(db, [asked], []).map(({ targetId }) => targetId)).toEqual(['guiding-24'])
    expect(find(`${asked} 裁判`)).toEqual(['guiding-24'])
  }
  expect(find('(2023)示民终5号')).toEqual(['gazette'])
})

function storeGuidingCase(number: number, title: string, gist: string) {
  db.prepare(
    `INSERT INTO guiding_cases (
      id, number, title, keywords_json, gist, facts, result, reasoning, related_laws_json, issued_line, published_at,
      source_url, hash
    ) VALUES (?, ?, ?, '[]', ?, '', '', '', '[]', '', '', '', '')`,
  ).run(`guiding-${number}`, number, title, gist)
}
