import type { Database } from 'better-sqlite3'
import { beforeEach, expect, test } from 'vitest'
import type { LawInput } from '../../shared/library/laws'
import { openTestDatabase } from '../database/testDatabase'
import { getNote } from '../notes/noteRows'
import { createNote } from '../notes/notes'
import { createArticle, deleteArticle, listArticles } from './articles'
import { getLaw } from './lawRows'
import { createLaw, deleteLaw, permanentlyDeleteLaw, restoreLaw, updateLaw } from './laws'
import { makeTestLaw, storeTestLaw } from './testLaw'

let db: Database

beforeEach(() => {
  db = openTestDatabase()
  storeTestLaw(db, makeTestLaw('law-a', '示例市租赁条例', ['第一章 总则', 1, 2]))
  storeTestLaw(db, makeTestLaw('law-b', '示例市租赁条例实施办法', [1]))
})

function makeInput(title: string, status = ''): LawInput {
  return { title, category: '', issuingAuthority: ' 某部 ', promulgationDate: '', effectiveDate: '', status }
}

const readIndex = () =>
  db.prepare('SELECT article_id, law_id, title, article_number, body FROM articles_fts ORDER BY 1').all()
const readAll = (sql: string) => db.prepare(sql).pluck().all()

test('a law made by hand gets an id from its title that no other law has, in the trash or not', () => {
  const first = createLaw(db, makeInput(' 民法典 '))
  expect(first).toMatchObject({
    id: 'law-6dfdd305',
    title: '民法典',
    issuingAuthority: '某部',
    officialId: '',
    status: 'effective',
    origin: 'import',
    region: '',
    articleCount: 0,
    isDeleted: false,
  })
  expect(createLaw(db, makeInput(' 《民法典》')).id).toBe(`${first.id}-2`)
  deleteLaw(db, first.id)
  expect(createLaw(db, makeInput('民法典')).id).toBe(`${first.id}-3`)
  permanentlyDeleteLaw(db, first.id)
  expect(createLaw(db, makeInput('民法典')).id).toBe(first.id)
  expect(() => createLaw(db, makeInput(' '))).toThrow('法规名称不能为空')
})

test('an edited law keeps its id, and its articles follow its title and status', () => {
  const law = updateLaw(db, 'law-a', makeInput('示例市出租条例', 'repealed'))
  expect(law).toMatchObject({
    id: 'law-a',
    title: '示例市出租条例',
    status: 'repealed',
    origin: 'seed',
    articleCount: 2,
  })
  expect(listArticles(db, 'law-a').map(({ status }) => status)).toEqual(['repealed', 'repealed'])
  expect(readAll('SELECT title FROM articles_fts ORDER BY article_id')).toEqual([
    '示例市出租条例 第一条 第一章 总则',
    '示例市出租条例 第二条 第一章 总则',
    '示例市租赁条例实施办法 第一条 ',
  ])
  expect(() => updateLaw(db, 'unknown', makeInput('标题'))).toThrow('Law not found: unknown')
  expect(() => updateLaw(db, 'law-a', makeInput(''))).toThrow('法规名称不能为空')
})

test('an article that a newer text has dropped stays repealed when its law comes back into force', () => {
  const statuses = () => listArticles(db, 'law-a').map(({ status }) => status)
  db.exec("UPDATE articles SET status = 'repealed' WHERE id = 'law-a-0002'")
  updateLaw(db, 'law-a', makeInput('示例市租赁条例', 'repealed'))
  updateLaw(db, 'law-a', makeInput('示例市租赁条例', 'effective'))
  expect(statuses()).toEqual(['effective', 'repealed'])
  // As older libraries hold a law that was repealed as a whole.
  db.exec("UPDATE articles SET status = 'repealed' WHERE law_id = 'law-a'")
  updateLaw(db, 'law-a', makeInput('示例市租赁条例', 'effective'))
  expect(statuses()).toEqual(['effective', 'effective'])
})

test('a law in the trash is out of the index until it is restored, even when it is edited there', () => {
  const before = readIndex()
  deleteLaw(db, 'law-a')
  expect(getLaw(db, 'law-a').isDeleted).toBe(true)
  expect(readAll('SELECT article_id FROM articles_fts')).toEqual(['law-b-0001'])
  updateLaw(db, 'law-a', makeInput('别的名称'))
  updateLaw(db, 'law-a', makeInput('示例市租赁条例'))
  expect(readAll('SELECT article_id FROM articles_fts')).toEqual(['law-b-0001'])
  restoreLaw(db, 'law-a')
  expect(readIndex()).toEqual(before)
  expect(getLaw(db, 'law-a').isDeleted).toBe(false)
})

test('a law deleted for good leaves references in the notes and takes the rest along', () => {
  db.exec(`
    INSERT INTO notes (id, title, content, created_at, updated_at) VALUES ('note', '', '', '', '');
    INSERT INTO note_article_links VALUES ('note', 'law-a-0002'), ('note', 'law-a-0001'), ('note', 'law-b-0001');
    INSERT INTO favorites VALUES ('1', 'law', 'law-a', ''), ('2', 'article', 'law-a-0001', ''), ('3', 'law', 'law-b', '');
    INSERT INTO folders VALUES ('folder', '', '', '', '');
    INSERT INTO folder_items VALUES ('folder', 'article', 'law-a-0001', ''), ('folder', 'article', 'law-b-0001', '')`)
  permanentlyDeleteLaw(db, 'law-a')

  const [archive] = readAll('SELECT archived_links_json FROM notes')
  expect(archive).toBe(
    '[{"lawTitle":"示例市租赁条例","displayNumber":"第一条"},{"lawTitle":"示例市租赁条例","displayNumber":"第二条"}]',
  )
  expect(readAll('SELECT id FROM favorites')).toEqual(['3'])
  expect(readAll('SELECT target_id FROM folder_items')).toEqual(['law-b-0001'])
  expect(readAll('SELECT article_id FROM articles_fts')).toEqual(['law-b-0001'])
  for (const table of ['articles', 'law_sections', 'law_data_versions']) {
    expect(readAll(`SELECT COUNT(*) FROM ${table} WHERE law_id = 'law-a'`)).toEqual([0])
  }
})

test('notes go over to the law that was imported anew when the old one leaves the trash for good', () => {
  const note = createNote(db, { title: '', content: '先催告。', tags: [], articleIds: ['law-a-0002'] })
  const readLinks = () => getNote(db, note.id)
  deleteLaw(db, 'law-a')
  storeTestLaw(db, makeTestLaw('law-new', '示例市租赁条例', [1, 2]), 'import')
  permanentlyDeleteLaw(db, 'law-a')
  expect(readLinks()).toMatchObject({ linkedArticleIds: ['law-new-0002'], archivedLinks: [] })

  deleteArticle(db, 'law-new-0002')
  expect(readLinks()).toMatchObject({ linkedArticleIds: [], archivedLinks: [{ displayNumber: '第二条' }] })
  createArticle(db, { lawId: 'law-new', articleNumber: 3, text: '示例市租赁条例第二条的内容。' })
  expect(readLinks()).toMatchObject({ linkedArticleIds: ['law-new-0003'], archivedLinks: [] })
})

test('only a law that the user didn’t bring in is remembered as deleted for good', () => {
  storeTestLaw(db, makeTestLaw('law-imported', '导入的办法', [1]), 'import')
  for (const lawId of ['law-a', 'law-imported', 'unknown']) permanentlyDeleteLaw(db, lawId)
  expect(readAll('SELECT law_id FROM forgotten_seed_laws')).toEqual(['law-a'])
})

// The rows are found through the titles they were written with: these are the laws where that leads nowhere.
const oddTitles = [
  { why: 'shorter than the index can find', title: '法' },
  { why: 'marks of the query language', title: '"关于" * OR (试行)' },
  { why: 'a zero character', title: '条例\0草案' },
]

for (const { why, title } of oddTitles) {
  test(`a law leaves the index whatever its title: ${why}`, () => {
    storeTestLaw(db, makeTestLaw('law-odd', title, [1, 2]))
    deleteLaw(db, 'law-odd')
    expect(readAll("SELECT COUNT(*) FROM articles_fts WHERE law_id = 'law-odd'")).toEqual([0])
    expect(readAll('SELECT COUNT(*) FROM articles_fts')).toEqual([3])
  })
}
