import type { Database } from 'better-sqlite3'
import { beforeEach, expect, test } from 'vitest'
import { setPreferences } from '../base/preferences'
import { openTestDatabase } from '../database/testDatabase'
import { createArticle, deleteArticle, getArticle, listArticles, updateArticleText } from './articles'
import { listArticleVersions } from './articleVersions'
import { getLaw } from './lawRows'
import { createLaw, deleteLaw } from './laws'
import { makeTestLaw, storeTestLaw } from './testLaw'

const OUTLINE = ['第一章 总则', 1, 2, 2001, '第二章 附则', 5]
const REFUSAL = '内置法规默认只读。若确需修正导入错字，请先在设置→数据中开启“允许修订内置法规”。'

let db: Database

beforeEach(() => {
  setPreferences({ allowOfficialEdits: true })
  db = openTestDatabase()
  storeTestLaw(db, makeTestLaw('law-a', '示例市租赁条例', OUTLINE))
  storeTestLaw(db, makeTestLaw('law-b', '示例市仓储条例', [1, 2]))
})

/** The law's headings and articles as the reader meets them. */
function readOutline(lawId: string): string[] {
  const entries = db.prepare<[string, string], string>(`
    SELECT entry FROM (
      SELECT title AS entry, sort_order FROM law_sections WHERE law_id = ?
      UNION ALL SELECT display_number, sort_order FROM articles WHERE law_id = ?
    ) ORDER BY sort_order`)
  return entries.pluck().all(lawId, lawId)
}

/** What the full-text search finds for a text, by the articles' ids. */
function findIndexed(text: string): string[] {
  const found = db.prepare<[string], string>(
    'SELECT article_id FROM articles_fts WHERE articles_fts MATCH ? ORDER BY 1',
  )
  return found.pluck().all(`"${text}"`)
}

function addNote(id: string, articleIds: string[]): void {
  db.prepare(`INSERT INTO notes (id, title, content, created_at, updated_at) VALUES (?, '', '', '', '')`).run(id)
  for (const articleId of articleIds) db.prepare('INSERT INTO note_article_links VALUES (?, ?)').run(id, articleId)
}

const readArchive = (noteId: string) =>
  JSON.parse(
    db.prepare<[string], string>('SELECT archived_links_json FROM notes WHERE id = ?').pluck().get(noteId) ?? '',
  )

test('articles come in reading order, each with its neighbours, live notes, favourite and kind of law', () => {
  storeTestLaw(db, makeTestLaw('law-own', '自拟办法', [1]), 'import')
  addNote('live', ['law-a-0002', 'law-a-2001'])
  addNote('trashed', ['law-a-0002'])
  db.exec(`
    UPDATE notes SET is_deleted = 1 WHERE id = 'trashed';
    INSERT INTO favorites VALUES ('f1', 'article', 'law-a-0005', ''), ('f2', 'law', 'law-a-0001', '')`)

  const articles = listArticles(db, 'law-a')
  const summary = articles.map((article) => [
    article.displayNumber,
    article.previousId,
    article.nextId,
    article.noteCount,
  ])
  expect(summary).toEqual([
    ['第一条', null, 'law-a-0002', 0],
    ['第二条', 'law-a-0001', 'law-a-2001', 1],
    ['第二条之一', 'law-a-0002', 'law-a-0005', 1],
    ['第五条', 'law-a-2001', null, 0],
  ])
  expect(articles.map((article) => article.isFavorite)).toEqual([false, false, false, true])
  expect(articles[3]).toMatchObject({ lawTitle: '示例市租赁条例', path: ['第二章 附则'], isOfficial: true })
  expect(listArticles(db, 'law-own')).toMatchObject([{ isOfficial: false, isUserModified: false }])
  expect(listArticles(db, 'unknown')).toEqual([])
})

test('opening an article records the view, once an article', () => {
  const countViews = db.prepare('SELECT COUNT(*) FROM recent_articles').pluck()
  expect(getArticle(db, 'unknown')).toBeNull()
  expect(countViews.get()).toBe(0)
  expect(getArticle(db, 'law-a-2001')?.displayNumber).toBe('第二条之一')
  db.exec("UPDATE recent_articles SET viewed_at = 'long ago'")
  getArticle(db, 'law-a-2001')
  expect(db.prepare('SELECT viewed_at FROM recent_articles').pluck().all()).toEqual([expect.stringMatching(/^2/)])
})

const places = [
  {
    why: 'behind the inserted articles of its predecessor, in the same chapter',
    outline: OUTLINE,
    number: 3,
    expected: ['第一章 总则', '第一条', '第二条', '第二条之一', '第三条', '第二章 附则', '第五条'],
    path: ['第一章 总则'],
  },
  {
    why: 'the lowest number stands before the next one, under its heading',
    outline: ['第一章 总则', 3, 4],
    number: 1,
    expected: ['第一章 总则', '第一条', '第三条', '第四条'],
    path: ['第一章 总则'],
  },
  {
    why: 'before the inserted articles of its own number',
    outline: [1, 2001, 3],
    number: 2,
    expected: ['第一条', '第二条', '第二条之一', '第三条'],
    path: [],
  },
  { why: 'an empty law', outline: ['第一章 总则'], number: 7, expected: ['第一章 总则', '第七条'], path: [] },
]

for (const { why, outline, number, expected, path } of places) {
  test(`the place of a new article: ${why}`, () => {
    storeTestLaw(db, makeTestLaw('law-c', '示例市停车条例', outline))
    const article = createArticle(db, { lawId: 'law-c', articleNumber: number, text: ' 新增的内容。 ' })
    expect(article).toMatchObject({
      text: '新增的内容。',
      path,
      isUserModified: true,
      isOfficial: false,
      status: 'effective',
    })
    expect(readOutline('law-c')).toEqual(expected)
  })
}

test('articles that an amended law has dropped are not counted again when the user adds one', () => {
  storeTestLaw(db, makeTestLaw('law-b', '示例市仓储条例', [1]))
  createArticle(db, { lawId: 'law-b', articleNumber: 3, text: '新增的内容。' })
  expect(db.prepare("SELECT article_count FROM laws WHERE id = 'law-b'").pluck().get()).toBe(2)
})

test('a new article is found by search, counted, and begins its history', () => {
  const { id } = createArticle(db, { lawId: 'law-a', articleNumber: 12, text: '新增的内容。' })
  expect(id).toBe('law-a-0012')
  expect(findIndexed('新增的内容')).toEqual([id])
  expect(db.prepare("SELECT article_count, section_count FROM laws WHERE id = 'law-a'").raw().get()).toEqual([5, 2])
  const [version, ...others] = listArticleVersions(db, id)
  expect(others).toEqual([])
  expect(version).toMatchObject({ text: '新增的内容。', effectiveDate: version?.createdAt.slice(0, 10) })
})

test('an article that cannot be added changes nothing', () => {
  const add = (articleNumber: number, text = '内容', lawId = 'law-a') =>
    createArticle(db, { lawId, articleNumber, text })
  const before = readOutline('law-a')
  expect(() => add(3, ' \n ')).toThrow('法条内容不能为空')
  for (const number of [0, -1, 1.5, Number.NaN]) expect(() => add(number)).toThrow('条号必须是正整数')
  expect(() => add(3, '内容', 'unknown')).toThrow('Law not found: unknown')
  expect(() => add(100_000)).toThrow('Unsupported article number: 100000')
  expect(() => add(2)).toThrow('第二条已存在，请直接编辑该条')
  expect(readOutline('law-a')).toEqual(before)
})

test('a changed text replaces the indexed one and keeps the old one as a version', () => {
  const unchanged = updateArticleText(db, 'law-a-0002', ' 示例市租赁条例第二条的内容。 ')
  expect(unchanged.isUserModified).toBe(false)
  expect(listArticleVersions(db, 'law-a-0002')).toHaveLength(1)

  expect(updateArticleText(db, 'law-a-0002', '修订后的文字。')).toMatchObject({
    text: '修订后的文字。',
    isUserModified: true,
  })
  expect(listArticleVersions(db, 'law-a-0002').map((version) => version.text)).toEqual([
    '修订后的文字。',
    '示例市租赁条例第二条的内容。',
  ])
  expect(findIndexed('修订后的文字')).toEqual(['law-a-0002'])
  expect(findIndexed('租赁条例第二条的内容')).toEqual([])
  expect(findIndexed('示例市租赁条例')).toHaveLength(4)
  expect(() => updateArticleText(db, 'unknown', '文字')).toThrow('Article not found: unknown')
  expect(() => updateArticleText(db, 'law-a-0002', ' ')).toThrow('法条内容不能为空')
})

test('an official text that was corrected under its old date survives the first edit', () => {
  const law = makeTestLaw('law-a', '示例市租赁条例', OUTLINE)
  for (const article of law.articles) article.text = '更正后的文字。'
  storeTestLaw(db, law, 'cloud')
  updateArticleText(db, 'law-a-0002', '修订后的文字。')
  expect(listArticleVersions(db, 'law-a-0002').map(({ text }) => text)).toEqual([
    '修订后的文字。',
    '更正后的文字。',
    '示例市租赁条例第二条的内容。',
  ])
})

test('an article of a law in the trash can be changed and stays out of the index', () => {
  deleteLaw(db, 'law-a')
  updateArticleText(db, 'law-a-0002', '修订后的文字。')
  createArticle(db, { lawId: 'law-a', articleNumber: 3, text: '新增的内容。' })
  expect(listArticleVersions(db, 'law-a-0002')).toHaveLength(2)
  expect(findIndexed('示例市')).toEqual(['law-b-0001', 'law-b-0002'])
})

test('official texts are read-only until the preference allows edits; the user’s own laws never are', () => {
  setPreferences({ allowOfficialEdits: false })
  const own = createLaw(db, { ...makeTestLaw('', '自拟办法', []) })
  const ownArticle = createArticle(db, { lawId: own.id, articleNumber: 1, text: '初稿' })
  storeTestLaw(db, makeTestLaw('law-own', '导入的办法', [1]), 'import')
  updateArticleText(db, ownArticle.id, '定稿')
  updateArticleText(db, 'law-own-0001', '定稿')

  expect(() => updateArticleText(db, 'law-a-0002', '示例市租赁条例第二条的内容。')).toThrow(REFUSAL)
  expect(() => updateArticleText(db, 'law-a-0002', '修订')).toThrow(REFUSAL)
  expect(listArticleVersions(db, 'law-a-0002')).toHaveLength(1)
  expect(() => deleteArticle(db, 'law-a-0001')).toThrow(REFUSAL)
  const added = createArticle(db, { lawId: 'law-a', articleNumber: 3, text: '新增' })
  updateArticleText(db, added.id, '新增的批注')
  deleteArticle(db, added.id)

  setPreferences({ allowOfficialEdits: true })
  const { text } = getArticle(db, 'law-a-0002') ?? { text: '' }
  const { dataDate } = getLaw(db, 'law-a')
  expect(updateArticleText(db, 'law-a-0002', '修订')).toMatchObject({ text: '修订', isUserModified: true })
  expect(updateArticleText(db, 'law-a-0002', text)).toMatchObject({ text, isUserModified: false })
  expect(getLaw(db, 'law-a').dataDate).toBe(dataDate)
})

test('a deleted article leaves a readable reference in its notes and nothing else', () => {
  addNote('one', ['law-a-0001', 'law-a-0002'])
  addNote('damaged', ['law-a-0002'])
  db.exec(`
    UPDATE notes SET archived_links_json = '{"broken' WHERE id = 'damaged';
    INSERT INTO favorites VALUES ('f1', 'article', 'law-a-0002', ''), ('f2', 'article', 'law-a-0001', '');
    INSERT INTO folders VALUES ('folder', '', '', '', '');
    INSERT INTO folder_items VALUES ('folder', 'article', 'law-a-0002', ''), ('folder', 'note', 'law-a-0002', '')`)
  const link = { lawTitle: '示例市租赁条例', displayNumber: '第二条' }

  deleteArticle(db, 'law-a-0002')
  expect([readArchive('one'), readArchive('damaged')]).toEqual([[link], [link]])
  expect(db.prepare('SELECT id FROM favorites').pluck().all()).toEqual(['f2'])
  expect(db.prepare('SELECT target_type FROM folder_items').pluck().all()).toEqual(['note'])
  expect(findIndexed('示例市租赁条例')).toEqual(['law-a-0001', 'law-a-0005', 'law-a-2001'])
  expect(db.prepare("SELECT article_count FROM laws WHERE id = 'law-a'").pluck().get()).toBe(3)

  createArticle(db, { lawId: 'law-a', articleNumber: 2, text: '重新录入' })
  db.exec("INSERT INTO note_article_links VALUES ('one', 'law-a-0002')")
  deleteArticle(db, 'law-a-0002')
  deleteArticle(db, 'law-a-0002')
  expect(readArchive('one')).toEqual([link])
})
