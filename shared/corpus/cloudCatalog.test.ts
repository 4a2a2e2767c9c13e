import { expect, test } from 'vitest'
import { searchCloudCatalog } from './cloudCatalog'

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
