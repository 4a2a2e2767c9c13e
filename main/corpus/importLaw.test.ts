import fs from 'node:fs'
import path from 'node:path'
import type { Database } from 'better-sqlite3'
import { app } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { LawImportPreview } from '../../shared/corpus/lawImport'
import { setPreferences } from '../base/preferences'
import { makeTestFolder } from '../base/testFolder'
import { useTestDatabase } from '../database/testDatabase'
import { lawToDocxBuffer } from '../documents/exportWord'
import { exportLawJson, getLawExportData } from '../library/exportData'
import { makeTestLaw, storeTestLaw } from '../library/testLaw'
import { commitLawImport, previewLawImport } from './importLaw'

let db: Database
const unchanged = { addedArticleCount: 0, updatedArticleCount: 0, missingArticleCount: 0 }

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
  app.setPath('userData', makeTestFolder())
  setPreferences({ allowOfficialEdits: false })
  db = useTestDatabase()
  const law = makeTestLaw('rent', '中华人民共和国租赁条例', ['第一章 总则', 1, 2, 2001, '第二章 租金', 3])
  storeTestLaw(db, { ...law, region: '某省' })
})

afterEach(() => {
  vi.useRealTimers()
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

test('a text that the library holds is no other one, whatever an amendment has dropped', async () => {
  const amended = makeTestLaw('rent', '中华人民共和国租赁条例', ['第一章 总则', 1, 2])
  storeTestLaw(db, { ...amended, promulgationDate: '2025-01-01', effectiveDate: '2025-03-01' })
  const file = await lawToDocxBuffer(getLawExportData(db, 'rent'))
  const { existingLawId, existingDiff, beside } = await preview('租赁条例.docx', file)
  expect({ existingLawId, existingDiff, reason: beside?.reason }).toEqual({
    existingLawId: 'rent',
    existingDiff: unchanged,
    reason: '',
  })
})

/** What a text is. Today is a day of 2026, and the library holds the text of 2024. */
const texts = [
  { file: '中华人民共和国租赁条例.txt', head: '（2025年9月12日修订）', is: 'update' },
  { file: '中华人民共和国租赁条例(2025修订).txt', title: '中华人民共和国租赁条例(2025修订)', is: 'update' },
  { file: '租赁条例_20250912.txt', head: '（2020年1月1日通过 2025年9月12日修订）', is: 'update' },
  { file: 'scan_01.txt', head: '（2025年9月12日修订）', is: 'update' },
  { file: '《租赁条例》.txt', head: '（2025年9月12日修订）', is: 'update' },
  { file: '租赁条例（最新全文） - 副本.txt', head: '（2025年9月12日修订）', is: 'update' },
  { file: '新建文本文档 (2).txt', head: '（2025年9月12日修订）', is: 'update' },
  { why: 'its last article tells its day', file: '租赁条例.txt', end: '自2025年6月1日起施行。', is: 'update' },
  { why: 'nothing tells its day', file: '租赁条例.txt', is: '（日期不明） amended' },
  { why: 'the day of a download is no date', file: '租赁条例_20250912.txt', is: '（日期不明） amended' },
  { file: '租赁条例（2023年修正）.txt', is: '（2023年） amended' },
  { file: '租赁条例.txt', head: '（1999年12月1日通过）', is: '（1999年） amended' },
  {
    why: 'the text here has other words',
    file: '租赁条例.txt',
    head: '（2024年1月1日通过）',
    is: '（2024年） amended',
  },
  { file: '租赁条例.txt', head: '（2026年9月12日修订）', end: '自2027年10月15日起施行。', is: '（2026年） pending' },
  {
    why: 'an excerpt',
    file: '租赁条例.txt',
    head: '（2025年9月12日修订）',
    numbers: ['二', '三'],
    is: '（2025年） amended',
  },
  {
    why: 'two laws',
    file: '租赁条例.txt',
    head: '（2025年9月12日修订）',
    numbers: ['一', '二', '一', '二'],
    is: '（2025年） amended',
  },
  { file: '租赁条例修订草案.txt', head: '（2025年9月12日修订）', is: 'another law' },
  { file: '租赁条例.txt', head: '（修订建议稿）', is: 'another law' },
  { file: '中华人民共和国租赁条例（二次审议稿）.txt', is: 'another law' },
  { file: '租赁条例释义.txt', is: 'another law' },
  { file: '租赁条例.txt', head: '（2025年9月12日修订）', each: '\n【解读】本条说的是租金。', is: 'another law' },
  { file: '租赁条例.txt', head: '（2025年9月12日修订）', each: '\nThis regulation governs leases.', is: 'another law' },
  { file: '我所租赁条例培训资料.txt', is: 'another law' },
  { file: '某市租赁条例实施办法.txt', is: 'another law' },
  { file: '租赁条例租金编.txt', is: 'another law' },
]
test.each(texts)('$file $title $head $why is $is', async (text) => {
  vi.setSystemTime('2026-12-24')
  const {
    file,
    title = '中华人民共和国租赁条例',
    head = '',
    numbers = ['一', '二', '三', '四'],
    each = '',
    end = '以前的规定废止。',
  } = text
  const articles = numbers.map((number) => `第${number}条 新的文字。${each}`)
  const { existingLawId, beside, meta } = await preview(
    file,
    [title, head, ...articles.slice(0, -1), `${articles.at(-1)}${end}`].join('\n'),
  )
  const found = existingLawId ? 'update' : beside ? `${meta.title.slice(11)} ${meta.status}` : 'another law'
  expect(found).toBe(text.is)
})

test('the marks of a Markdown file hide no heading and no article, and stay out of the text', async () => {
  const lines = ['# 物业管理办法', '> 2024年9月1日公布', '## 第一章 总则', '**第一条** 业主享有：', '- （一）知情权；']
  const { meta, sections, articles } = await preview('law.md', [...lines, '## 第二章 附则', '第二条 略。'].join('\n\n'))
  expect(meta).toMatchObject({ title: '物业管理办法', promulgationDate: '2024-09-01' })
  expect(sections.map(({ title }) => title)).toEqual(['第一章总则', '第二章附则'])
  expect(articles.map(({ text }) => text)).toEqual(['业主享有：\n（一）知情权；', '略。'])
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

test('a text that no longer holds is not imported as one in force', async () => {
  db.exec("UPDATE laws SET status = 'repealed'")
  const file = await lawToDocxBuffer(getLawExportData(db, 'rent'))
  const readStatus = async (name: string, content: string | Buffer) => (await preview(name, content)).meta.status
  // Another library, and this one, where the same file says nothing new.
  db.exec("UPDATE laws SET title = '别的条例'")
  expect(await readStatus('中华人民共和国租赁条例.docx', file)).toBe('repealed')
  const text = '第一条 甲。\n第二条 乙。'
  expect(await readStatus('合同办法.txt', `合同办法\n时效性：已被修改\n${text}`)).toBe('amended')
  expect(await readStatus('适用办法.txt', `适用办法\n为适用《甲法》（已废止），制定本办法。\n${text}`)).toBe(
    'effective',
  )
  const { meta, sections, articles } = await preview('本所办法.txt', text)
  commitLawImport(db, { lawId: null, meta: { ...meta, status: 'repealed' }, sections, articles })
  expect(await readStatus('本所办法.txt', text)).toBe('repealed')
})

test('a part of a law leaves the rest in force, and the law counts it', async () => {
  storeTestLaw(db, makeTestLaw('own', '本所规程', [1, 2, 3, 4]), 'import')
  const { meta, sections, articles } = await preview('本所规程.txt', '本所规程\n第一条 新一。\n第二条 新二。')
  commitLawImport(db, { lawId: 'own', meta, sections, articles })
  expect(db.prepare("SELECT article_count FROM laws WHERE id = 'own'").pluck().get()).toBe(4)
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

test('what the user may change in an official law counts as edited, and the law stays where it was', async () => {
  const { existingLawId, meta, sections, articles } = await preview(
    '中华人民共和国租赁条例.txt',
    '第一条 新的内容。\n第二条 中华人民共和国租赁条例第二条的内容。',
  )
  expect(existingLawId).toBeNull()
  expect(() => commitLawImport(db, { lawId: 'rent', meta, sections, articles })).toThrow('内置法规默认只读')
  setPreferences({ allowOfficialEdits: true })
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
