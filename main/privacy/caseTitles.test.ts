// A wrong party of a title stands in every request: where 南京 is one, no court and no address has its town.

import { expect, test } from 'vitest'
import { findTitleParties } from './caseTitles'

const titles: [title: string, parties: string[]][] = [
  ['(2024)苏0583民初1234号 梁秀英诉昆山市中医院医疗损害责任纠纷', ['梁秀英', '昆山市中医院']],
  ['徐州矿务集团诉江苏煤炭设计院建设工程设计合同纠纷', ['徐州矿务集团', '江苏煤炭设计院']],
  ['陈诺诉花桥国际幼儿园侵权责任纠纷', ['陈诺', '花桥国际幼儿园']],
  ['李四诉南京永兴买卖合同纠纷', ['李四', '南京永兴']],
  ['杭州云栖诉宁波恒大建材承揽合同纠纷', ['杭州云栖', '宁波恒大']],
  ['王建国诉宏远建设工程有限公司劳动争议', ['王建国', '宏远建设工程有限公司']],
  ['鼎川公司诉陈立新公司证照返还纠纷', ['鼎川公司', '陈立新']],
  ['王芳诉陈立新股东损害公司债权人利益责任纠纷', ['王芳', '陈立新']],
  ['张三诉常德胜民间借贷纠纷', ['张三', '常德胜']],
  ['张三诉江苏买卖合同纠纷', ['张三']],
  ['赵强诉南京市鼓楼区人民政府行政复议案', ['赵强']],
  ['李桂花诉陈某某、平安财险机动车交通事故责任纠纷', ['李桂花', '平安财险']],
  ['张伟与太平洋保险机动车交通事故责任纠纷案', ['张伟', '太平洋保险']],
  ['云栖酒店诉恒筑、瀚图、正衡', ['云栖酒店', '恒筑', '瀚图', '正衡']],
]

test.each(titles)('%s', (title, parties) => {
  const found = findTitleParties(title, (term) => term === '买卖合同')
  expect(found.map(({ value }) => value)).toEqual(parties)
})
