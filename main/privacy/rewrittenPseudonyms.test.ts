// What an answer makes of its pseudonyms comes back too, where it can mean nobody else.

import { expect, test } from 'vitest'
import { restoreText } from './restoring'
import { sendRequest, streamAnswer } from './testAnswers'

const [A, B] = ['北京鼎川机电有限公司', '宁波鼎川贸易有限公司']

const answers: readonly (readonly [answer: string, restored: string])[] = [
  // Persons of one surname drawn together
  ['王某甲、乙二人应当还款', '王海涛、王德明二人应当还款'],
  ['王某甲、乙、丙均已签字，王某甲乙兄弟没有异议', '王海涛、王德明、王立均已签字，王海涛、王德明兄弟没有异议'],
  ['王某甲、乙公司应当还款，王某甲与乙方签约', `王海涛、${B}应当还款，王海涛与乙方签约`],
  ['王某甲、乙应当还款，王某甲、丁二人', '王海涛、乙应当还款，王海涛、丁二人'],
  // Companies
  ['甲、乙两公司的合同有效，甲乙公司均盖章', `${A}、${B}的合同有效，${A}、${B}均盖章`],
  ['例如，甲、乙两公司签订买卖合同，甲公司不交货', '例如，甲、乙两公司签订买卖合同，甲公司不交货'],
  ['甲公司与甲、乙、丙三公司，甲乙双方', `${A}与甲、乙、丙三公司，甲乙双方`],
  ['甲机电有限公司（盖章），乙公司有限公司，乙机电有限公司', `${A}（盖章），${B}，乙机电有限公司`],
  ['Companies A and B signed. Company A Ltd. shall pay', `${A} and ${B} signed. ${A} shall pay`],
  // Who would be defined as himself
  ['甲公司（以下简称“甲公司”）与乙公司（下称“乙方”）', `${A}与${B}（下称“乙方”）`],
  // Labels
  ['电话：【手机号1、2】或[手机号 2]', '电话：13812345678、13987654321或13987654321'],
  [
    '手机号1：【手机号1】；王某甲（手机号1），提供手机号1个',
    '手机号1：13812345678；王海涛（13812345678），提供手机号1个',
  ],
  // Another title, and a verb that is one too
  ['尊敬的赵某甲先生：赵某甲代表公司', '尊敬的赵先生：赵总代表公司'],
  // Nobody was called 鼎川 alone
  ['如果丙公司愿意代为还款', '如果丙公司愿意代为还款'],
  // A click would tell whom the lawyer asks about
  ['[甲公司](https://example.com/search?key=甲公司)，甲公司', `[${A}](https://example.com/search?key=甲公司)，${A}`],
]

test.each(answers)('%s', (answer, restored) => {
  const request = `请教：${A}和${B}欠款，王海涛、王德明、王立签字，赵总担保，电话13812345678、13987654321`
  const names = [A, B, '王海涛', '王德明', '王立']
  const state = sendRequest(request, names)
  expect(restoreText(answer, state)).toBe(restored)
  expect(streamAnswer(answer, state)).toBe(restored)
})

test.each([
  ['甲公司、乙保险公司应当赔偿', `${A}、平安财产保险股份有限公司应当赔偿`],
  [
    '甲、乙两公司应当赔偿，乙公司在限额内先行赔付',
    `${A}、平安财产保险股份有限公司应当赔偿，平安财产保险股份有限公司在限额内先行赔付`,
  ],
  ['乙保险股份有限公司，乙保险拒赔', '平安财产保险股份有限公司，平安财产保险股份有限公司拒赔'],
  [
    'Insurance Company B shall pay, and Company B has not',
    '平安财产保险股份有限公司 shall pay, and 平安财产保险股份有限公司 has not',
  ],
])('an insurer comes back, whatever the model calls him: %s', (answer, restored) => {
  const insurer = '平安财产保险股份有限公司'
  const state = sendRequest(`${A}投保，被告${insurer}拒赔，王海涛受伤`, [A, insurer, '王海涛'])
  expect(restoreText(answer, state)).toBe(restored)
  expect(streamAnswer(answer, state)).toBe(restored)
})
