// A wrong party of a title stands in every request: where 南京 is one, no court and no address has its town.

import { expect, test } from 'vitest'
import { findTitleParties, readKind } from './caseTitles'

const titles: [title: string, parties: string[]][] = [
  ['(2024)苏0583民初1234号 梁秀英诉昆山市中医院医疗损害责任纠纷', ['梁秀英', '昆山市中医院']],
  ['徐州矿务集团诉江苏煤炭设计院建设工程设计合同纠纷', ['徐州矿务集团', '江苏煤炭设计院']],
  ['陈诺诉花桥国际幼儿园侵权责任纠纷', ['陈诺', '花桥国际幼儿园']],
  ['李四诉南京永兴买卖合同纠纷', ['李四', '南京永兴']],
  ['杭州云栖诉宁波恒大建材承揽合同纠纷', ['杭州云栖', '宁波恒大建材']],
  ['王建国诉宏远建设工程有限公司劳动争议', ['王建国', '宏远建设工程有限公司']],
  ['鼎川公司诉陈立新公司证照返还纠纷', ['鼎川公司', '陈立新']],
  ['王芳诉陈立新股东损害公司债权人利益责任纠纷', ['王芳', '陈立新']],
  ['张三诉常德胜民间借贷纠纷', ['张三', '常德胜']],
  ['张三诉江苏买卖合同纠纷', ['张三']],
  ['赵强诉南京市鼓楼区人民政府行政复议案', ['赵强']],
  ['李桂花诉陈某某、平安财险机动车交通事故责任纠纷', ['李桂花', '平安财险']],
  ['张伟与太平洋保险机动车交通事故责任纠纷案', ['张伟', '太平洋保险']],
  ['志强诉晓燕借款', ['志强', '晓燕']],
  ['万达与高盛建设工程施工合同纠纷', ['万达', '高盛']],
  ['恒泰货款', ['恒泰']],
  ['业主诉开发商', []],
  ['建国路拆迁', []],
  ['云栖酒店诉恒筑、瀚图、正衡', ['云栖酒店', '恒筑', '瀚图', '正衡']],
]

test.each(titles)('%s', (title, parties) => {
  const found = findTitleParties(title, (term) => ['买卖合同', '建设工程'].includes(term))
  expect(found.map(({ value }) => value)).toEqual(parties)
})

test('who is on the roster is nobody else, whatever the title calls him', () => {
  const roster = [
    { value: '宁波海韵贸易有限公司', kind: 'company' as const },
    { value: '马建国', kind: 'person' as const },
  ]
  for (const title of ['海韵诉建国买卖合同纠纷', '海韵贸易与老马货款', '宁波海韵诉马建国'])
    expect(findTitleParties(title, () => false, roster)).toEqual([])
  expect(findTitleParties('金盛诉海韵买卖合同纠纷', () => false, roster)).toEqual([{ value: '金盛', kind: 'company' }])
})

test('a party is a firm by the sound of its name, but no whole name of a person is one', () => {
  for (const name of ['恒泰', '云杉文旅', '鼎川机电']) expect(readKind(name)).toBe('company')
  for (const name of ['李国泰', '丽华', '老周', '扎西顿珠', 'Henrik Lysgaard']) expect(readKind(name)).toBe('person')
})
