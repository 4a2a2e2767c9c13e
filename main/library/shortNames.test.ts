import type { Database } from 'better-sqlite3'
import { beforeAll, expect, test } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import { findTypedArticles } from './citedArticles'
import { findNamedLaws } from './shortNames'
import { makeTestLaw, storeTestLaw } from './testLaw'

const COURT = '最高人民法院关于'
const LAWS = [
  '中华人民共和国民法典',
  '中华人民共和国企业破产法',
  '中华人民共和国劳动合同法',
  '中华人民共和国招标投标法',
  '中华人民共和国劳动争议调解仲裁法',
  '中华人民共和国仲裁法',
  '机动车交通事故责任强制保险条例',
  '工伤保险条例',
  `${COURT}适用《中华人民共和国民事诉讼法》的解释`,
  `${COURT}适用《中华人民共和国民法典》有关担保制度的解释`,
  `${COURT}适用《中华人民共和国公司法》若干问题的规定（二）`,
  `${COURT}适用《中华人民共和国公司法》若干问题的规定（三）`,
  `${COURT}审理保险合同纠纷案件适用法律若干问题的解释（二）`,
  '中华人民共和国法律援助法',
  '中华人民共和国涉外民事关系法律适用法',
  '最高人民法院、最高人民检察院关于办理盗窃刑事案件适用法律若干问题的解释',
  `${COURT}审理人身损害赔偿案件适用法律若干问题的解释`,
  `${COURT}审理铁路运输人身损害赔偿纠纷案件适用法律若干问题的解释`,
]

let db: Database

beforeAll(() => {
  db = openTestDatabase()
  for (const [index, title] of LAWS.entries())
    storeTestLaw(db, { ...makeTestLaw(`${index}`, title, [1, 2]), region: '' })
  storeTestLaw(db, { ...makeTestLaw('local', '某省工伤保险条例', [1, 2, 3]), region: '某省' })
})

const names = [
  ['破产法', '中华人民共和国企业破产法'],
  ['招投标法', '中华人民共和国招标投标法'],
  ['调解仲裁法', '中华人民共和国劳动争议调解仲裁法'],
  ['新仲裁法', '中华人民共和国仲裁法'],
  ['民法典合同编', '中华人民共和国民法典'],
  ['交强险条例', '机动车交通事故责任强制保险条例'],
  ['工伤条例', '工伤保险条例'],
  ['民诉法解释', `${COURT}适用《中华人民共和国民事诉讼法》的解释`],
  ['担保制度司法解释', `${COURT}适用《中华人民共和国民法典》有关担保制度的解释`],
  ['公司法解释三', `${COURT}适用《中华人民共和国公司法》若干问题的规定（三）`],
  ['公司法司法解释（二）', `${COURT}适用《中华人民共和国公司法》若干问题的规定（二）`],
  ['人身损害解释', `${COURT}审理人身损害赔偿案件适用法律若干问题的解释`],
  ['合同法', undefined],
  ['合同法解释二', undefined],
  ['公司法解释四', undefined],
  ['养犬条例', undefined],
  ['法律适用法', '中华人民共和国涉外民事关系法律适用法'],
  ['盗窃罪解释', '最高人民法院、最高人民检察院关于办理盗窃刑事案件适用法律若干问题的解释'],
  ['方法', undefined],
  ['司法', undefined],
]
test.each(names)('%s means %s', (name, title) => {
  expect(findNamedLaws(db, name ?? '')[0]?.title).toBe(title)
})

test('a citation by a short name means a law that has the article, and leads to all that it names', () => {
  const find = (query: string) => findTypedArticles(db, query).map(({ articleId }) => articleId)
  expect(find('工伤条例第2条、第1条')).toEqual(['7-0002', '7-0001'])
  expect(find('工伤条例第3条')).toEqual(['local-0003'])
})

test('the new law is the one to come, as long as there is one', () => {
  const title = '中华人民共和国治安管理处罚法'
  storeTestLaw(db, makeTestLaw('public-order', title, [43]))
  const find = (query: string) => findTypedArticles(db, query)[0]?.articleId
  expect(find('新治安管理处罚法第43条')).toBe('public-order-0043')
  storeTestLaw(db, {
    ...makeTestLaw('public-order-next', `${title}（2025年）`, [43]),
    status: 'pending',
    effectiveDate: '2099-01-01',
  })
  expect(['新治安管理处罚法第43条', '新修订的治安处罚法第43条'].map(find)).toEqual(
    Array(2).fill('public-order-next-0043'),
  )
  expect(['治安管理处罚法第43条', '现行治安处罚法第43条', '治安处罚法第43条'].map(find)).toEqual(
    Array(3).fill('public-order-0043'),
  )
})

test('who names the year of a version means that text, though it has the title of the one in force', () => {
  const company = makeTestLaw('company', '中华人民共和国公司法', [20])
  storeTestLaw(db, { ...company, promulgationDate: '2023-12-29' })
  const former = makeTestLaw('company-2018', company.title, [20])
  storeTestLaw(db, { ...former, promulgationDate: '2018-10-26', status: 'amended' })
  const find = (query: string) => findTypedArticles(db, query)[0]?.articleId
  expect(['2018年公司法第20条', '公司法（2018年修正）第20条', '2019年的公司法20条'].map(find)).toEqual(
    Array(3).fill('company-2018-0020'),
  )
  expect(['2023年修订的公司法第20条', '公司法第20条'].map(find)).toEqual(Array(2).fill('company-0020'))
})
