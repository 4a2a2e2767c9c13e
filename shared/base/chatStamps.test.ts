// A deadline must not begin on the day on which somebody wrote a message, nor may the day of a hearing be taken for one.

import { expect, test } from 'vitest'
import { blankChatStamps, findChatStamps } from './chatStamps'

const SAID = '判决书上周五就收到了'

const chats: [why: string, text: string, speakers: string[]][] = [
  ['each writes once', `2026-12-18 20:41 王五\n${SAID}\n2026-12-18 20:43 李律师\n来得及`, ['王五', '李律师']],
  ['the name stands first', `孙丽华 2026/12/21 9:12:05\n${SAID}`, ['孙丽华']],
  ['in brackets', `张三(2026-03-06 09:12:11)\n${SAID}\n[2026/3/6 9:13] 李四: 好`, ['张三', '李四']],
  ['a number in place of the name', `13800138000 2026-12-18 20:41\n${SAID}`, ['13800138000']],
  ['with a number behind the name', `2026-03-06 9:12:11 张三(10001)\n${SAID}`, ['张三']],
  ['a part of the day', `2026年3月6日 上午9:12\n${SAID}`, ['']],
  ['a day of the week', `2026-03-06 星期五 09:12 张三\n${SAID}`, ['张三']],
  ['a colon before the moment', `张三：2026-03-06 09:12\n${SAID}`, ['张三']],
  ['on one line with the message', `张三 2026-03-06 09:12：${SAID}`, ['张三']],
  ['a day alone between two hours', `王五 09:12\n${SAID}\n2026-12-18\n王五 20:41\n来得及吗`, ['王五', '', '王五']],
  ['a day alone between two messages', `王五：${SAID}\n2026-12-18\n王五：来得及吗`, ['']],
  ['the name tells of a case', `2026-12-18 20:41 王五借款判决案\n${SAID}`, ['王五借款判决案']],
  [
    'the name tells how far the case is',
    `王五已立案 2026-12-14 9:12\n${SAID}\n王五已立案 2026-12-18 20:41\n来得及吗`,
    ['王五已立案', '王五已立案'],
  ],
]
for (const [why, text, speakers] of chats) {
  test(`a stamp is found: ${why}`, () => {
    expect(findChatStamps(text).map(({ speaker }) => speaker)).toEqual(speakers)
    const blanked = blankChatStamps(text)
    expect([blanked.length, blanked.indexOf(SAID)]).toEqual([text.length, text.indexOf(SAID)])
    expect(blanked).not.toContain('2026')
  })
}

const events = [
  '2026-03-10 09:30 第一次开庭\n2026-04-12 14:00 第二次开庭',
  '2026-03-10 09:30 开庭\n被告没有到庭\n2026-04-12 14:00 开庭\n宣判',
  '2026-03-10 09:30 看现场\n2026-04-12 14:00 拿钥匙',
  '2026-03-10 09:30-11:00 开庭\n带证件原件',
  '开庭时间：2026-03-10 09:30\n开庭地点：第三法庭',
  '开庭时间\n2026-03-10 09:30\n开庭地点\n第三法庭',
  '2026年3月10日\n收到判决书',
  '甲方：青屿公司\n2026年3月10日\n乙方：临川公司\n2026年3月10日\n甲方：已付款',
]
for (const text of events) {
  test(`no stamp: ${text.replaceAll('\n', ' / ')}`, () => expect(findChatStamps(text)).toEqual([]))
}

test('a day that a chat tells of is none of its stamps', () => {
  const passedOn = `2026-12-18 20:41 王五\n法院发来短信：\n2027-01-12 09:30 开庭\n2026-12-18 20:43 李律师\n好的`
  const alone = `李律师 20:41\n哪天开庭？\n王五 20:42\n2027-01-12\n李律师 20:43\n好的`
  for (const text of [passedOn, alone]) expect(blankChatStamps(text).match(/\d{4}\S*/g)).toEqual(['2027-01-12'])
})
