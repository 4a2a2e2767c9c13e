import { expect, test } from 'vitest'
import { missingCitedTitles, searchCloudCatalog, suggestCloudLaws } from './cloudCatalog'

test('of the laws with the word in their title, those in force come first, and none that is on the desk', () => {
  const catalog = [
    { title: '合同法', status: 'repealed' },
    { title: '劳动合同法', status: 'effective' },
    { title: '合同编通则解释', status: '' },
    { title: '合同管理办法', status: 'pending' },
    { title: '刑法', status: 'effective' },
  ]
  const titles = (query: string) =>
    searchCloudCatalog(query, new Set(['劳动合同法']), catalog, 2).map((law) => law.title)
  expect(titles(' 合同 ')).toEqual(['合同编通则解释', '合同管理办法'])
  expect(titles(' ')).toEqual([])
})

test('a law that an answer cites and the desk lacks is offered once, under its whole title and in force', () => {
  const entry = (lawId: string, title: string, status = 'effective') => ({ lawId, title, status })
  const catalog = [
    entry('old', '中华人民共和国公司法', 'amended'),
    entry('company', '中华人民共和国公司法'),
    entry('labour', '中华人民共和国劳动合同法'),
    entry('marriage', '中华人民共和国婚姻法', 'repealed'),
    entry('rules', '最高人民法院关于适用《中华人民共和国公司法》的规定'),
  ]
  const desk = new Set(['中华人民共和国民法典'])
  const text =
    '《民法典》《公司法》《合同法》与《中华人民共和国公司法》《公司法》《婚姻法》《关于适用〈中华人民共和国公司法〉的规定》'
  const missing = missingCitedTitles(text, desk)
  expect(missing).not.toContain('民法典')
  expect(suggestCloudLaws(missing, desk, catalog).map(({ lawId }) => lawId)).toEqual(['company', 'marriage', 'rules'])
})
