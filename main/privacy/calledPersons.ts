// Who is meant by 强哥 or 琳姐: the only one in the text whose name, sex and age fit. Of a 刘总 the reader tells.

import { type Address, isFamiliar, readAddress } from './addresses'
import { surnameOf } from './givenNames'
import { findSoundingNames } from './latinSounds'
import { soundsLikeGivenName } from './misspelt'
import { EVERYDAY_SURNAMES, isGivenCharacter } from './nameCharacters'
import { SURNAMES } from './partyWords'
import { remember, rememberInText } from './remember'
import { findEach, findFirst } from './wordSearch'

export type Called = { value: string; address: Address }

type People = {
  corpus: string
  everybody: readonly string[]
  /** Who is asked first, and who next. */
  orders: readonly (readonly string[])[]
  /** Whom the user has told of in this case, be they in the text or not. */
  parties: ReadonlySet<string>
}

/** Answers the whole name, or what all who are called so have in common. Undefined for 刘总 where the text has 刘建国 or 老刘 too: whoever
 *  reads it understands better than any rule whether they are one. */
export function createPersonSearch(names: readonly Called[], people: People): (one: Called) => string | undefined {
  const { corpus, everybody, orders, parties } = people
  // 萍水相逢 writes in a chat, and 萍姐 is 龚丽萍.
  const hasSurname = (name: string) => name.length < 4 || SURNAMES.has(surnameOf(name)) || surnameOf(name).length > 1
  const listBearers = remember((surname) =>
    [...new Set([...everybody, ...parties].map((name) => name.replace(/\s/g, '')))].filter(
      (name) => surnameOf(name) === surname && hasSurname(name),
    ),
  )
  // 老脱 too, where somebody is called 脱, which no list of surnames has.
  const called = names.map((one) => {
    const isSurname = one.address.isSurname || listBearers(one.address.core).length > 0
    return isSurname ? { ...one, address: { ...one.address, isSurname } } : one
  })
  /** In how many ways the text calls people of the surname. 刘 alone is one, whatever stands around it. */
  const countWays = remember((surname) => {
    const short = called.flatMap(({ value, address }) =>
      address.isSurname && address.core === surname ? (isSurnameAlone(address) ? '' : value) : [],
    )
    const whole = listBearers(surname).filter((name) =>
      listWholeForms(name).some((form) => findFirst(corpus, form) >= 0),
    )
    return new Set([...short, ...whole]).size
  })
  const byValue = new Map(called.map((one) => [one.value, one]))
  return function findPerson(written: Called): string | undefined {
    const one = byValue.get(written.value) ?? written
    const { value, address } = one
    // 老四 is 郄老四.
    const longer = called.find((other) => other.value === other.address.core + value && other.address.isSurname)
    if (longer && isByBirth(value)) return findPerson(longer)
    // 圣弟 is how somebody heard 胜弟.
    const [heard, otherHeard] = address.isSurname
      ? []
      : everybody.filter((name) => !name.endsWith(value) && soundsLikeGivenName(name, value))
    if (heard && !otherHeard) return heard
    // 禹　磊 of a table is 禹磊.
    const family = listCalledPersons(address, everybody).filter(
      (name, _, all) => !/\s/.test(name) || !all.includes(name.replace(/\s/g, '')),
    )
    // Kevin周 is 周恺文.
    const [first] = /^\p{Lu}\p{Ll}+/u.exec(value) ?? []
    const [sounding] = first ? findSoundingNames(family, [first]) : []
    if (sounding) return sounding[1]
    // But 强哥 is 冼志强.
    const bearers = listBearers(address.core)
    if (address.isSurname && (family.length === 0 || bearers.length > 0)) {
      // 罗老幺 may be any of his family.
      const isUnclear = bearers.length > 1 || (bearers.length > 0 && family.length === 0) || countWays(address.core) > 1
      return isUnclear ? undefined : (bearers[0] ?? address.core)
    }
    const [told, otherTold] = family.filter((name) => isToldToBe(name, value, corpus))
    if (told && !otherTold) return told
    const isOther = remember((name) => isUnlike(name, one, corpus))
    for (const names of orders) {
      const person = findCalledPerson(address, names, isOther)
      if (person) return person
    }
    return family.length > 1 ? value : address.core
  }
}

/** By sex, age and family. */
const isUnlike = (name: string, one: Called, text: string) =>
  isOfOtherSex(name, one.address.after, text) ||
  isOfOtherSex(name, titleOfSex(one.value, text), text) ||
  isOfOtherAge(name, one, text) ||
  isToldToBeRelative(name, one.value, text) ||
  isFamilyOf(name, one.value, text) ||
  listWholeForms(name).some((form) => actsOnHim(form, one.value, text))

/** 小轩（轩志豪）, 小郑就是他会计郑淑兰, 朱总指法定代表人朱立业 and 计老三 带班 大名计德厚. But 小郑就是郑淑兰的儿子 is another. */
const isToldToBe = (name: string, called: string, text: string) =>
  readOn(called, text).some((behind) => {
    const [before = '', after] = behind.split(name)
    return (
      after !== undefined &&
      (IS_HIMSELF.test(before) || HAS_NAME.test(before)) &&
      !/^(?:的|之|[他她]?[家儿女爸妈父母])/.test(after)
    )
  })
const readOn = rememberInText((called, text) =>
  Array.from(findEach(text, called), (start) => text.slice(start + called.length, start + called.length + 60)),
)
/** 阙二子大名叫什么？答：阙兆林 */
const HAS_NAME = /^[^\n。！？]*(?:[大真本全]名|身份证(?:上的?)?姓?名字?)(?:叫什么[？?]\s*(?:答[:：])?\s*|[:：叫是])?$/
const IS_HIMSELF = /^(?:助理)?[（(]$|^[啊呢]?[，,]?(?:就是|即|[系是]指|指的?是?)[^，。；！？、\s]{0,10}$/

/** 喻 with what stands around it in 。喻不 */
const isSurnameAlone = ({ before, after }: Address) => /^[^老小]/.test(before) && after !== ''

/** 向老三 may be how somebody is registered. */
const BY_BIRTH = /^老[大二三四五六幺]$/
export const isByBirth = (name: string) => BY_BIRTH.test(name)

function findCalledPerson(
  address: Address,
  present: readonly string[],
  isOther = (_name: string) => false,
): string | undefined {
  const [person, other] = listCalledPersons(address, present).filter((name) => !isOther(name))
  return other ? undefined : person
}

/** All who may be called so. */
export function listCalledPersons({ before, core, after, isSurname }: Address, persons: readonly string[]): string[] {
  // 覃老三 is a brother of 覃永贵, 崔妈妈 the mother of 崔子墨, and 翁太太 has another surname.
  if (/^(?:老[大二三四五六幺]|妈妈|爸爸|太太?|夫人)$/.test(after)) return []
  const names = persons.filter((name) => name.includes(core))
  const bySurname = names.filter(
    (name) => surnameOf(name) === core || name.charAt(0) === core || name.split(' ').includes(core),
  )
  const byGivenName = names.filter((name) => name === core || name.slice(1).endsWith(core))
  // 强哥 may be 冼志强, and 小户 is 户晓东.
  const [likely, other] = isSurname ? [bySurname, byGivenName] : [byGivenName, bySurname]
  // 小强 is 陈志强 where nobody has the surname 强. But 小林 may be anybody's.
  const isGiven = before === '小' && !after && EVERYDAY_SURNAMES.has(core) && isGivenCharacter(core)
  if (likely.length > 0 || (isSurname && !isFamiliar(after))) return likely.length === 0 && isGiven ? other : likely
  // 菊姐 is 谌菊生.
  return other.length > 0 ? other : names.filter((name) => name.slice(1).includes(core))
}

/** 兰姐 is 唐美兰 rather than her 兰姐螺蛳粉店. */
export function isFamiliarTo(word: string, persons: readonly string[]): boolean {
  const address = word.length < 4 ? readAddress(word) : null
  return address !== null && isFamiliar(address.after) && listCalledPersons(address, persons).length > 0
}

type Generation = 'old' | 'young' | undefined

/** 敖莉，据说是敖工的妹妹, 小燕和她姐大燕, 施总是他堂叔 and 小隋（玉国侄子） */
function isToldToBeRelative(name: string, called: string, text: string): boolean {
  const behindHim = wordsBehind(called, text)
  const isRelated = (form: string) =>
    wordsBehind(form, text).some((behind) => {
      const [before = '', after] = behind.split(called)
      const isSaidToBe = /^[，,]?(?:据说|听说|好像|其实)?是$/.test(before) && RELATIVE_BEHIND.test(after ?? '')
      return after !== undefined && (isSaidToBe || HER_SISTER.test(before))
    }) ||
    behindHim.some(
      (behind) =>
        /^[（(]/.test(behind) && behind.startsWith(form, 1) && RELATIVE_BEHIND.test(behind.slice(form.length + 1)),
    )
  return behindHim.some((behind) => IS_HIS_RELATIVE.test(behind)) || listWholeForms(name).some(isRelated)
}
const HER_SISTER =
  /^[和跟与及、]?[他她]?的?(?:[堂表大小]?[哥弟姐妹]{1,2}|父亲?|母亲?|爸|妈|[叔伯姑姨舅]|儿子|女儿|老[公婆])$/
const IS_HIS_RELATIVE =
  /^是[他她]的?(?:[堂表亲]?[叔伯哥弟姐妹]|[侄甥舅姑姨]|父|母|爸|妈|儿子|女儿|老[公婆]|岳|公公|婆婆)/
const RELATIVE_BEHIND =
  /^的?(?:[堂表外]?[侄甥]|[儿女孙]|[堂表]?[哥弟姐妹]|父|母|爸|妈|爷|奶|[叔舅伯姑姨]|老[公婆]|妻|丈夫|媳妇)/

/** 汤桂芝摔伤了，家属汤女士要求赔偿 */
const isFamilyOf = (name: string, called: string, text: string) =>
  findFirst(text, name) >= 0 &&
  wordsBefore(called, text).some((before) => /[家亲]属$/.test(before)) &&
  !wordsBefore(name, text).some((before) => /[家亲]属$/.test(before) || RELATED.test(before))

/** 闻建国从四岁起就跟着老闻过: in one clause he is called by one name. */
const actsOnHim = (name: string, called: string, text: string) =>
  isNamedBefore(name, called, text) || isNamedBefore(called, name, text)

/** 三娃 for 侯三娃 */
const listWholeForms = (name: string) => [name, ...(name.length === 3 ? [name.slice(1)] : [])]

const isNamedBefore = (one: string, other: string, text: string) =>
  Array.from(findEach(text, other)).some((start) => {
    const clause =
      text
        .slice(Math.max(0, start - 40), start)
        .split(/[，,。；;！!？?：:\n、（(“"]/)
        .at(-1) ?? ''
    return clause.includes(one) && /[跟对向找给被欠][着了过]?$/.test(clause)
  })

/** 黄先生 is no 黄晓雯, whom the text calls a daughter, and 鲍老太 no 鲍文斌. */
function isOfOtherSex(name: string, written: string, text: string): boolean {
  // 二姑
  const title = written.replace(/^[二三四五六七八九](?=.$)/, '')
  const [other, names] = MALE_TITLE.test(title)
    ? [FEMALE, FEMALE_NAME]
    : FEMALE_TITLE.test(title)
      ? [MALE, MALE_NAME]
      : []
  return (
    other !== undefined &&
    (names?.test(name) ||
      wordsBefore(name, text).some((before) => other.test(before)) ||
      // 范伟民先生和范女士
      wordsBehind(name, text).some((behind) => (other === MALE ? /^先生/ : /^(?:女士|小姐)/).test(behind))) === true
  )
}

const titleOfSex = (called: string, text: string) => {
  // But 秦姐：磊和蕾 tells nothing of 磊.
  const before = /^\p{Script=Han}/u.test(called) ? wordsBefore(called, text) : []
  return before.some((part) => MALE.test(part)) ? '先生' : before.some((part) => FEMALE.test(part)) ? '女士' : ''
}

const FEMALE_NAME =
  /^.[淑婉丽娟].$|^.(?:[太婶姨]|太太|女士|小姐|阿姨)$|[芳娜丽娟萍梅玲燕艳莉婷娇妹花娥秀淑婉嫂姐媛倩颖珍芬霞蓉莲菊琳薇茹妍雪莉慧洁]$/
const MALE_NAME = /[伟强磊军勇斌刚涛鹏辉彪雄豪龙虎俊峰壮武栋柱钢彬]$/

const MALE_TITLE = /^(?:老?先?生|[哥叔伯爷兄公舅爹]|嗲嗲|老[弟哥兄爹]|[叔伯舅阿]公|[大叔爷伯]{2}|老爷子|老头)$/
const FEMALE_TITLE =
  /^(?:女士|小姐|太太?|夫人|[姐嫂姨婶嬢孃婆姆妗姑嫲]|嬢嬢|孃孃|娭毑|娘娘|嫲嫲|老妹|[嫂婶妗]子|大[姐嫂妈娘姨婶]|阿[姨婆]|奶奶|婆婆|老太太?)$/
const MALE = /(?:儿子|父亲?|爸爸?|爹|丈夫|老公|哥哥?|弟弟?|爷爷|外公|孙子|女婿|岳父|公公|前夫|叔叔?|舅舅?)[叫是名]?$/
const FEMALE =
  /(?:女儿|(?<!父)母亲?|妈妈?|娘|妻子?|老婆|媳妇?|姐姐?|妹妹?|奶奶|外婆|孙女|岳母|婆婆|前妻|姑姑?|姨妈?|婶婶?)[叫是名]?$/

/** What stands before each place of the name. */
const wordsBefore = rememberInText((name, text) => {
  // 女儿婷婷 is 谢婷婷.
  const places = [name, ...(name.length === 3 ? [name.slice(1)] : [])].flatMap((form) => [...findEach(text, form)])
  // 两个儿子龚立新、龚立群
  return places.map((start) =>
    text
      .slice(Math.max(0, start - 20), start)
      .replace(/(?<=[\u4e00-\u9fa5])(?:[\u4e00-\u9fa5]{2,3}[、和与])+$/, '')
      .slice(-5),
  )
})

/** 孙长河 is old in 他爹孙长河, and 戴晓岚 young in 他女儿戴晓岚. */
function readGeneration(name: string, text: string): Generation {
  // 秋生老人今年2月走的
  if (name.length === 3 && wordsBehind(name.slice(1), text).some((part) => IS_OLD.test(part))) return 'old'
  const behind = wordsBehind(name, text)
  if (behind.some((part) => IS_PARENT.test(part))) return 'old'
  if (behind.some((part) => IS_CHILD.test(part))) return 'young'
  const before = wordsBefore(name, text)
  if (before.some((part) => PARENT.test(part))) return 'old'
  return before.some((part) => CHILD.test(part)) ? 'young' : undefined
}

const wordsBehind = rememberInText((name, text) =>
  Array.from(findEach(text, name), (start) => text.slice(start + name.length, start + name.length + 16)),
)

/** 沈国栋是沈鹏的父亲 */
const IS_PARENT = /^是\p{Script=Han}{2,4}?的?(?:父亲|母亲|爸|妈|爷爷|奶奶)/u
const IS_OLD = /^(?:老人(?!家)|老先生|老太太?|老爷子|大爷|大娘|爷爷|奶奶)/
const IS_CHILD =
  /^是\p{Script=Han}{2,4}?的?(?:[独长次]子|儿子|女儿|孙子|孙女|侄)|^的(?:父亲|母亲|爸|妈)|^(?:小?同学|小朋友)|^[（(](?:女儿|儿子|[长次]子|[长次]女|孙)/u

/** 大鹏他爸: 老相 is rather he than 相大鹏. */
const hasFather = (name: string, text: string) =>
  name.length === 3 &&
  Array.from(findEach(text, name.slice(1))).some((start) =>
    /^(?:[他她]的?|的)(?:爸|父亲|爹|老汉)|^(?:爸|父亲)/.test(text.slice(start + 2, start + 6)),
  )

const PARENT =
  /(?:父亲?|母亲?|爸爸?|妈妈?|老?爹|老汉|老?娘|爷爷?|奶奶?|伯父?|叔叔?|岳[父母]|公公|婆婆|舅舅?|老伴)[叫是名]?$/
const CHILD =
  /(?:儿子|女儿|[长次三幼独继养其]子|[长次三幼独继养其]女|闺女|孙子|孙女|侄子|侄女|外甥女?|女婿|儿媳|之[子女]|(?:^|[佢他她我你][个的]?|[^\p{L}])[仔崽囝])[叫是名]?[ 　:：]?$/u

const OLD =
  /^(?:老|头|嗲嗲?|婆婆|阿婆|阿姨|叔叔|伯伯|爷爷|奶奶|大[爷娘妈伯]|老太太?|老先生|老爷子|老头|老汉|老伯|爹爹)$/

/** 他爸老佟 is no 佟磊, and 老乐 neither 乐思齐，4岁 nor a daughter. */
function isOfOtherAge(name: string, { value, address }: Called, text: string): boolean {
  const told = address.isSurname ? readGeneration(value, text) : undefined
  const called = told ?? (OLD.test(address.after) ? 'old' : ({ 老: 'old', 小: 'young' } as const)[address.before])
  const own = readGeneration(name, text) ?? (hasFather(name, text) || isMinor(name, text) ? 'young' : undefined)
  return called !== undefined && called !== own && (own !== undefined || told !== undefined)
}

const isMinor = (name: string, text: string) =>
  wordsBehind(name, text).some((behind) =>
    /^[（(，,]*(?:[男女][，,])?今?年?(?:1[0-7]|[1-9]|[一二三四五六七八九十])周?岁/.test(behind),
  )

/** Whoever has such a title is seldom a party. */
export const isOfficial = (title: string) => OFFICIAL.test(title)

const OFFICIAL = /^(?:书记|支书|[村镇乡]长|法官|检察官|警官|律师|律|书记员|调解员|仲裁员|审判员)$/

const RELATED = new RegExp(
  `${PARENT.source}|${CHILD.source}|(?:老?表|[堂表]?[哥弟姐妹]{1,2}|老[公婆]|爱人|亲戚)[叫是]?$`,
)
