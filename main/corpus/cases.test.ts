// The two case collections from their files to the pages, on a library that holds two versions of one law.

import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import type { Database } from 'better-sqlite3'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import { deleteLaw } from '../library/laws'
import { makeTestLaw, storeTestLaw } from '../library/testLaw'
import { rebuildCaseArticleLinks, restoreCitedLaw } from './caseLinks'
import {
  gazetteCaseLinksForLaw,
  getGazetteCase,
  getGuidingCase,
  guidingCaseLinksForLaw,
  listGazetteCases,
  listGuidingCases,
} from './cases'
import { importProcessedCases, importProcessedGazetteCases } from './seedCases'

let db: Database
let folder: string

// Two laws share one title: the repealed one lacks article 12, so a link to code-0012 can only
// come from the one in force. The title 社会保险法 ends in 保险法, which the guiding case cites, and must
// not be taken for it.
beforeEach(() => {
  db = openTestDatabase()
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'cases-'))
  storeTestLaw(db, { ...makeTestLaw('old-code', '中华人民共和国民法典', [10, 577]), status: 'repealed' })
  storeTestLaw(db, makeTestLaw('code', '中华人民共和国民法典', [10, 12, 577]))
  storeTestLaw(db, makeTestLaw('social', '社会保险法', [10]))
})

afterEach(() => fs.rmSync(folder, { recursive: true }))

/**
 * Overwrites a file of the same name, which is how a test ships a later state of the corpus into
 * the same folder.
 */
function ship(file: string, content: unknown): void {
  fs.writeFileSync(path.join(folder, file), JSON.stringify(content))
}

/**
 * Of the related laws only the first line gives links, to articles 577 and 10. Its 第十二条 stands in
 * brackets and is dropped, although article 12 is stored; the inner pair （旧） checks that nested
 * brackets go as a whole. The second line names a law that isn't stored, the third has no title.
 */
const guidingCase = {
  id: 'guiding-7',
  number: 7,
  title: '甲公司诉乙公司合同纠纷案',
  keywords: ['合同', '违约_责任'],
  gist: ['第一段。', '第二段。'],
  facts: ['事实。'],
  result: ['判决。'],
  reasoning: ['理由。'],
  relatedLaws: [
    '《中华人民共和国民法典》第五百七十七条、第10条（参照原《合同法（旧）》第十二条）',
    '《保险法》第十条',
    '无书名号',
  ],
  issuedLine: '（发布）',
  publishedAt: '2024-01-01',
  sourceUrl: '',
}

/**
 * The hash goes into the manifest only, not into the case's file. The entry "lost" names a file
 * that is never written, so each import here must also get past a missing file.
 */
function shipGuidingCases(...cases: (typeof guidingCase & { hash: string })[]): void {
  for (const { hash: _, ...content } of cases) ship(`${content.id}.json`, content)
  const entries = cases.map(({ id, hash }) => ({ id, file: `${id}.json`, hash }))
  ship('manifest.json', { cases: [...entries, { id: 'lost', file: 'lost.json', hash: '1' }] })
}

test('a guiding case is linked to the articles in force that its lines name', () => {
  shipGuidingCases({ ...guidingCase, hash: '1' })
  importProcessedCases(db, folder)
  expect(getGuidingCase(db, 'guiding-7')).toEqual({
    ...guidingCase,
    gist: '第一段。\n第二段。',
    facts: '事实。',
    result: '判决。',
    reasoning: '理由。',
    links: [
      { articleId: 'code-0577', lawTitle: '中华人民共和国民法典', displayNumber: '第五百七十七条' },
      { articleId: 'code-0010', lawTitle: '中华人民共和国民法典', displayNumber: '第十条' },
    ],
  })
  // Here the order is that of the law, 10 before 577. The case's own links above are sorted by the
  // text of the number, where 五 comes before 十.
  expect(guidingCaseLinksForLaw(db, 'code').map((link) => link.articleId)).toEqual(['code-0010', 'code-0577'])
  expect(guidingCaseLinksForLaw(db, 'old-code')).toEqual([])
  expect(getGuidingCase(db, 'lost')).toBeNull()
})

test('only a guiding case with a new hash is read again', () => {
  const other = { ...guidingCase, id: 'guiding-8', number: 8 }
  shipGuidingCases({ ...guidingCase, hash: '1' }, { ...other, hash: '1' })
  importProcessedCases(db, folder)
  const changes = { title: '新标题', relatedLaws: ['《民法典》第十二条'] }
  // Both files change, but only guiding-8 gets a new hash. So guiding-7 must keep its old title,
  // and the one link of guiding-8 shows that its two earlier links were replaced, not added to.
  shipGuidingCases({ ...guidingCase, ...changes, hash: '1' }, { ...other, ...changes, hash: '2' })
  importProcessedCases(db, folder)
  expect(listGuidingCases(db).map(({ number, title }) => [number, title])).toEqual([
    [8, '新标题'],
    [7, '甲公司诉乙公司合同纠纷案'],
  ])
  expect(getGuidingCase(db, 'guiding-8')?.links.map((link) => link.articleId)).toEqual(['code-0012'])
})

/**
 * The short title 《民法典》 must lead to the law with the full one. In the second paragraph a space
 * parts title and number, and no link to article 12 is expected from it.
 */
const gazetteCase = {
  id: 'gazette-2024-03-01',
  title: '丙诉丁买卖合同纠纷案',
  issueYear: 2024,
  issueNo: 3,
  court: '示例市中级人民法院',
  body: ['依照《民法典》第五百七十七条、第十条之规定', '《中华人民共和国民法典》 第十二条'],
}

test('a gazette case is linked by the citations in its text, and read again with a new manifest only', () => {
  ship('manifest.json', { generatedAt: '2024-04-01', count: 1 })
  ship('gazette-1.json', gazetteCase)
  // This case has no paragraphs and the next has a string in place of a list. Both are passed over
  // without an error, so one case is stored in the end.
  ship('gazette-2.json', { id: 'without text', title: '空', body: [] })
  ship('gazette-3.json', { ...gazetteCase, id: 'without paragraphs', body: '正文' })
  importProcessedGazetteCases(db, folder)
  expect(getGazetteCase(db, gazetteCase.id)).toEqual({
    ...gazetteCase,
    category: '',
    caseNumber: '',
    docType: '',
    sourceUrl: '',
    summary: [],
  })
  expect(gazetteCaseLinksForLaw(db, 'code').map((link) => link.articleId)).toEqual(['code-0010', 'code-0577'])
  expect(listGazetteCases(db)).toHaveLength(1)

  // The manifest still has the same generatedAt, so the changed file isn't read. Only the later
  // date below brings in the new title.
  ship('gazette-1.json', { ...gazetteCase, title: '新标题' })
  importProcessedGazetteCases(db, folder)
  expect(listGazetteCases(db).map((item) => item.title)).toEqual(['丙诉丁买卖合同纠纷案'])
  ship('manifest.json', { generatedAt: '2024-05-01', count: 1 })
  importProcessedGazetteCases(db, folder)
  expect(listGazetteCases(db).map((item) => item.title)).toEqual(['新标题'])
})

test('a damaged case names its file, and a full disk blames none', () => {
  ship('manifest.json', { generatedAt: '2024-04-01', count: 1 })
  // JSON.stringify leaves out a member that is undefined, so the file lacks its issue number.
  ship('gazette-1.json', { ...gazetteCase, issueNo: undefined })
  expect(() => importProcessedGazetteCases(db, folder)).toThrow(/^gazette-1\.json: /)
  // Holds the database at its present size, so that the long body below finds no room. The error
  // then comes from the database and not from the file, and the anchored pattern proves that no
  // file name was put before it. The manifest is unchanged: the import that failed above must not
  // have marked it as done.
  db.pragma(`max_page_count = ${db.pragma('page_count', { simple: true })}`)
  ship('gazette-1.json', { ...gazetteCase, body: ['长'.repeat(100_000)] })
  expect(() => importProcessedGazetteCases(db, folder)).toThrow(/^database or disk is full$/)
})

test('a rebuild links the stored cases to the laws of the moment, also when one comes back from the trash', () => {
  shipGuidingCases({ ...guidingCase, hash: '1' })
  importProcessedCases(db, folder)
  ship('manifest.json', { generatedAt: '2024-04-01', count: 1 })
  ship('gazette-1.json', gazetteCase)
  importProcessedGazetteCases(db, folder)

  // With this law stored, the line 《保险法》第十条 gets its link at the rebuild. With "code" in the
  // trash, the citations of 民法典 fall back to the repealed law of the same title.
  storeTestLaw(db, makeTestLaw('insurance', '中华人民共和国保险法', [10]))
  deleteLaw(db, 'code')
  rebuildCaseArticleLinks(db)
  const links = getGuidingCase(db, 'guiding-7')?.links.map((link) => link.articleId)
  expect(links).toEqual(['insurance-0010', 'old-code-0577', 'old-code-0010'])
  expect(gazetteCaseLinksForLaw(db, 'old-code')).toHaveLength(2)
  expect(gazetteCaseLinksForLaw(db, 'code')).toEqual([])

  // The links move back from old-code to code, because restoring the law also rebuilds them.
  restoreCitedLaw(db, 'code')
  expect(gazetteCaseLinksForLaw(db, 'code')).toHaveLength(2)
})

/**
 * The rows run against the one guiding case above. 甲公司 stands only in its title and 违约 only in its
 * keywords, so that row proves that the words needn't share a column.
 */
const keywords = [
  { keyword: ' ', found: true, why: 'blank finds every case' },
  { keyword: ' 违约_责 ', found: true, why: 'in a keyword of the case' },
  { keyword: '第二段', found: true, why: 'in the gist' },
  { keyword: '指导案例7号', found: true, why: 'by its number' },
  { keyword: '指导性案例第7号', found: true, why: 'as the program itself names it' },
  { keyword: '第7号指导案例', found: true, why: 'as others do' },
  { keyword: '甲公司 违约', found: true, why: 'all words, wherever they stand' },
  { keyword: '违约%', found: false, why: 'a percent sign is a character' },
  { keyword: '理由', found: false, why: 'the reasoning is not searched' },
]

for (const { keyword, found, why } of keywords) {
  test(`guiding cases for "${keyword}": ${why}`, () => {
    shipGuidingCases({ ...guidingCase, hash: '1' })
    importProcessedCases(db, folder)
    expect(listGuidingCases(db, keyword)).toHaveLength(found ? 1 : 0)
  })
}
