import type { Database } from 'better-sqlite3'
import { beforeEach, expect, test, vi } from 'vitest'
import type { LawOrigin } from '../../shared/library/laws'
import { saveAiRecord } from '../ai/records'
import { openTestDatabase } from '../database/testDatabase'
import { findPresentArticle, listArticleVersions } from '../library/articleVersions'
import { makeTestLaw, storeTestLaw } from '../library/testLaw'

const OLD = [
  '为了保护租赁双方的合法权益，制定本条例。',
  '出租人应当按照约定交付房屋，并保证房屋符合居住条件。\n出租人不交付房屋的，承租人可以解除合同。',
  '租金应当每月支付。逾期支付的，应当支付违约金。',
  '押金不得超过两个月的租金。',
  '本条例自2020年1月1日起施行。',
]
const NEW = [
  '为了保护租赁双方的合法权益，制定本条例。',
  '市人民政府房屋管理部门负责监督检查。',
  '出租人应当按照约定的时间交付房屋，并保证房屋符合居住条件。',
  '出租人不交付房屋的，承租人可以解除合同，并要求赔偿损失。',
  '租金应当按月支付。逾期支付的，应当支付违约金。',
  '本条例自2024年1月1日起施行。',
]

let db: Database

function store(texts: string[], origin: LawOrigin = 'cloud'): void {
  const law = makeTestLaw(
    'rent',
    '租赁条例',
    texts.map((_, index) => index + 1),
  )
  const articles = law.articles.map((article, index) => ({ ...article, text: texts[index] ?? '' }))
  storeTestLaw(db, { ...law, articles }, origin)
}

/** What the user attached, each with the number and the beginning of the article on which it hangs. */
function readAttached(): string[] {
  const read = db.prepare<[], string>(`
    WITH attached AS (
      SELECT note_id AS name, article_id FROM note_article_links
      UNION ALL SELECT id, article_id FROM highlights
      UNION ALL SELECT id || ' from', source_article_id FROM article_relations
      UNION ALL SELECT id || ' to', target_article_id FROM article_relations
      UNION ALL SELECT id, target_id FROM favorites
      UNION ALL SELECT folder_id, target_id FROM folder_items
      UNION ALL SELECT title, source.value ->> 'targetId' FROM ai_records, json_each(payload_json, '$.sources') AS source
    )
    SELECT name || ': ' || display_number || ' ' || substr(text, 1, 6)
    FROM attached JOIN articles ON articles.id = article_id ORDER BY name`)
  return read.pluck().all()
}

beforeEach(() => {
  db = openTestDatabase()
  store(OLD)
  db.exec(`
    INSERT INTO notes (id, title, content, created_at, updated_at) VALUES
      ('note on delivery', '', '', '', ''), ('note on deposits', '', '', '', '');
    INSERT INTO note_article_links VALUES ('note on delivery', 'rent-0002'), ('note on deposits', 'rent-0004');
    INSERT INTO highlights VALUES ('mark on the end', 'rent-0002', '承租人可以解除合同', 25, '', '', '');
    INSERT INTO article_relations VALUES
      ('relation', 'rent-0002', 'rent-0003', 'similar', 'user', NULL, NULL, '', '', '');
    INSERT INTO favorites VALUES ('favourite', 'article', 'rent-0003', '');
    INSERT INTO folders VALUES ('case', '', '', '', '');
    INSERT INTO folder_items VALUES ('case', 'article', 'rent-0005', '')`)
  saveAiRecord(db, 'qa', 'answer', { answer: '见"rent-0003"', sources: [{ targetId: 'rent-0003' }] })
})

test.each<LawOrigin>(['cloud', 'import'])('what hangs on an article follows its words (%s)', (origin) => {
  const before = new Date().toISOString()
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 1000 })
  store(NEW, origin)
  vi.useRealTimers()
  const findNow = (at: string) => findPresentArticle(db, 'rent-0003', at)
  expect([findNow(before), findNow('9999')]).toEqual(['rent-0005', 'rent-0003'])
  const after = [
    'answer: 第五条 租金应当按月',
    'case: 第六条 本条例自20',
    'favourite: 第五条 租金应当按月',
    'mark on the end: 第四条 出租人不交付',
    'note on delivery: 第三条 出租人应当按',
    'note on deposits: 第四条（2024年） 押金不得超过',
    'relation from: 第三条 出租人应当按',
    'relation to: 第五条 租金应当按月',
  ]
  expect(readAttached()).toEqual(after)
  expect(listArticleVersions(db, 'rent-0005').map(({ text }) => text)).toContain(OLD[2])
  store(NEW, origin)
  expect(readAttached()).toEqual(after)
  store(OLD, origin)
  expect(readAttached()).toContain('note on deposits: 第四条 押金不得超过')
})

test('articles that became one keep every relation', () => {
  store([OLD[0] ?? '', `${OLD[1]}\n${OLD[2]}`, ...OLD.slice(3)])
  const related = readAttached().filter((entry) => entry.startsWith('relation'))
  expect(related).toEqual(['relation from: 第二条 出租人应当按', 'relation to: 第三条（2024年） 租金应当每月'])
})
