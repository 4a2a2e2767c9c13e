// Finds the names of persons by the words beside them, such as 原告 or 先生, and by their surnames.

import { BLANKS, CJK, PARTY_LABEL, PERSON_ROLE } from './partyLabels'
import {
  AMBIGUOUS_SURNAMES,
  COMPOUND_SURNAMES,
  NAME_FOLLOWER,
  NOT_IN_NAME,
  NOT_IN_ORG_NAME,
  ROLE_FOLLOWING_TERM,
  SURNAMES,
} from './partyWords'
import { STATUTE_WORDS } from './statuteWords'

/** True when a company's name lies on these characters: no person is looked for there. */
export type SpanTest = (start: number, end: number) => boolean

const ROLE_AT_START = new RegExp(`^${PERSON_ROLE}`)
/** 罗某租赁合同: a judgment's own pseudonym has ended before. */
const BEYOND_PSEUDONYM = /^.{1,2}某[^某甲乙丙丁]/
const PERSON_PATTERN = new RegExp(
  // 张　三 is how print sets two characters as wide as three.
  `${PARTY_LABEL}(?:[:：为是、,，]${BLANKS})?(?:(?<=[:：]\\s*)(?:经理|主任|主管|店长|会计))?` +
    `(?:(?<run>[${CJK}]{2,4})|(?<wide>[${CJK}][ \\u3000]{1,4}[${CJK}])(?![${CJK}]))`,
  'g',
)
/** 甲方于到货后七日内, 乙方于月底前: 于 is a surname too. */
const TIME_AFTER_ROLE = /^于..(?:[后前时内起]|[之当]日)/
/** 收件人：广东省深圳市, and 常州市: an address that had lost its beginning would no longer be known for one. */
const PLACE = /^..?[省市县](?!场)/
const HONORIFIC_PATTERN = /先生|女士|同志/g
const TRAILING_ROLE_PATTERN = new RegExp(`[（(](?:以下)?(?:简称|称)?\\s*["“”'‘’]?${PERSON_ROLE}["“”'‘’]?\\s*[）)]`, 'g')
/** 贺兰英（青屿公司法定代表人）, 慕容雪（原告之妻） */
const TRAILING_POST_PATTERN = new RegExp(
  `[（(](?:[${CJK}]{1,20}(?:法定代表人|法人代表|负责人|实际控制人|股东|董事长?|监事|经理|会计|出纳|员工|职工)|` +
    `[${CJK}]{0,20}(?:妻子|丈夫|父亲|母亲|儿子|女儿|之[妻夫父母子女兄弟姐妹]))[）)]`,
  'g',
)
/** 其丈夫费长庚，同事柏文静说. Two characters may be any word: 妻子怀孕， */
const KIN_PATTERN = new RegExp(
  '(?:丈夫|妻子|前夫|前妻|老公|老婆|儿子|女儿|父亲|母亲|弟弟|哥哥|姐姐|妹妹|之[夫妻子女父母兄弟姐妹]|同事|邻居|第三者|' +
    '会计(?!师)|出纳|经理|店长|主管|老板|员工|司机|保姆)' +
    `(?<name>[${CJK}]{3})(?=[^${CJK}]|[名签称说])`,
  'g',
)
/** 李建国（电话0571-88253417） */
const CONTACT_PATTERN = /[（(](?:联系)?(?:电话|手机|方式|微信|身份证)/g
const COMPOUND_NAME = new RegExp(
  `(?:${COMPOUND_SURNAMES.filter((surname) => !AMBIGUOUS_SURNAMES.includes(surname)).join('|')})` +
    `(?!某|总|先生|女士|小姐|同志|律师|法官|经理|老师|主任)[${CJK}]{1,2}`,
  'g',
)
const DOTTED_NAME = new RegExp(
  `${PARTY_LABEL}(?:[:：为是]${BLANKS})?(?<name>[${CJK}]{1,8}(?:[·•][${CJK}]{1,8}){1,3})(?![${CJK}·•])`,
  'g',
)
const ONLY_CJK = new RegExp(`^[${CJK}]+$`)

export function findPersonsAfterRoles(text: string, isClaimed: SpanTest): string[] {
  const names: PersonName[] = []
  const pattern = new RegExp(PERSON_PATTERN)
  for (let match = pattern.exec(text); match; match = pattern.exec(text)) {
    const { role = '', run = '', wide = '' } = match.groups ?? {}
    const start = pattern.lastIndex - run.length - wide.length
    const name = isClaimed(start, pattern.lastIndex)
      ? null
      : wide
        ? readWideName(wide)
        : narrowPersonName(text, start, run)
    if (name) names.push(name)
    // The next role may follow at once: 原告张三被告李四, 甲方联系人：李四.
    pattern.lastIndex = name && !wide ? start + name.value.length : match.index + role.length
  }
  return settleNames(names)
}

/** 池勇酒后 names 池勇, when he stands alone elsewhere. */
function settleNames(names: PersonName[]): string[] {
  const whole = new Set(names.filter(({ isWhole }) => isWhole).map(({ value }) => value))
  return names.map(({ value }) => (!whole.has(value) && whole.has(value.slice(0, -1)) ? value.slice(0, -1) : value))
}

/** `isWhole` is false when more characters follow: the next word may have begun within the name. */
type PersonName = { value: string; isWhole: boolean }

function readWideName(printed: string): PersonName | null {
  const value = printed.replace(/\s/g, '')
  return looksLikeName(value) && !ROLE_FOLLOWING_TERM.includes(value) ? { value, isWhole: true } : null
}

/** Finds where the name ends in the run of characters after a role word. */
function narrowPersonName(text: string, start: number, run: string): PersonName | null {
  // 丁方 and 经手人 begin with a surname too, and 乙方于签约当日 names nobody.
  const isOther = ROLE_AT_START.test(run) || NOT_IN_ORG_NAME.includes(run.slice(1, 3))
  if (isOther || TIME_AFTER_ROLE.test(text.slice(start, start + 5)) || PLACE.test(text.slice(start, start + 5)))
    return null
  if (ROLE_FOLLOWING_TERM.includes(run.slice(0, 2))) return null
  const maxLength = hasCompoundSurname(run) ? 4 : 3
  // 原告：李和平， holds a character that elsewhere ends a name.
  const isAlone = run.length <= maxLength && !ONLY_CJK.test(text.charAt(start + run.length)) && isLabelled(text, start)
  if (isAlone && hasSurname(run)) return { value: run, isWhole: true }
  let fallback: PersonName | null = null
  for (let length = Math.min(maxLength, run.length); length >= 2; length--) {
    const value = run.slice(0, length)
    const end = start + length
    // 张三支付: the third character already belongs to the next word.
    if (ROLE_FOLLOWING_TERM.includes(text.slice(end - 1, end + 1)) || !looksLikeName(value)) continue
    if (isCommonWord(text, start, value)) continue
    const next = text.charAt(end)
    if (isNameBoundary(next)) return { value, isWhole: !ONLY_CJK.test(next) }
    // 代表：全体股东
    if (!(isLabelled(text, start) && STATUTE_WORDS.has(value.slice(0, 2)))) fallback ??= { value, isWhole: false }
  }
  return fallback
}

/** 欧阳晓明: hardly a word begins like that, so no other word is needed beside it. 欧阳先生 alone names nobody. */
export function findCompoundPersons(text: string, isClaimed: SpanTest): string[] {
  const names = [...text.matchAll(COMPOUND_NAME)].flatMap(({ index, 0: found }): PersonName[] => {
    const value = /[说于到]/.test(found.charAt(3)) || NOT_IN_NAME.has(found.charAt(3)) ? found.slice(0, 3) : found
    const end = index + value.length
    if (isClaimed(index, end) || !looksLikeName(value)) return []
    return [{ value, isWhole: !ONLY_CJK.test(text.charAt(end)) }]
  })
  return settleNames(names)
}

/** Relatives and people of a firm, who have no role in the case. */
export function findPersonsAfterKin(text: string, isClaimed: SpanTest): string[] {
  return [...text.matchAll(KIN_PATTERN)].flatMap(({ index, 0: found, groups }) => {
    const name = groups?.name ?? ''
    const end = index + found.length
    const isWord =
      [name.slice(0, 2), name.slice(1)].some((pair) => STATUTE_WORDS.has(pair)) || isNameBoundary(name.charAt(2))
    return isWord || isClaimed(end - 3, end) || !looksLikeName(name) ? [] : [name]
  })
}

/** 申请人：阿依古丽·买买提，女. The end of such a name is sure where no further character follows. */
export function findDottedPersons(text: string, isClaimed: SpanTest): string[] {
  return [...text.matchAll(DOTTED_NAME)].flatMap(({ index, 0: found, groups }) => {
    const name = groups?.name ?? ''
    const end = index + found.length
    return name && !isClaimed(end - name.length, end) ? [name] : []
  })
}

/** Persons before an honorific, then those before their role or their number in brackets: 陈平（以下简称“乙方”）. */
export function findPersonsBeforeMarks(text: string, isClaimed: SpanTest): string[] {
  return [HONORIFIC_PATTERN, TRAILING_ROLE_PATTERN, TRAILING_POST_PATTERN, CONTACT_PATTERN]
    .flatMap((pattern) => [...text.matchAll(pattern)])
    .flatMap((mark) => findNameBefore(text, mark.index, isClaimed) ?? [])
}

function findNameBefore(text: string, end: number, isClaimed: SpanTest): string | null {
  for (let length = Math.min(4, end); length >= 2; length--) {
    const name = text.slice(end - length, end)
    if (!ONLY_CJK.test(name) || isClaimed(end - length, end)) continue
    if (length === 4 && !hasCompoundSurname(name)) continue
    if (looksLikeName(name) && !isCommonWord(text, end - length, name)) return name
  }
  return null
}

/** 当事人、金额 and 当事人、时间线 name nobody. Right behind a colon stands a name all the same: 被告：黄河. */
function isCommonWord(text: string, start: number, name: string): boolean {
  if (isLabelled(text, start)) return false
  return STATUTE_WORDS.has(name) || (text.charAt(start - 1) === '、' && STATUTE_WORDS.has(name.slice(0, 2)))
}

function isLabelled(text: string, start: number): boolean {
  return /[:：][\s"“”|]*$/.test(text.slice(Math.max(0, start - 8), start))
}

function looksLikeName(name: string): boolean {
  return hasSurname(name) && !BEYOND_PSEUDONYM.test(name) && ![...name].some((character) => NOT_IN_NAME.has(character))
}

function hasSurname(name: string): boolean {
  return hasCompoundSurname(name) || SURNAMES.has(name.charAt(0))
}

function hasCompoundSurname(name: string): boolean {
  return COMPOUND_SURNAMES.includes(name.slice(0, 2))
}

/** True at the end of the text too. */
function isNameBoundary(next: string): boolean {
  return !ONLY_CJK.test(next) || NAME_FOLLOWER.has(next)
}
