// Who speaks in a chat, a transcript or below a post, whatever he calls himself there: 孙丽华, 隆碧, 静静🌸, Ken_fit.

import { readAddress } from './addresses'
import { LABEL_TAIL } from './auditWords'
import { CJK, longestFirst, PERSON_ROLE } from './partyLabels'
import { PEOPLE } from './partyWords'
import { isOrdinaryWord, readPersonName, splitWords } from './personShape'
import { STATUTE_WORDS } from './statuteWords'
import { findWords } from './wordSearch'

/** 孙丽华 2026/12/21 9:12:05, as chats are copied. Neighbours are called 1203晓岚 there. */
const TIMED = new RegExp(
  `^[ \\t]*(?:\\d{1,5}[-# ]?)?(?<name>[${CJK}A-Za-z][${CJK}A-Za-z0-9·._-]{0,11})[ \\t\\u3000]*[（(\\[]?(?:(?:\\d{4}[-/年.])?\\d{1,2}[-/月.]\\d{1,2}日?[ \\t]+)?(?:[上下中]午|晚上|凌晨)?\\d{1,2}:\\d{2}(?::\\d{2})?[）)\\]]?[ \\t]*[:：]?[ \\t]*$`,
  'gm',
)
/** 王建军：下周一定。 静静回复肥仔聪：好 */
const LINE =
  /^[ \t]*[“"]?(?<name>[^\s:：，,。；;、！？?"“”《》【】（）()|]{2,14}?)[”"]?(?:回复[“"]?(?<other>[^\s:：，,。；;、"“”]{2,14})[”"]?)?(?:[（(][^（()）\n]{1,12}[）)]|[ \t]+\d{1,2}[/月.-]\d{1,2}日?)?[ \t]*[:：]/gm
/** 发送时间 2024/1/2 9:30 */
const TIME_LABEL = /(?:时间|日期|时刻|[自至于到从日时]|开庭|开始|结束|截止|记录|会议|签到|[上下]班)$/
/** So people call whom they write to, and many others. */
const RELATIVE =
  /^(?:[爸妈爷奶哥姐弟妹]{2}|老[爸妈公婆大师板]|[大小][哥姐弟妹]|儿子|女儿|宝[贝宝]|对方|本人|自己|[我你他她])$/
/** Minutes write 申代 and 被代 for who represents the sides. */
const ROLE = new RegExp(`^(?:${PERSON_ROLE}|[问答]|[申被原上诉]?代$|首席)`)
/** So many lines of people who speak several times make a conversation. Then who speaks once is somebody too. */
const MIN_LINES = 4

export function findSpeakers(text: string): string[] {
  const timed = [...text.matchAll(TIMED)].map(({ groups }) => groups?.name ?? '')
  const lines = [...text.matchAll(LINE)].flatMap(({ groups }) => [groups?.name ?? '', groups?.other ?? ''])
  const isRepeated = (name: string, names: string[]) => names.indexOf(name) !== names.lastIndexOf(name)
  const isChat = new Set(timed.filter((name) => isRepeated(name, timed))).size > 1
  const named = [...new Set(lines)].filter((name) => name.length > 1 && !isFieldLabel(name))
  const places = findWords(text, named).map(({ word }) => word)
  const repeated = lines.filter((name) => named.includes(name) && isRepeated(name, places))
  const isConversation = repeated.length >= MIN_LINES && new Set(repeated).size > 1
  const speakers = [
    // In a chat 梅子 is no fruit.
    ...timed.filter(
      (name) => readPersonName(name) === name || (isRepeated(name, timed) && (isChat || !isOrdinaryWord(name))),
    ),
    ...(isConversation ? named : repeated.filter((name) => readPersonName(name) === name)),
  ]
  return [...new Set(speakers.map(withoutDecoration))].filter(
    (name) =>
      name.length > 1 && !ROLE.test(name) && !RELATIVE.test(name) && !STATUTE_WORDS.has(name) && !TIME_LABEL.test(name),
  )
}

/** 组长蒙继光 */
const POST = new RegExp(
  `^(?:${longestFirst(PEOPLE).join('|')}|店员|管家|买家|卖家|代表|律师|会计|[组班队村厂店]长)(?=..)`,
)

/** 静静🌸 is called 静静 too, and 庆哥铝材 is 庆哥. */
function withoutDecoration(name: string): string {
  const plain = name.replace(/^[^\p{L}\d]+|[^\p{L}\d]+$/gu, '').replace(POST, '')
  const called = plain.slice(0, 2)
  return plain.length > 3 && readAddress(called)?.after ? called : plain
}

/** And 送货人, 老潘的说明 */
const FIELD_TAIL = /(?:地址|邮箱|情况|[人方者])$|的/
/** 住所地, 其他证件及号码, 诉讼费负担. In front it may be a surname: 费建国. */
const AMONG_WORDS = /^[及和或与地费]$/

/** 车牌号, 联系方式: made of words, or with the end of one. */
function isFieldLabel(name: string): boolean {
  const words = splitWords(name).filter((word, index) => /\p{L}/u.test(word) && !(index > 0 && AMONG_WORDS.test(word)))
  return (
    LABEL_TAIL.has(name.slice(-1)) ||
    FIELD_TAIL.test(name) ||
    /^[\d第一二三四五六七八九十]/.test(name) ||
    words.every((word) => /^\p{Script=Han}{2,}$/u.test(word) && isOrdinaryWord(word))
  )
}
