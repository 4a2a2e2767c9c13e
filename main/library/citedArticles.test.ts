import type { Database } from 'better-sqlite3'
import { beforeEach, expect, test } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import { findArticleReference, findAskedArticles, resolveLawRefs } from './citedArticles'
import { makeTestLaw, storeTestLaw } from './testLaw'

const COMPANY_RULES = '最高人民法院关于适用《中华人民共和国公司法》若干问题的规定'

const LAWS = [
  { id: 'labour-contract', title: '中华人民共和国劳动合同法', articles: [1, 2, 8] },
  { id: 'civil-code-2017', title: '中华人民共和国民法典', status: 'amended', articles: [1, 577] },
  { id: 'civil-code', title: '中华人民共和国民法典', articles: [1, 2, 577] },
  { id: 'company-2018', title: '中华人民共和国公司法（2018年修正）', status: 'amended', articles: [1, 2] },
  { id: 'company', title: '中华人民共和国公司法', articles: [1] },
  { id: 'company-rules-1', title: `${COMPANY_RULES}（一）`, articles: [1, 2] },
  { id: 'company-rules-2', title: `${COMPANY_RULES}（二）`, articles: [1] },
  { id: 'patent-rules-2', title: '最高人民法院关于审理专利案件的解释（二）', articles: [1, 2] },
  { id: 'patent-rules', title: '最高人民法院关于审理专利案件的解释', status: 'amended', articles: [1] },
  { id: 'arbitration-new', title: '中华人民共和国仲裁法', status: 'pending', articles: [1] },
  { id: 'arbitration', title: '中华人民共和国仲裁法（2017年修正）', articles: [1] },
  { id: 'nameless', title: '（试行）', articles: [1, 2, 3, 4, 5, 6, 7, 8, 9] },
  { id: 'trial', title: '示例规定(试行)', articles: [1] },
]

let db: Database

beforeEach(() => {
  db = openTestDatabase()
  for (const { id, title, status = 'effective', articles } of LAWS) {
    storeTestLaw(db, { ...makeTestLaw(id, title, articles), status })
  }
})

test('a question means the law that is commonly called so, whatever stands before the name', () => {
  const titles = ['中华人民共和国保险法', '中华人民共和国消费者权益保护法', '中华人民共和国劳动合同法实施条例']
  for (const title of titles) storeTestLaw(db, makeTestLaw(title, title, [1, 2, 8]))
  const cases = [
    { asked: '请问劳动合同法', finds: 'labour-contract-0008' },
    { asked: '请问劳动合同法实施条例', finds: '中华人民共和国劳动合同法实施条例-0008' },
    { asked: '消法', finds: '中华人民共和国消费者权益保护法-0008' },
    { asked: '合同法', finds: undefined },
    { asked: '社会保险法', finds: undefined },
    // In 《劳动合同》第八条 it is the client's contract.
    { asked: '劳动合同', finds: undefined },
    // The library lacks the text about the law: its own article has the same number only.
    { asked: '最高人民法院关于适用《中华人民共和国劳动合同法》的解释', finds: undefined },
    { asked: '某省实施《中华人民共和国劳动合同法》办法', finds: undefined },
  ]
  for (const { asked, finds } of cases) {
    const [found] = findAskedArticles(db, [{ lawTitle: asked, articleNumber: 8 }])
    expect(found?.articleId, asked).toBe(finds)
  }
})

test('a citation leads to the law that is meant', () => {
  const cases = [
    { cited: '《中华人民共和国民法典》', number: 577, finds: 'civil-code-0577', why: 'one in force is preferred' },
    { cited: '公司法', number: 1, finds: 'company-0001', why: 'also over an earlier version with a year' },
    { cited: '公司法（2018年修正）', number: 1, finds: 'company-2018-0001', why: 'the version is named' },
    { cited: `《${COMPANY_RULES}（二）》`, number: 1, finds: 'company-rules-2-0001', why: 'the text is named' },
    {
      cited: COMPANY_RULES.replace('《', '〈').replace('》', '〉'),
      number: 1,
      finds: 'company-rules-1-0001',
      why: '〈〉',
    },
    { cited: `${COMPANY_RULES}（二）`, number: 2, finds: null, why: 'only another text has that article' },
    { cited: `${COMPANY_RULES}（三）`, number: 1, finds: null, why: 'the library has other texts only' },
    { cited: '公司法（2018修正）', number: 2, finds: 'company-2018-0002', why: 'a version goes by its year' },
    {
      cited: `${COMPANY_RULES}（二）（2020年修正）`,
      number: 1,
      finds: 'company-rules-2-0001',
      why: 'a version note more',
    },
    {
      cited: `${COMPANY_RULES}（一）（法释〔2020〕25号）`,
      number: 2,
      finds: 'company-rules-1-0002',
      why: 'its document',
    },
    {
      cited: '最高人民法院关于审理专利案件的解释（2020年修正）',
      number: 1,
      finds: 'patent-rules-0001',
      why: 'the first text often has no number',
    },
    {
      cited: '最高人民法院关于审理专利案件的解释（一）',
      number: 1,
      finds: 'patent-rules-0001',
      why: 'though later texts count it',
    },
    { cited: '最高人民法院关于审理专利案件的解释', number: 2, finds: null, why: 'it is never the second' },
    { cited: '仲裁法', number: 1, finds: 'arbitration-0001', why: 'a text in force, not the one to come' },
    { cited: '民法典', number: 9, finds: null, why: 'the law has no such article' },
    { cited: '《》', number: 1, finds: null, why: 'no title is left' },
    { cited: '（试行）', number: 1, finds: null, why: 'no title is left' },
  ]
  for (const { cited, number, finds, why } of cases) {
    expect(findArticleReference(db, cited, number)?.articleId ?? null, `${cited}: ${why}`).toBe(finds)
    expect(resolveLawRefs(db, [{ lawTitle: cited, articleNumber: number }])[0]?.articleId ?? null, cited).toBe(finds)
  }
})

test('a check accepts a part of the title, a link does not', () => {
  expect(findArticleReference(db, '合同法', 8)).toEqual({
    articleId: 'labour-contract-0008',
    lawTitle: '中华人民共和国劳动合同法',
    displayNumber: '第八条',
    isUserModified: false,
  })
  expect(resolveLawRefs(db, [{ lawTitle: '合同法', articleNumber: 8 }])).toEqual([])
})

test('only a link looks past a note in ASCII brackets', () => {
  expect(resolveLawRefs(db, [{ lawTitle: '示例规定' }])).toMatchObject([{ lawId: 'trial' }])
  expect(findArticleReference(db, '示例规定(2020)', 1)).toBeNull()
})

test('a number that no article can have finds nothing', () => {
  for (const number of [0, -1, 2.5, Number.NaN]) expect(findArticleReference(db, '民法典', number)).toBeNull()
})

test('references are resolved in their order, each once, and only the first eighty', () => {
  db.prepare("UPDATE articles SET text = ?, is_user_modified = 1 WHERE id = 'civil-code-0001'").run('𠮷'.repeat(601))
  db.prepare("UPDATE articles SET text = ? WHERE id = 'civil-code-0002'").run('𠮷'.repeat(600))
  const law = { lawId: 'civil-code', resolvedLawTitle: '中华人民共和国民法典', status: 'effective' }

  const resolved = resolveLawRefs(db, [
    { lawTitle: ' 民法典 ', articleNumber: 2 },
    { lawTitle: '民法典', articleNumber: 2 },
    { lawTitle: '民法典', articleNumber: 3 },
    { lawTitle: '民法典' },
    { lawTitle: '民法典', articleNumber: 1 },
    ...Array(75).fill({ lawTitle: ' ' }),
    { lawTitle: '公司法' },
  ])

  expect(resolved).toEqual([
    {
      ...law,
      lawTitle: '民法典',
      articleNumber: 2,
      articleId: 'civil-code-0002',
      displayNumber: '第二条',
      text: '𠮷'.repeat(600),
      isUserModified: false,
    },
    { ...law, lawTitle: '民法典' },
    {
      ...law,
      lawTitle: '民法典',
      articleNumber: 1,
      articleId: 'civil-code-0001',
      displayNumber: '第一条',
      text: `${'𠮷'.repeat(600)}…`,
      isUserModified: true,
    },
  ])
})
