import type { Database } from 'better-sqlite3'
import { beforeEach, expect, test } from 'vitest'
import { routeQaQuestion } from '../../shared/questions/qaRouting'
import { rebuildCaseArticleLinks } from '../corpus/caseLinks'
import { guidingCaseLinksForLaw } from '../corpus/cases'
import { openTestDatabase } from '../database/testDatabase'
import { findAskedArticles, resolveLawRefs } from './citedArticles'
import { search } from './search'
import { makeTestLaw, storeTestLaw } from './testLaw'

const RENT = '承租人应当按照约定的期限支付租金。'
const HANDOVER = '出租人应当按照约定交付房屋，并保证房屋符合居住条件。'
const NEW_RULE = '国家鼓励长期租赁，保障承租人依法享有基本公共服务。'

let db: Database

beforeEach(() => {
  db = openTestDatabase()
})

type Dates = { promulgated: string; inForce: string }

function store(id: string, title: string, date: string | Dates, ...texts: string[]): void {
  const { promulgated, inForce } = typeof date === 'string' ? { promulgated: date, inForce: date } : date
  const law = makeTestLaw(
    id,
    title,
    texts.map((_, index) => index + 1),
  )
  const articles = law.articles.map((article, index) => ({ ...article, text: texts[index] ?? '' }))
  storeTestLaw(db, { ...law, articles, promulgationDate: promulgated, effectiveDate: inForce })
}

function cite(lawTitle: string, articleNumber: number, citedOn?: string) {
  const [found] = resolveLawRefs(db, [{ lawTitle, articleNumber, citedOn }])
  return found && [found.articleId, found.text, found.presentNumber, found.isYounger]
}

test('a text of earlier days means the article that had the number then', () => {
  store('rent', '租赁法', '2018-05-01', HANDOVER, RENT)
  store('rent', '租赁法', '2023-05-01', HANDOVER, NEW_RULE, RENT)
  expect(cite('租赁法', 2)).toEqual(['rent-0002', NEW_RULE, undefined, undefined])
  expect(cite('租赁法', 2, '2023-06-01')).toEqual(['rent-0002', NEW_RULE, undefined, undefined])
  expect(cite('租赁法', 2, '2019-06-01')).toEqual(['rent-0003', RENT, '第三条', undefined])
  expect(cite('租赁法（2018年修正）', 2)).toEqual(['rent-0003', RENT, '第三条', undefined])
  expect(cite('租赁法', 1, '2019-06-01')).toEqual(['rent-0001', HANDOVER, undefined, undefined])
  // Of that day the library has no text.
  expect(cite('租赁法', 2, '2016-06-01')).toEqual(['rent-0002', NEW_RULE, undefined, true])
})

test('a text of the months before a new law comes into force means the former one, unless it says 新', () => {
  store('rent', '租赁法', '2018-05-01', HANDOVER, RENT)
  store('rent', '租赁法', { promulgated: '2023-05-01', inForce: '2024-01-01' }, HANDOVER, NEW_RULE, RENT)
  expect(cite('租赁法', 2, '2023-09-01')).toEqual(['rent-0003', RENT, '第三条', undefined])
  expect(cite('租赁法（新）', 2, '2023-09-01')).toEqual(['rent-0002', NEW_RULE, undefined, undefined])
  expect(cite('租赁法', 2, '2024-01-01')).toEqual(['rent-0002', NEW_RULE, undefined, undefined])
  expect(cite('租赁法（2023年）', 2)).toEqual(['rent-0002', NEW_RULE, undefined, undefined])
})

test('a search and a question that name an earlier text get its article, and hear what has become of it', () => {
  store('rent', '中华人民共和国公司法', '2018-05-01', HANDOVER, RENT)
  store('rent', '中华人民共和国公司法', '2023-05-01', HANDOVER, NEW_RULE, RENT)
  const earlier = '第二条（2018年文本，现见第三条）'
  const cases = [
    { cited: '2018年公司法', finds: earlier },
    { cited: '旧公司法', finds: earlier },
    { cited: '请问修订前的公司法', finds: earlier },
    { cited: '公司法（2018年修正）', finds: earlier },
    { cited: '2005年公司法', finds: '第二条（现行条文，法库缺所引旧文本）' },
    { cited: '2023年公司法', finds: '第二条' },
    { cited: '新公司法', finds: '第二条' },
  ]
  for (const { cited, finds } of cases) {
    const query = `${cited}第二条`
    expect(search(db, { query, type: 'article' })[0]?.title, query).toBe(`中华人民共和国公司法 ${finds}`)
    const [asked] = findAskedArticles(db, routeQaQuestion(`${query}怎么适用？`).refs ?? [])
    expect(asked?.displayNumber, query).toBe(finds)
    expect(asked?.text, query).toBe(finds === earlier ? `${RENT}\n\n现行第三条：\n${RENT}` : NEW_RULE)
  }
})

test('an article that was dropped since has no present number', () => {
  store('rent', '租赁法', '2018-05-01', HANDOVER, RENT, NEW_RULE)
  store('rent', '租赁法', '2023-05-01', HANDOVER, NEW_RULE)
  expect(cite('租赁法', 2, '2019-06-01')).toEqual(['rent-0002', RENT, '', undefined])
  expect(cite('租赁法', 3, '2019-06-01')).toEqual(['rent-0002', NEW_RULE, '第二条', undefined])
})

test('an earlier text that stands beside the law answers for its days', () => {
  store('rent', '中华人民共和国租赁法', '2023-05-01', NEW_RULE)
  store('old-rent', '中华人民共和国租赁法（2018年）', '2018-05-01', HANDOVER)
  expect(cite('租赁法', 1, '2019-06-01')?.[0]).toBe('old-rent-0001')
  expect(cite('租赁法', 1, '2024-06-01')?.[0]).toBe('rent-0001')
})

test('a case hangs below the words that it cites, or says that its numbers are old', () => {
  store('rent', '租赁法', '2018-05-01', HANDOVER, RENT)
  store('rent', '租赁法', '2023-05-01', HANDOVER, NEW_RULE, RENT)
  const add = db.prepare(`
    INSERT INTO guiding_cases (id, number, title, keywords_json, gist, facts, result, reasoning, related_laws_json,
      issued_line, published_at, source_url, hash)
    VALUES (?, ?, '', '[]', '', '', '', '', '["《租赁法》第二条"]', '', ?, '', '')`)
  add.run('a', 1, '2016-01-01')
  add.run('b', 2, '2019-01-01')
  add.run('c', 3, '2024-01-01')
  rebuildCaseArticleLinks(db)
  const links = guidingCaseLinksForLaw(db, 'rent').map(({ number, articleId, hasOldNumber }) => [
    number,
    articleId,
    hasOldNumber,
  ])
  expect(links).toEqual([
    [2, 'rent-0003', undefined],
    [3, 'rent-0002', undefined],
    [1, 'rent-0002', true],
  ])
})
