// Who is meant by 老刘, 刘总 or 琳姐: the only one in the text whose name, sex and age fit, and who isn't somebody beside him.

import { type Address, isFamiliar, readAddress } from './addresses'
import { surnameOf } from './givenNames'
import { listWriters } from './latinPersons'
import { findSoundingNames, listSurnames } from './latinSounds'
import { soundsLikeGivenName } from './misspelt'
import { EVERYDAY_SURNAMES, isGivenCharacter } from './nameCharacters'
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

/** Answers the whole name, or what all who are called so have in common. Undefined for 刘总 where the text tells of several 刘: whoever
 *  reads it understands better than any rule which of them he is. */
export function createPersonSearch(names: readonly Called[], people: People): (one: Called) => string | undefined {
  const { corpus, everybody, orders, parties } = people
  // 老脱 too, where two are called 脱, which no list of surnames has.
  const withSurname = (one: Called): Called => {
    const isSurname = one.address.isSurname || everybody.some((name) => surnameOf(name) === one.address.core)
    return isSurname ? { ...one, address: { ...one.address, isSurname } } : one
  }
  const called = names.map(withSurname)
  const listBearers = remember((surname) =>
    [...new Set([...everybody, ...parties].map((name) => name.replace(/\s/g, '')))].filter(
      (name) => surnameOf(name) === surname,
    ),
  )
  // 老蒲 and 小蒲, 老王说王总没来, 秦大姐和秦二姐
  const areApart = (one: Called, other: Called) =>
    (readSide(one) && readSide(other) && readSide(one) !== readSide(other)) ||
    areListed(one.value, other.value, corpus) ||
    areTwoInSentence(one.value, other.value, corpus)
  // 陈法官 is no client called 陈丽, nor 何医生 the 何玉兰 whom he treats.
  const isNoOfficial = (name: string, { address: { after } }: Called) =>
    ((parties.has(name) && OFFICIAL.test(after)) || DOCTOR.test(after)) && !corpus.includes(name + after)
  /** One who is somebody else makes all of them unclear: where 贺一鸣's father is 老贺, 贺先生 may be either. */
  const areSeveral = remember((surname) => {
    const [name, another] = listBearers(surname)
    const forms = called.filter(({ address }) => address.isSurname && address.core === surname)
    const whole = forms.filter(({ address }) => !isSurnameAlone(address))
    return (
      another !== undefined ||
      (name !== undefined && forms.some((one) => areTwo(name, one, corpus) || isNoOfficial(name, one))) ||
      whole.some((one, index) => whole.slice(index + 1).some((other) => areApart(one, other)))
    )
  })
  return function findPerson(written: Called): string | undefined {
    const one = withSurname(written)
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
    const namesakes = everybody.filter((name) => name !== value && surnameOf(name) === value.charAt(0))
    const [told, otherTold] = [...new Set([...family, ...namesakes])].filter((name) => isToldToBe(name, value, corpus))
    if (told && !otherTold) return told
    // Vivian Zhuang writes that 庄总 agrees.
    if (address.isSurname && isOtherThanWriter(one, corpus)) return undefined
    // But 强哥 is 冼志强.
    const isBySurname = address.isSurname && (family.length === 0 || listBearers(address.core).length > 0)
    // 罗老幺 may be any of his family.
    const isRelative = family.length === 0 && listBearers(address.core).length > 0
    if (isBySurname && (isRelative || areSeveral(address.core))) return undefined
    const isOther = remember((name) => isUnlike(name, one, corpus))
    for (const names of orders) {
      const person = findCalledPerson(address, names, isBySurname ? undefined : isOther)
      if (person) return person
    }
    return family.length > 1 ? value : address.core
  }
}

/** But > 庄女士： greets her. */
const isOtherThanWriter = ({ value, address }: Called, text: string) =>
  listSurnames(address.core).some((surname) => listWriters(text).has(surname)) &&
  Array.from(findEach(text, value)).some((start) => !/(?:^|\n)[> ]*$/.test(text.slice(Math.max(0, start - 4), start)))

/** By sex, age and family. */
const isUnlike = (name: string, one: Called, text: string) =>
  isOfOtherSex(name, one.address.after, text) ||
  isOfOtherSex(name, titleOfSex(one.value, text), text) ||
  isOfOtherAge(name, one, text) ||
  isToldToBeRelative(name, one.value, text) ||
  isFamilyOf(name, one.value, text) ||
  listWholeForms(name).some((form) => actsOnHim(form, one.value, text))

/** Also where a sentence names both. */
const areTwo = (name: string, one: Called, text: string) =>
  isUnlike(name, one, text) ||
  areListed(name, one.value, text) ||
  areTwoInSentence(name, one.value, text) ||
  isKnownByGivenName(name, text)

/** Beside 晓玲, 老丁 is her father, and beside 丽娜姐 敖总 somebody else. */
const isKnownByGivenName = (name: string, text: string) =>
  name.length === 3 && findFirst(text, name) < 0 && findFirst(text, name.slice(1)) >= 0

/** 刘建国、刘总, or each in a row of his own */
const areListed = (one: string, other: string, text: string) =>
  (beginsRow(one, text) && beginsRow(other, text)) ||
  ['、', '和', '与', '跟', '及'].some(
    (and) => findFirst(text, one + and + other) >= 0 || findFirst(text, other + and + one) >= 0,
  )

const beginsRow = (name: string, text: string) =>
  Array.from(findEach(text, name)).some(
    (start) => /^\n?$/.test(text.charAt(start - 1)) && /[\s|｜:：]/.test(text.charAt(start + name.length)),
  )

/** How old somebody is called. */
const readSide = ({ address: { before, after } }: Called) => (after ? '' : before.replace('大', '老'))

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

/** 王经理让王丽签字: in one clause nobody is called by two names. */
const areTwoInClause = (name: string, called: string, text: string) =>
  Array.from(findEach(text, name)).some((start) => isSaidOfTwo(called, name, text, start, CLAUSE)) ||
  Array.from(findEach(text, called)).some((start) => isSaidOfTwo(name, called, text, start, CLAUSE))

/** 刘总欠押金，刘洋在场: who was called 刘总 first isn't named in full a clause later. But 刘洋欠押金，刘总不认 tells of one. */
const isNamedLater = (name: string, called: string, text: string) =>
  isSaidOfTwo(called, name, text, findFirst(text, name), SENTENCE)

const areTwoInSentence = (name: string, called: string, text: string) =>
  areTwoInClause(name, called, text) || isNamedLater(name, called, text)

/** The other begins at `start`, and `part` tells how far back the one counts. */
function isSaidOfTwo(one: string, other: string, text: string, start: number, part: RegExp): boolean {
  const past = text.slice(Math.max(0, start - 80), Math.max(0, start))
  const before = past.includes(one) ? (part.exec(past)?.[0] ?? '') : ''
  const [, between] = before.split(one).slice(-2)
  return between !== undefined && !isSaidOfOne(between, text.slice(start + other.length, start + other.length + 2))
}
const SENTENCE = /[^。！!？?…\n|｜│]*$/
const CLAUSE = /[^，,。；;！!？?：:\s|｜│、（()）“”"]*$/

/** By what stands between both, and behind the second. */
const isSaidOfOne = (between: string, behind: string) =>
  /^[（(“"]?$|[（(][^）)]*$|[写签][“"]$|^[，,][男女]的?[，,](?:.{2,3}还是)?$/.test(between) ||
  // Nobody has set a sign.
  /\p{L}{16}/u.test(between) ||
  MEANS_HIM.test(between) ||
  /^(?:个人|本人)/.test(behind) ||
  (TELLS_NAME.test(between) && (!/^\p{L}/u.test(behind) || /^(?:[他她][^的]|[嘛啊呀吧呢嘞])/.test(behind)))

/** 刘总拖着货款，我要起诉刘洋 */
const MEANS_HIM = /[，,].*(?:起诉|[要能想以]告|查封|冻结|执行|仲裁)$/
/** 刘总就是刘洋。, 刘总，大名刘洋， 刘总：我是经理刘洋, 老刘欠三万，借条上签的是刘洋。 and 刘洋，大家都叫他老刘 */
const TELLS_NAME =
  /[:：]我是\p{L}{0,8}$|[，,]就是(?![他她])\p{L}{0,12}$|(?:^|[^\p{L}、]|[他她己]的?|[本真大全]名|名字)(?:好像|应该|才|正)?(?:也?就)?[是叫即]?$|^[”"]?是\p{L}{0,8}$|[叫喊管称][他她我]$|^说\P{L}+我[是叫]$|上(?:(?:写|签|印|登记)的?(?:名字)?)?[是叫]$|上(?:写|签|印|登记)的?$/u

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
const DOCTOR = /^(?:医生|医师|大夫|护士)$/

const RELATED = new RegExp(
  `${PARENT.source}|${CHILD.source}|(?:老?表|[堂表]?[哥弟姐妹]{1,2}|老[公婆]|爱人|亲戚)[叫是]?$`,
)
