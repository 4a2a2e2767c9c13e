import fs from 'node:fs'
import path from 'node:path'
import type { Database } from 'better-sqlite3'
import { beforeEach, expect, test } from 'vitest'
import type { LawImportPreview } from '../../shared/corpus/lawImport'
import { makeTestFolder } from '../base/testFolder'
import { useTestDatabase } from '../database/testDatabase'
import { lawToDocxBuffer } from '../documents/exportWord'
import { exportLawJson, getLawExportData } from '../library/exportData'
import { makeTestLaw, storeTestLaw } from '../library/testLaw'
import { commitLawImport, previewLawImport } from './importLaw'

let db: Database
const unchanged = { addedArticleCount: 0, updatedArticleCount: 0, missingArticleCount: 0 }

beforeEach(() => {
  db = useTestDatabase()
  const law = makeTestLaw('rent', '中华人民共和国租赁条例', ['第一章 总则', 1, 2, 2001, '第二章 租金', 3])
  storeTestLaw(db, { ...law, region: '某省' })
})

async function preview(name: string, content: string | Buffer): Promise<LawImportPreview> {
  const file = path.join(makeTestFolder(), name)
  fs.writeFileSync(file, content)
  const result = await previewLawImport(file)
  if (result.status !== 'ok') throw new Error(result.status === 'failed' ? result.message : result.status)
  return result.preview
}

const readArticles = () => db.prepare('SELECT id, article_number, text, is_user_modified FROM articles').raw().all()

test('an exported law comes back as it left, as a Word file and as a migration file', async () => {
  const before = readArticles()
  const wordFile = await lawToDocxBuffer(getLawExportData(db, 'rent'))
  const files = {
    '中华人民共和国租赁条例.docx': wordFile,
    '中华人民共和国租赁条例_20240101.docx': wordFile,
    '租赁条例.docx': wordFile,
    'law.json': exportLawJson(db, 'rent'),
  }
  for (const [name, content] of Object.entries(files)) {
    const read = await preview(name, content)
    expect(read, name).toMatchObject({ existingLawId: 'rent', existingDiff: unchanged, warnings: [] })
    expect(read.sections.map(({ level }) => level)).toEqual([1, 1])
    const { meta, sections, articles } = read
    expect(commitLawImport(db, { lawId: 'rent', meta, sections, articles })).toMatchObject(unchanged)
    expect(readArticles()).toEqual(before)
  }
})

const texts = [
  { file: '中华人民共和国租赁条例.txt', isLaw: true },
  { file: '租赁条例（2023年修正）.txt', isLaw: true },
  { file: '租赁条例_20200528.txt', isLaw: true },
  { file: 'scan_01.txt', isLaw: true },
  { file: '租赁条例修订草案.txt', isLaw: false },
  { file: '中华人民共和国租赁条例（征求意见稿）.txt', isLaw: false },
  { file: '租赁条例释义.txt', isLaw: false },
  { file: '我所租赁条例培训资料.txt', isLaw: false },
  { file: '某市租赁条例实施办法.txt', isLaw: false },
  { file: '租赁条例租金编.txt', isLaw: false },
  { file: '租赁条例.txt', preamble: '（修订草案）', isLaw: false },
  { file: '租赁条例.txt', preamble: '（2023年12月1日通过）', isLaw: true },
  { file: '租赁条例.txt', preamble: '（1999年12月1日通过）', isLaw: false },
]
test.each(texts)('$file $preamble takes the place of the law: $isLaw', async ({ file, preamble = '', isLaw }) => {
  const text = `中华人民共和国租赁条例\n${preamble}\n第一条 新的文字。\n第二条 自2030年1月1日起施行。`
  const { existingLawId, meta } = await preview(file, text)
  expect([existingLawId === 'rent', meta.title === '中华人民共和国租赁条例']).toEqual([isLaw, isLaw])
})

test('an update leaves what the document does not say', async () => {
  const read = () => db.prepare("SELECT * FROM laws WHERE id = 'rent'").get() as Record<string, unknown>
  db.exec("UPDATE laws SET promulgation_date = '1979-07-01', effective_date = '2023-12-29', official_id = '第66号'")
  const { updated_at: _, ...before } = read()
  const { meta, sections, articles } = await preview(
    '租赁条例.docx',
    await lawToDocxBuffer(getLawExportData(db, 'rent')),
  )
  expect(meta).toMatchObject({ promulgationDate: '1979-07-01', effectiveDate: '2023-12-29' })
  commitLawImport(db, { lawId: 'rent', meta, sections, articles })
  expect(read()).toMatchObject(before)
})

test('blanks and empty lines that a document loses change nothing', async () => {
  db.prepare("UPDATE articles SET text = '甲方　应当：\n（一）验收。\n\u200b' WHERE id = 'rent-0002'").run()
  const before = readArticles()
  const read = await preview('中华人民共和国租赁条例.docx', await lawToDocxBuffer(getLawExportData(db, 'rent')))
  expect(read.existingDiff).toEqual(unchanged)
  const { meta, sections, articles } = read
  expect(commitLawImport(db, { lawId: 'rent', meta, sections, articles })).toMatchObject(unchanged)
  expect(readArticles()).toEqual(before)
})

test('what the user changes in an official law counts as edited, and the law stays where it was', async () => {
  const { meta, sections, articles } = await preview(
    '租赁条例.txt',
    '第一条 新的内容。\n第二条 中华人民共和国租赁条例第二条的内容。',
  )
  commitLawImport(db, { lawId: 'rent', meta, sections, articles })
  expect(readArticles()).toContainEqual(['rent-0001', 1, '新的内容。', 1])
  expect(readArticles()).toContainEqual(['rent-0002', 2, '中华人民共和国租赁条例第二条的内容。', 0])
  expect(db.prepare('SELECT region FROM laws').pluck().get()).toBe('某省')
})

test('articles with one number are all kept, also when the law is exported and read again', async () => {
  const { meta, sections, articles } = await preview('汇编.txt', '第一条 甲\n第二条 乙\n第二条 丙\n第二条 丁')
  const { lawId, articleCount } = commitLawImport(db, { lawId: null, meta, sections, articles })
  expect(articleCount).toBe(4)
  expect(readArticles()).toContainEqual([`${lawId}-0002-r3`, 30000002, '丁', 0])
  // Some editors write a byte order mark first.
  expect((await preview('law.json', `\uFEFF${exportLawJson(db, lawId)}`)).existingDiff).toEqual(unchanged)
  // A second law of the same title has an id of its own.
  expect(commitLawImport(db, { lawId: null, meta, sections, articles }).lawId).toBe(`${lawId}-2`)
})

test.each([
  ['坏.json', '{', 'JSON 文件格式无效'],
  ['笔记.json', '{"kind":"kestrane-notes","title":"甲","articles":[]}', '这是Kestrane的笔记文件，请到笔记页导入'],
  [
    '空.json',
    '{"kind":"kestrane-law","title":"甲","articles":[{"articleNumber":0,"text":"乙"}]}',
    '法规文件里没有可导入的法条',
  ],
  ['表.xlsx', '', '不支持的文件格式，请使用 docx、doc、pdf、pages、md 或 txt 文件'],
])('%s is refused with a reason', async (name, content, message) => {
  await expect(preview(name, content)).rejects.toThrow(message)
})

test('nothing is stored without a title or an article', () => {
  const meta = {
    title: ' ',
    officialId: '',
    category: '',
    issuingAuthority: '',
    promulgationDate: '',
    effectiveDate: '',
    status: '',
  }
  const article = { articleNumber: 0, displayNumber: '第〇条', path: [], text: '甲', order: 1 }
  const input = { lawId: null, meta, sections: [], articles: [article] }
  expect(() => commitLawImport(db, input)).toThrow('法规名称不能为空')
  expect(() => commitLawImport(db, { ...input, meta: { ...meta, title: '甲' } })).toThrow('没有可导入的法条')
})
