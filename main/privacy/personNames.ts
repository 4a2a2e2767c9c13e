// Finds the names of persons by the words beside them, such as 原告 or 先生.

import { isSentenceWord } from './companyNames'
import { EVERYDAY_SURNAMES } from './nameCharacters'
import { BLANKS, CJK, longestFirst, PARTY_LABEL, PERSON_ROLE } from './partyLabels'
import { AMBIGUOUS_SURNAMES, COMPOUND_SURNAMES, NOT_IN_ORG_NAME, PEOPLE, ROLE_FOLLOWING_TERM } from './partyWords'
import {
  hasClearEdges,
  hasTypicalGivenName,
  isOrdinaryWord,
  readPersonName,
  splitWords,
  startsWord,
} from './personShape'
import { STATUTE_WORDS } from './statuteWords'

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
/** 被告方张三, 被告方明确表示 */
const SIDE = /(?<=[告人])方$/
/** 其丈夫费长庚，同事柏文静说. Two characters may be any word: 妻子怀孕， */
const KIN_PATTERN = new RegExp(
  `(?:${longestFirst(PEOPLE).join('|')}|[表堂][兄弟哥姐妹]|[长次幼独养继三][子女]|[其之][夫妻子女父母兄弟姐妹]|[队班组厂站]长|[一两二][子女]|` +
    // 人事孙倩, but not 会计师, 售后; HR张敏.
    '会计(?!师)|销售(?!后)|\\b[Hh][Rr]|' +
    // 他叫马志强, 今借到马志强.
    '[我你他她][爸妈爷奶哥姐弟妹叔姨舅姑]|[大二三小][舅叔姨姑]|[我你他她这那](?=[叫是])|(?<=[个人位的道字，。、])(?=叫)|名为|[今兹](?:欠到?|借到?|收到))' +
    `(?:(?<called>名?叫|是)|[ \\u3000])?(?=[${CJK}]{2})`,
  'g',
)
const COMPOUND_NAME = new RegExp(
  `(?:${COMPOUND_SURNAMES.join('|')})` + `(?!某|总|先生|女士|小姐|同志|律师|法官|经理|老师|主任)[${CJK}]{1,2}`,
  'g',
)
const ONLY_CJK = new RegExp(`^[${CJK}]+$`)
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
  if (isOther || isTerm || TIME_AFTER_ROLE.test(behind) || PLACE.test(behind)) return null
  const value = readPersonName(behind)
  return value && !isCommonWord(text, start, value) ? value : null
}

/** 欧阳晓明: hardly a word begins like that, so no other word is needed beside it. 欧阳先生 and 欧阳答应 name nobody. */
export function findCompoundPersons(text: string): string[] {
  return [...text.matchAll(COMPOUND_NAME)].flatMap(({ index }) => {
    const name = readPersonName(text.slice(index, index + READ_LENGTH)) ?? ''
    const isLong = name.length > 3 && !AMBIGUOUS_SURNAMES.includes(name.slice(0, 2))
    const isName = name && (isLong || hasTypicalGivenName(name.slice(1)))
    return isName && !isOrdinaryWord(text.slice(index + 2, index + 4)) ? [name] : []
  })
}

/** Relatives and people of a firm, who have no role in the case. */
export function findPersonsAfterKin(text: string): string[] {
  return [...text.matchAll(KIN_PATTERN)].flatMap(({ index, 0: found, groups }) => {
    const start = index + found.length
    const [twice = ''] = /^(\p{Script=Han})\1/u.exec(text.slice(start, start + 2)) ?? []
    // 客服糖糖, but not 老板天天催.
    if (
      twice &&
      !isSentenceWord(twice.charAt(0)) &&
      !isOrdinaryWord(twice) &&
      startsWord(text, start) &&
      hasClearEdges(text, start, start + 2)
    )
      return [twice]
    const name = readPersonName(text.slice(start, start + READ_LENGTH))
    if (!name) return []
    // 老公叫高远， names him, whatever else it means.
    const isNamed = groups?.called === '叫' && !ONLY_CJK.test(text.charAt(start + name.length))
    const isWord =
      isOrdinaryWord(name) ||
      !startsWord(text, start) ||
      // 宁可欣 is no 宁可.
      [...(hasTypicalGivenName(name) && name.length > 2 ? [] : [name.slice(0, 2)]), name.slice(1)].some((pair) =>
        STATUTE_WORDS.has(pair),
      )
    return isNamed || !isWord ? [name] : []
  })
}

/** 阿依古丽·买买提, wherever she stands: on each side of the dot are characters that make no words. */
export function findDottedPersons(text: string): string[] {
  return [...text.matchAll(AROUND_DOT)].flatMap(([dot, before = '', behind = '']) => {
    const backwards = splitWords(before.replace(ROLE_BEFORE, '')).toReversed()
    const first = backwards[0]?.length === 1 ? readForeignPart(backwards).toReversed() : []
    const last = readForeignPart(splitWords(behind))
    return first.length && last.length ? [first.join('') + dot + last.join('')] : []
  })
}

const AROUND_DOT = new RegExp(`(?<=([${CJK}]{2,14}))[·•.．](?=([${CJK}]{2,10}))`, 'g')
const ROLE_BEFORE = new RegExp(`^.*${PERSON_ROLE}`)

/** The words up to the next one of the sentence. */
function readForeignPart(found: readonly string[]): readonly string[] {
  const end = found.findIndex((word, index) => {
    // 阿不都热依木
    return (isSentenceWord(word) && word !== '不') || (word.length > 1 && found.slice(0, index).join('').length > 1)
  })
  const part = end < 0 ? found : found.slice(0, end)
  return part.length > 1 ? part : []
}

/** 宝力德，蒙古族: whoever has a sex or a people is a person, whatever the name. */
export function findPersonsBeforePeoples(text: string): string[] {
  return [...text.matchAll(BEFORE_PEOPLE)].flatMap(([, name = '']) => {
    return ROLE_AT_START.test(name) || ROLE_FOLLOWING_TERM.includes(name) || isOrdinaryWord(name) ? [] : [name]
  })
}

const BEFORE_PEOPLE = new RegExp(
  `(?<=^|[\\s，。、；：“"（(:,;])([${CJK}·]{2,8})[，,、（(] ?(?:[男女]|[${CJK}]{1,4}族)(?=[，,。；;）)\\s]|$)`,
  'gm',
)

/** 张三先生, 葛平律师, and 高峰（以下简称“乙方”）, who has a word for a name. */
export function findPersonsBeforeMarks(text: string): string[] {
  return [...text.matchAll(MARK)].flatMap(({ index, groups }) => {
    const names = [4, 3, 2].map((length) => text.slice(Math.max(0, index - length), index))
    const name = names.find((one) => readPersonName(one) === one && startsWord(text, index - one.length))
    const isNobody = !name || name.includes('某') || STATUTE_WORDS.has(name) || (groups?.title && isOrdinaryWord(name))
    return isNobody ? [] : [name]
  })
}

const MARK = new RegExp(
  // 周明 zhou.ming@…
  ` ?[<（(]?(?=[\\w.+-]{1,40}@)|(?<title>先生|女士|律师(?!事务)|法官)|[（(](?:以下|下称|简称|公民身份|身份证|电话|手机|${PERSON_ROLE})`,
  'g',
)

/** 刘晓娟（崔子墨） */
export function findPersonsInBrackets(text: string): string[] {
  return [...text.matchAll(BRACKETED)].flatMap(([, name = '']) => {
    const isWhole = readPersonName(name) === name && (name.length > 2 || hasTypicalGivenName(name))
    const isName = isWhole && !EVERYDAY_SURNAMES.has(name.charAt(0))
    return isName &&
      !isOrdinaryWord(name) &&
      !isOrdinaryWord(name.slice(0, 2)) &&
      !STATUTE_WORDS.has(name.slice(0, 2)) &&
      !PLACE.test(name)
      ? [name]
      : []
  })
}

const BRACKETED = new RegExp(`[（(]([${CJK}]{2,3})[）)]`, 'g')

/** 小名豆豆, 用户“一颗柠檬糖” */
export function findNicknames(text: string): string[] {
  const named = [...text.matchAll(NICKNAME)].map(([, name = '']) => name)
  const users = [...text.matchAll(USER_NAME)].flatMap(([, ...found]) => found.find(Boolean)?.trim() ?? [])
  return [...named, ...users.filter((name) => !isFeature(name))]
}

/** 账号“注销”功能, 昵称是否可改 */
function isFeature(name: string): boolean {
  const [first = '', second] = splitWords(name)
  return isOrdinaryWord(name) || (name.length === 2 && !second) || isSentenceWord(first) || /^[不否可相未无]/.test(name)
}

const NICKNAME = new RegExp(
  `(?:小名|乳名|绰号|外号|花名|中文名|(?<![${CJK}])人称)[叫是为]?[“"”「:：]?([${CJK}]{2,4})(?![${CJK}])`,
  'g',
)

const USER_NAME =
  /(?:用户|买家|卖家|网友|博主|群友|昵称|网名|微信名|用户名|(?:抖音|微博|微信|快手|小红书|账|帐)号)[叫是为]?[:： ]?[“"「]([^”"」\n，。]{2,14})[”"」]|[“"「]([^”"」\n，。]{2,14})[”"」](?=[（(](?:收件人|手机|电话|微信))|(?:昵称|网名|微信名)[叫是为]?([\u4e00-\u9fa5]{2,8})(?![\u4e00-\u9fa5])/g

/** 当事人、金额 and 当事人、时间线 name nobody. */
function isCommonWord(text: string, start: number, name: string): boolean {
  return STATUTE_WORDS.has(name) || (text.charAt(start - 1) === '、' && STATUTE_WORDS.has(name.slice(0, 2)))
}
