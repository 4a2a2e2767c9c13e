import { expect, test, vi } from 'vitest'
import { discoverMaskTerms } from './partyDiscovery'

const cases = [
  {
    why: 'companies come before persons',
    text: '乙方：王海涛，甲方：北京鼎川机电有限公司',
    found: '北京鼎川机电有限公司 王海涛',
  },
  { why: 'a name ends at its legal form', text: '鼎川公司蓝天公司', found: '鼎川公司 蓝天公司' },
  { why: 'offices of lawyers', text: '鼎川律师事务所和蓝天会计师事务所', found: '鼎川律师事务所 蓝天会计师事务所' },
  { why: 'the whole legal form belongs to the name', text: '鼎川集团有限公司', found: '鼎川集团有限公司' },
  { why: 'a notice is no part of the name', text: '该公司已通知鼎川机电有限公司', found: '鼎川机电有限公司' },
  { why: 'any insurer', text: '保险公司已赔付', found: '' },
  { why: 'a statute', text: '中华人民共和国公司法', found: '' },
  { why: 'words that run on', text: '乙方鼎川机电有限公司法定代表人张三', found: '张三' },
  { why: 'the minutes before it', text: '2024年3月1日 10:30北京鼎川机电有限公司来函', found: '北京鼎川机电有限公司' },
  {
    why: 'a date and a role before it',
    text: '2024年3月1日原告（反诉被告）：鼎川机电有限公司',
    found: '鼎川机电有限公司',
  },
  { why: 'brackets within', text: '鼎川（北京）机电有限公司、（一）公司', found: '' },
  { why: 'a company as a pronoun', text: 'n本公司。就本公司。感谢贵公司', found: '' },
  { why: 'an authority', text: '北京市海淀区市场监管有限公司', found: '' },
  { why: 'no person within a company', text: '甲方：王氏集团', found: '王氏集团' },
  { why: 'each role has its person', text: '原告张三，被告李四，申请人为李娜', found: '张三 李四 李娜' },
  { why: 'the second role word is read as part of the first name', text: '原告张三被告李四', found: '张三' },
  { why: 'the longer role word', text: '被告人张三。被告（反诉原告）李四', found: '张三 李四' },
  { why: 'the next word begins within the run', text: '原告陈平主张自己，被告张三支付货款', found: '陈平 张三' },
  { why: 'no known word follows', text: '被告王海涛拒不还款', found: '王海涛' },
  { why: 'three and four characters', text: '原告张三丰，被告司马相如说', found: '张三丰 司马相如' },
  { why: 'a role without a name', text: '被告陈述称，当事人申请', found: '' },
  { why: 'before an honorific', text: '由王海先生出席，欧阳明华女士与张三先生', found: '王海 欧阳明华 张三' },
  { why: 'before the role in brackets', text: '陈平（以下简称“乙方”）', found: '陈平' },
]

for (const { why, text, found } of cases) {
  test(`${text}: ${why}`, () => {
    expect(
      discoverMaskTerms(text)
        .map(({ value }) => value)
        .join(' '),
    ).toBe(found)
  })
}

test('a company that is statute vocabulary is dropped, and no person is read out of it', () => {
  expect(discoverMaskTerms('甲方：王氏集团', (term) => term === '王氏集团')).toEqual([])
})

test('sixty names are enough, and the library is asked once for each', () => {
  const digits = ['一', '二', '三', '四', '五', '六', '七', '八']
  const names = digits.flatMap((first) => digits.map((second) => `王${first}${second}`))
  const isStatuteVocabulary = vi.fn(() => false)
  const terms = discoverMaskTerms([...names, ...names].map((name) => `原告${name}，`).join(''), isStatuteVocabulary)
  expect(terms).toEqual(names.slice(0, 60).map((value) => ({ value, kind: 'person' })))
  expect(isStatuteVocabulary).toHaveBeenCalledTimes(60)
})
