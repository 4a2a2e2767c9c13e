// Finds the names of persons by the words beside them, such as 原告 or 先生.

import { isTransliterated } from './minorityNames'
import { EVERYDAY_SURNAMES, isFunctionWord, isGivenCharacter } from './nameCharacters'
import { BLANKS, CJK, PARTY_LABEL, PERSON_ROLE } from './partyLabels'
import { COMPOUND_SURNAMES, NOT_IN_ORG_NAME, ROLE_FOLLOWING_TERM, SURNAMES } from './partyWords'
import { hasTypicalGivenName, isOrdinaryWord, readPersonName, startsWord } from './personShape'
import { STATUTE_WORDS } from './statuteWords'
import { isDictionaryWord, KIND, kindOfWord } from './textWords'
import { findWords } from './wordSearch'

const ROLE_AT_START = new RegExp(`^${PERSON_ROLE}`)
const PERSON_PATTERN = new RegExp(
  // 张　三 is how print sets two characters as wide as three.
  `${PARTY_LABEL}(?:[:：为是、,，]${BLANKS})?(?:(?<=[:：]\\s*)(?:经理|主任|主管|店长|会计))?` +
    `(?:(?<run>[${CJK}]{2,4})|(?<wide>[${CJK}][ \\u3000]{1,4}[${CJK}])(?![${CJK}]))`,
  'g',
)
/** 甲方于到货后七日内, 乙方于月底前: 于 is a surname too. */
const TIME_AFTER_ROLE = /^于..(?:[后前时内起]|[之当]日)/
/** 收件人：广东省深圳市, and 常州市: an address that had lost its beginning would no longer be known for one. */
const PLACE = /^..?[省市县区](?!场)/
/** 委托人和海峰都签, 被告与方敏均到庭 */
const JOINED = /^[和与跟及]\p{Script=Han}{1,3}?(?:都(?!不是)|均|[两二]人|双方)/u
/** 被告方张三, 被告方明确表示 */
const SIDE = /(?<=[告人甲乙丙丁])方$/
/** A name and what tells where it ends. */
const READ_LENGTH = 24

export function findPersonsAfterRoles(text: string): string[] {
  const names: string[] = []
  const pattern = new RegExp(PERSON_PATTERN)
  for (let match = pattern.exec(text); match; match = pattern.exec(text)) {
    const { role = '', run = '', wide = '' } = match.groups ?? {}
    const start = pattern.lastIndex - run.length - wide.length
    const isSide = run.startsWith('方') && SIDE.test(text.slice(start - 1, start + 1))
    const nameStart = isSide && readNameAt(text, start + 1) ? start + 1 : start
    const name = wide ? readWideName(wide) : readNameAt(text, nameStart)
    if (name) names.push(name)
    // The next role may follow at once: 原告张三被告李四, 甲方联系人：李四.
    pattern.lastIndex = name && !wide ? nameStart + name.length : match.index + role.length
    // 股东张三、李四
    while (name && text.charAt(pattern.lastIndex) === '、') {
      const next = readNameAt(text, pattern.lastIndex + 1)
      if (!next) break
      names.push(next)
      pattern.lastIndex += next.length + 1
    }
  }
  return names
}

/** 律师傅敏, 业主任丽 and 房东方丽, where one reads 师傅, 主任 and 东方. But 业主任意 and 交警方面 name nobody. */
export function findPersonsBehindPosts(text: string): string[] {
  return [...text.matchAll(BEFORE_SURNAME)].flatMap(({ index, 0: post }) => {
    const start = index + post.length
    const name = [3, 2]
      .map((length) => text.slice(start, start + length))
      .find(
        (one) =>
          hasTypicalGivenName(one) &&
          !isOrdinaryWord(one) &&
          !(one.length === 3 && isOrdinaryWord(one.slice(0, 2))) &&
          startsWord(text, start + one.length),
      )
    return name ? [name] : []
  })
}

const BEFORE_SURNAME =
  /(?:律师|医师|药师|技师|厨师|工程师|拍卖师|会计师)(?=傅)|[业车店债雇船货]主(?=[任管席])|[房股]东(?=方)|下属(?=于)|[交民刑]警(?=方)/g

function readWideName(printed: string): string | null {
  const value = printed.replace(/\s/g, '')
  return readPersonName(value) === value && !ROLE_FOLLOWING_TERM.includes(value) ? value : null
}

/** The name right behind a role word. */
function readNameAt(text: string, start: number): string | null {
  const behind = text.slice(start, start + READ_LENGTH)
  // 丁方 and 经手人 begin with a surname too, and 乙方于签约当日 names nobody.
  const isOther = ROLE_AT_START.test(behind) || NOT_IN_ORG_NAME.includes(behind.slice(1, 3))
  const isTerm = ROLE_FOLLOWING_TERM.includes(behind.slice(0, 2))
  if (isOther || isTerm || TIME_AFTER_ROLE.test(behind) || PLACE.test(behind) || JOINED.test(behind)) return null
  const value = readPersonName(behind)
  return value && !isCommonWord(text, start, value) && !isThing(value) && !hasDone(value) ? value : null
}

/** 原告曾催讨, 原告曾承诺付款. But 高建设 is somebody. */
function hasDone(name: string): boolean {
  const [surname, given] = [name.charAt(0), name.slice(1)]
  return (
    given.length === 2 &&
    EVERYDAY_SURNAMES.has(surname) &&
    (kindOfWord(given) === KIND.verb || (surname === '曾' && isOrdinaryWord(given))) &&
    (surname === '曾' || !hasTypicalGivenName(name))
  )
}

/** 石料款, and 农行卡 and 农信社 */
const isThing = (name: string) =>
  /^农[行信商合]/.test(name) ||
  (name.length === 3 && isDictionaryWord(name.slice(0, 2)) && !isGivenCharacter(name.charAt(2)))

/** 宝力德，蒙古族: whoever has a sex or a people is a person, whatever the name. */
export function findPersonsBeforePeoples(text: string): string[] {
  return [...text.matchAll(BEFORE_PEOPLE)].flatMap(([, name = '']) => {
    // 我叫熊丽琼，文山人，苗族
    // 早上九点接待，女，四十岁
    const isSentence = name.length > 4 && !name.includes('·') && !isTransliterated(name)
    const isNone = isSentence || ROLE_AT_START.test(name) || /^.{2,3}人$/.test(name)
    return isNone || isOrdinaryWord(name) ? [] : [name]
  })
}

const BEFORE_PEOPLE = new RegExp(
  `(?<=^|[\\s，。、；：“"（(:,;]|\\d[.．、])([${CJK}·]{2,8})[，,、（(] ?(?:[男女]|[${CJK}]{1,4}族)(?=[，,。；;）)\\s]|$)`,
  'gm',
)

/** 陈𬭚来了: such characters stand in names alone. */
export function findPersonsByRareCharacters(text: string): string[] {
  return [...text.matchAll(RARE)].flatMap(([name]) => (SURNAMES.has(name.charAt(0)) ? name : []))
}

/** But 㗎 ends a sentence in Cantonese. */
const RARE = /[\u4e00-\u9fff]{1,2}(?:(?!㗎)[\u3400-\u4dbf]|[\ud840-\ud8ff][\udc00-\udfff])/g

/** 张三先生, 葛平律师, and 高峰（以下简称“乙方”）, who has a word for a name. */
export function findPersonsBeforeMarks(text: string): string[] {
  return [...text.matchAll(MARK)].flatMap(({ index, groups }) => {
    const names = [4, 3, 2].map((length) => text.slice(Math.max(0, index - length), index))
    // 房东吕女士 is 吕女士.
    const isPost = (one: string) => one.length === 3 && isOrdinaryWord(one.slice(0, 2)) && SURNAMES.has(one.charAt(2))
    const name = names.find(
      (one) =>
        readPersonName(one) === one &&
        !isPost(one) &&
        // 和欧阳女士
        !COMPOUND_SURNAMES.has(one.slice(1)) &&
        startsWord(text, index - one.length),
    )
    // 乙方一（保证人）
    const isSide = name?.startsWith('方') && SIDE.test(text.slice(0, index - name.length + 1).slice(-2))
    const isNobody =
      !name ||
      isSide ||
      name.includes('某') ||
      // 后续找律师谈
      (groups?.title && /[找请叫跟约换]$/.test(name)) ||
      STATUTE_WORDS.has(name) ||
      // 从鲁女士的卡
      (groups?.title && (isOrdinaryWord(name) || (name.length === 2 && /[从向由与对给被]/.test(name.charAt(0)))))
    // 贺老先生 is rather called so than 贺老. But 应老先生 could be whom something is done for.
    const isCalledSo = /^.老$/.test(name ?? '') && !isFunctionWord(name?.charAt(0) ?? '')
    return isNobody ? [] : [isCalledSo ? name + (groups?.title ?? '') : name]
  })
}

const MARK = new RegExp(
  // 周明 zhou.ming@…
  ` ?[<（(]?(?=[\\w.+-]{1,40}@)|(?<title>先生|女士|律师(?!事务)|法官)|[（(](?:以下|下称|简称|公民身份|身份证|电话|手机|${PERSON_ROLE})`,
  'g',
)

/** 邓和平 of 邓和平、涂水根, where one of them is known. */
export function findPersonsListedWith(persons: readonly string[], text: string): string[] {
  const isName = (word: string) =>
    word.length === 3 &&
    readPersonName(word) === word &&
    hasTypicalGivenName(word) &&
    !isOrdinaryWord(word) &&
    // 王强五成、潘晓琳五成
    !/[一二三四五六七八九]成$/.test(word)
  return findWords(text, persons).flatMap(({ word, start }) => {
    const end = start + word.length
    const before = text.charAt(start - 1) === '、' ? text.slice(Math.max(0, start - 4), start - 1) : ''
    const behind = /^、(...)(?:[，、。；在]|$)/.exec(text.slice(end, end + 5))?.[1] ?? ''
    return [before, behind].filter((one) => isName(one) && startsWord(text, text.indexOf(one, start - 4)))
  })
}

/** 当事人、金额 and 当事人、时间线 name nobody. */
function isCommonWord(text: string, start: number, name: string): boolean {
  return STATUTE_WORDS.has(name) || (text.charAt(start - 1) === '、' && STATUTE_WORDS.has(name.slice(0, 2)))
}
