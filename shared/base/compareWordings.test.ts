// What a lawyer sees of a suggested wording beside that of the contract.

import { expect, test } from 'vitest'
import { diffWordings } from './compareWordings'

const signs = { same: '=', del: '-', add: '+' }
const cases = [
  {
    why: 'letters that two sentences share by chance are no common text',
    before: '无论发现何种情况，不得再向甲方主张责任。',
    after: '调解金额明显高于何种标准的，甲方不再承担责任。',
    runs: ['-无论发现何种情况，不得再向甲方主张责任。', '+调解金额明显高于何种标准的，甲方不再承担责任。'],
  },
  {
    why: 'a number changes as a whole',
    before: '乙方逾期付款的，应当支付违约金30%并赔偿甲方的全部损失。',
    after: '乙方逾期付款的，应当支付违约金35%并赔偿甲方的全部损失。',
    runs: ['=乙方逾期付款的，应当支付违约金', '-30%', '+35%', '=并赔偿甲方的全部损失。'],
  },
  { why: 'equal wordings', before: '同一句话', after: '同一句话', runs: ['=同一句话'] },
]

for (const { why, before, after, runs } of cases) {
  test(why, () => {
    expect(diffWordings(before, after).map(({ type, text }) => signs[type] + text)).toEqual(runs)
  })
}
