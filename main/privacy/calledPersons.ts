// Who is meant by 老刘, 刘总 or 琳姐: the only one in the text whose name, sex and age fit, and who isn't somebody beside him.

import { type Address, isFamiliar, readAddress } from './addresses'
import { surnameOf } from './givenNames'
import { findSoundingNames } from './latinSounds'
import { soundsLikeGivenName } from './misspelt'
import { EVERYDAY_SURNAMES, isGivenCharacter } from './nameCharacters'
import { remember, rememberInText } from './remember'
import { listMessages } from './speakers'
import { findEach, findFirst, findWords } from './wordSearch'

export type Called = { value: string; address: Address }

type People = {
  corpus: string
  everybody: readonly string[]
  /** Who is asked first, and who next. */
  orders: readonly (readonly string[])[]
  /** Whom the user has told of, in this text and at all. */
  listed: ReadonlySet<string>
  roster: ReadonlySet<string>
  /** Of them those of this case. */
  parties: ReadonlySet<string>
}

/** Answers the whole name, or what all who are called so have in common. */
export function createPersonSearch(called: readonly Called[], people: People): (one: Called) => string {
  const { corpus, everybody, orders, listed, roster, parties } = people
  const nicknames = new Set(called.map(({ value }) => value))
  const lists = findLists(called, corpus)
  const apart = findApart(called, corpus)
  const messages = called.length > 0 ? listMessages(corpus) : []
  const speakers = new Set(messages.map(({ speaker }) => speaker))
  const allSpeakers = [...speakers].join('\n')
  // In one exchange: 老祁 of a chat may give evidence as 祁永福.
  const speakTogether = (one: string, other: string) =>
    speakers.has(one) &&
    speakers.has(other) &&
    messages.some(
      ({ speaker, start }) =>
        speaker === one &&
        messages.some((message) => message.speaker === other && Math.abs(message.start - start) < EXCHANGE),
    )
  // 王勇：王总，我的工资呢？ But below 发给 钟伟强 钟老板 is he.
  const speaksTo = (name: string, value: string) =>
    messages.some(
      ({ speaker, message }) => speaker.includes(name) && !speaker.startsWith('发给') && isGreeting(message, value),
    )
  const givenNames = called.flatMap((one) => (one.address.isSurname ? [] : one.address))
  const parents = called.filter((one) => one.address.isSurname && readGeneration(one.value, corpus) === 'old')
  // 小雅 先德芬那个案子呢？, and 游雅 answers.
  const answers = (name: string, value: string) =>
    messages.some(
      ({ speaker, message }, index) =>
        speaker !== name && isGreeting(message, value) && messages[index + 1]?.speaker === name,
    )
  const findPerson = ({ value, address }: Called): string => {
    // In notes on 老丛, 丛 is he, and not his son.
    const [elder, another] =
      isSurnameAlone(address) || !readAddress(value)
        ? called.filter((other) => other.address.before === '老' && other.address.core === address.core)
        : []
    if (elder && !another && elder.address.after === '') return findPerson(elder)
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
    // 车间都叫他老王 calls the only 王 so, whoever 小王 is, and 茅什么 is the only 茅.
    const [only, anybodyElse] = family
    if (only && !anybodyElse && address.after === '什么') return only
    if (only && !anybodyElse && wordsBefore(value, corpus).some((before) => /[叫喊称][他她]$/.test(before))) return only
    // 屈案的
    const isAlone = address.isSurname && (isSurnameAlone(address) || !readAddress(value))
    const inFile = corpus.length > FILE_LENGTH && address.isSurname && !isAlone
    const meant = inFile
      ? findInFile(
          address,
          family.filter((name) => !speaksTo(name, value)),
          corpus,
        )
      : undefined
    if (meant) return meant
    // 永年叔
    if (corpus.length > FILE_LENGTH && address.core.length > 1 && only && !anybodyElse) return only
    // Of 他父亲 and 他儿子 neither is he.
    const ofAge = findOfAge(
      { value, address },
      family.filter((name) => !isHisRelative(name, value, corpus)),
      corpus,
    )
    // 何女士 is 何超群, whom the text calls 何超群女士.
    const [titled, otherTitled] = address.after ? family.filter((name) => hasTitle(name, address.after, corpus)) : []
    // 财务总监席雯 is 席总监, though both speak.
    const isOnlyTitled = (name: string) => titled === name && !otherTitled
    const hasPost = address.isSurname && !address.before && address.after !== '' && !isFamiliar(address.after)
    const isSpeaker = allSpeakers.includes(value)
    const spoken = isSpeaker ? messages.flatMap((one) => (one.speaker.includes(value) ? one.message : [])) : []
    const isNamed =
      address.isSurname &&
      family.some((other) => findFirst(corpus, other) >= 0 && !isOfOtherSex(other, address.after, corpus))
    // 一鸣 is a child, and 贺先生 his father, who was called 他爸爸老贺.
    const father = parents.find((other) => other.value !== value && other.address.core === address.core)
    // Of whom the user has told, and the text says nothing.
    const hasAbsentRelative = (name: string) =>
      [...roster].some((other) => other !== name && surnameOf(other) === surnameOf(name) && isAbsent(other, corpus))
    // Beside 晓玲, 老丁 is her father or her brother, who is on the roster too.
    const isNamesake = (name: string) =>
      address.isSurname &&
      // 红姑 is 周建红.
      name.startsWith(address.core) &&
      findFirst(corpus, name) < 0 &&
      (isNamed || listFamiliar(givenNames, family, corpus).has(name)) &&
      (father !== undefined || hasAbsentRelative(name))
    // In 老段提议的，段绍军说 the lawyer calls his client both, if no other party is a 段.
    const isOnlyParty = (name: string) =>
      parties.has(name) && ![...parties].some((other) => other !== name && surnameOf(other) === surnameOf(name))
    /** Whatever the ages are. */
    const isClearlyOther = (name: string) =>
      // 大燕 is the sister of 宗小燕.
      (/^大.$/.test(value) && name.length === 3 && name.slice(1) === `小${value.slice(1)}`) ||
      (lists.get(value)?.includes(name) && !answers(name, value)) ||
      spoken.some((message) => speaksOf(name, message)) ||
      isOfOtherSex(name, address.after, corpus) ||
      // 尹凤霞老公老周 is no 周倩.
      isOfOtherSex(name, titleOfSex(value, corpus), corpus) ||
      isHisRelative(name, value, corpus) ||
      isToldToBeRelative(name, value, corpus) ||
      areYouAndHe(value, name.slice(surnameOf(name).length), corpus) ||
      listWholeForms(name).some((form) => actsOnHim(form, value, corpus)) ||
      (address.isSurname &&
        !isAlone &&
        (areTwoInClause(name, value, corpus) ||
          isBroughtIn(name, value, corpus) ||
          (isNamedLater(name, value, corpus) && (!isOnlyParty(name) || isListedBeside(name, value, corpus))))) ||
      isFamilyOf(name, value, corpus) ||
      (!isOnlyTitled(name) && haveTwoPosts(name, value, corpus)) ||
      // Beside 美丽 老闫 is her father.
      (address.before === '老' && isOfOtherSex(name, '先生', corpus) && hasOnlyGivenName(name, corpus)) ||
      // Whoever speaks as 蓝大伯 is no 蓝天福, who speaks too. But minutes call the only 滕 滕总 and 滕维钧.
      (!isOnlyTitled(name) && !(hasPost && only === name && !anybodyElse) && speakTogether(value, name)) ||
      // 小莫 is a salesman, and no 老板莫振海.
      (anybodyElse !== undefined &&
        address.before === '小' &&
        wordsBefore(name, corpus).some((before) => BOSS_BEFORE.test(before))) ||
      speaksTo(name, value) ||
      isOtherOfficial(name, address.after, listed.has(name), corpus)
    const isOther = remember(
      (name) =>
        isClearlyOther(name) ||
        isNamesake(name) ||
        !ofAge.includes(name) ||
        (titled !== undefined && !otherTitled && name !== titled),
    )

    // Where 小蒲 speaks of 老蒲, nobody knows who is whom.
    const others = { 老: ['小'], 小: ['老', '大'], 大: ['小'] }[address.after ? '' : value.charAt(0)] ?? []
    const isPair =
      (ofAge.length === family.length &&
        others.some((other) => nicknames.has(other + address.core) && !readGeneration(other + address.core, corpus))) ||
      called.some((other) => other.address.core === address.core && isSibling(other.address.after, address.after)) ||
      (family.length === 1 && apart.has(value))
    if (!isPair) {
      // 沈阿姨 is 沈桂芳 rather than 沈建华.
      const otherSex = FEMALE_TITLE.test(address.after) ? '先生' : MALE_TITLE.test(address.after) ? '女士' : ''
      const isUnlike = (name: string) => isOther(name) || !isOfOtherSex(name, otherSex, corpus)
      const isSpokenOf = (name: string) =>
        isOther(name) ||
        (address.after === '老' && isOfOtherSex(name, '先生', corpus)) ||
        // Beside 谢宇航 老谢 is 谢春生, who is on the roster too.
        (address.before === '老' &&
          family.length === 2 &&
          findFirst(corpus, name) >= 0 &&
          family.some((other) => isAbsent(other, corpus))) ||
        !mayBeOldOne(address, name, corpus)
      const isNoWitness = (name: string) => isOther(name) || (address.before !== '' && takesRecord(name, corpus))
      for (const isNobody of [isOther, isUnlike, isSpokenOf, isNoWitness]) {
        for (const names of orders) {
          const person = findCalledPerson(address, names, isNobody)
          if (person) return person
        }
      }
      // 老韩 is 韩永年 rather than 韩雪. 他爸老佟 is nobody of whom the text doesn't tell that.
      const isElder = address.before === '老' && !readGeneration(value, corpus)
      const [man, other] = isElder ? family.filter((name) => !isClearlyOther(name) && mayBeElder(name, corpus)) : []
      if (man && !other && !hasAbsentRelative(man)) return man
      // 老奚 is 奚伟 rather than 他弟奚强.
      const fitting = family.filter((name) => !isClearlyOther(name) && !isNamesake(name))
      const [first, second] = fitting.filter((name) => !isIntroducedByOther(name, corpus))
      if (first && !second && fitting.length > 1 && address.isSurname && address.before !== '小') return first
      const main = hasPost
        ? findMain(
            family.filter((name) => !isClearlyOther(name)),
            corpus,
          )
        : undefined
      if (main) return main
    }
    // Of a family 宗老 and 宗女士 are two, whoever they are, and 鲁老四 is no 鲁晓蔓.
    if (father && address.isSurname && !FEMALE_TITLE.test(address.after) && !address.before) return father.value
    // 喻 of two may be either, but in 喻不同意，喻说 he is one.
    if (isAlone) {
      const present = family.filter((name) => !isClearlyOther(name) && findFirst(corpus, name) >= 0)
      return findNamedFirst(present, corpus) ?? address.core
    }
    // 符总 and 符阿婆 are two.
    const isOtherKind = called.some(
      (other) => other.address.isSurname && other.address.core === address.core && isOldAndBusy(other.address, address),
    )
    // 陈总和陈教练
    const isBesideOther =
      address.isSurname &&
      called.some(
        (other) =>
          other.value !== value && other.address.core === address.core && lists.get(value)?.includes(other.value),
      )
    const isUnclear =
      isBesideOther ||
      isPair ||
      isOtherKind ||
      isByBirth(address.after) ||
      family.length > 1 ||
      ofAge.length < family.length
    // 老秦头 is 老秦.
    return isUnclear ? value.replace(/(?<=^老.)头$/, '') : address.core
  }
  return findPerson
}

const EXCHANGE = 500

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

const isGreeting = (message: string, name: string) => {
  const greeting = message.trimStart().replace('@', '')
  return greeting.startsWith(name) && /^[，,：:！! ]/.test(greeting.slice(name.length))
}

/** A text with several papers. */
const FILE_LENGTH = 1500

/**
 * A long file names nearly everybody in full, and says of many in passing what would part two in a short text: there 刘总 is whoever has
 * that post, fits by sex and age, or is spoken of most.
 */
function findInFile({ before, after }: Address, family: readonly string[], text: string): string | undefined {
  const isYounger = before === '小' && !after
  const fitting = family.filter(
    (name) =>
      findFirst(text, name) >= 0 &&
      !isOfOtherSex(name, after, text) &&
      (isYounger || (readBirth(name, text) ?? 0) < LAST_ADULTS_BIRTH),
  )
  const [titled, otherTitled] = after ? fitting.filter((name) => hasTitle(name, after, text)) : []
  if (titled && !otherTitled) return titled
  const [only, another] = fitting
  if (only && !another) return only
  if (isYounger || before === '老' || OLD.test(after)) {
    const births = fitting.flatMap((name) => {
      const year = readBirth(name, text)
      return year ? { name, year: isYounger ? -year : year } : []
    })
    const [first, second] = births.toSorted((one, other) => one.year - other.year)
    if (first && second && births.length === fitting.length && second.year - first.year > 15) return first.name
  }
  return isYounger ? undefined : findMain(fitting, text)
}

/** 庞志坚，男，1964年8月生 */
const readBirth = rememberInText((name: string, text: string): number | undefined => {
  const [year] = wordsBehind(name, text).flatMap(
    (behind) => /^[（(，, ]*[男女][，, ]*((?:19|20)\d\d)/.exec(behind)?.[1] ?? [],
  )
  return year ? Number(year) : isMinor(name, text) ? LAST_ADULTS_BIRTH : undefined
})
const LAST_ADULTS_BIRTH = 2008

/** 付经理 is 付长海, of whom the file tells much more than of 付长林. */
function findMain(names: readonly string[], text: string): string | undefined {
  const counts = names.map((name) => {
    const forms = listWholeForms(name)
    return { name, count: Array.from(findEach(text, forms.at(-1) ?? name)).length }
  })
  const [first, second] = counts.toSorted((one, other) => other.count - one.count)
  return first && second && first.count > 3 && first.count >= 2 * second.count ? first.name : undefined
}

/** In notes on 骆坤 骆 is he rather than 骆敏, of whom they tell later and less. */
function findNamedFirst(names: readonly string[], text: string): string | undefined {
  const [first, ...others] = names.toSorted((one, other) => findFirst(text, one) - findFirst(text, other))
  const count = (name: string) => Array.from(findEach(text, listWholeForms(name).at(-1) ?? name)).length
  return first && others.every((name) => count(name) < count(first)) ? first : undefined
}

/** 老付头 is rather 付春生, whom the text calls nothing else, than her husband 付强. */
export const mayBeOldOne = ({ after }: Address, name: string, text: string) =>
  OLD.test(after) &&
  [name, name.slice(surnameOf(name).length)].every((form) => form.length < 2 || findFirst(text, form) < 0)

/** By his whole name and by his given name. */
const isAbsent = (name: string, text: string) =>
  [name, name.slice(surnameOf(name).length)].every((form) => findFirst(text, form) < 0)

const mayBeElder = (name: string, text: string) =>
  !isOfOtherSex(name, '先生', text) && !hasOnlyGivenName(name, text) && readGeneration(name, text) !== 'young'

/** 喻 with what stands around it in 。喻不 */
const isSurnameAlone = ({ before, after }: Address) => /^[^老小]/.test(before) && after !== ''

/** 秦大姐 and 秦二姐 are two. */
const isSibling = (one: string, other: string) =>
  one.length === 2 && one !== other && BORN.test(one) && BORN.test(other) && one.charAt(1) === other.charAt(1)
const BORN = /^[大二三四五六幺]/

/** 向老三 may be how somebody is registered. */
const BY_BIRTH = /^老[大二三四五六幺]$/
export const isByBirth = (name: string) => BY_BIRTH.test(name)

export function findCalledPerson(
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

/** Who is called by his given name alone, as 晓玲 is and, by one of the `addresses`, 燕子. */
export function listFamiliar(addresses: readonly Address[], persons: readonly string[], text: string): Set<string> {
  const givenNames = persons.filter((name) => {
    const given = name.slice(surnameOf(name).length)
    return given.length > 1 && findFirst(text, name) < 0 && findFirst(text, given) >= 0
  })
  const nicknames = addresses.flatMap((address) => findCalledPerson(address, persons) ?? [])
  return new Set([...givenNames, ...nicknames])
}

type Generation = 'old' | 'young' | undefined

/** 罗总给他堂弟罗海波担保, 卓老先生住院了，三叔卓金水不管 */
const isHisRelative = (name: string, called: string, text: string) =>
  (findFirst(text, called) < findFirst(text, name) &&
    wordsBefore(name, text).some((before) => COLLATERAL.test(before))) ||
  Array.from(findEach(text, name)).some((start) => {
    const before =
      text
        .slice(Math.max(0, start - 100), start)
        .split('\n')
        .at(-1) ?? ''
    return before.includes(called) && HIS_RELATIVE.test(before)
  })

/** 他弟奚强, 我孙女，彭嫣然 and 他姐邹俊英: the text has spoken of somebody else before. */
const isIntroducedByOther = (name: string, text: string) =>
  wordsBefore(name, text).some((before) => BY_OTHER.test(before))
const BY_OTHER =
  /[他她我你其](?:的|亲|[堂表])?(?:[弟哥兄姐妹]{1,2}|儿子?|女儿?|孙[子女]|侄[子女]?|外甥女?)[叫是]?[，, ]?$/

/** 小隋（玉国侄子） */
const isToldToBeRelative = (name: string, called: string, text: string) =>
  // 敖莉，据说是敖工的妹妹
  wordsBehind(name, text).some((behind) => {
    const [before = '', after] = behind.split(called)
    return after !== undefined && /^[，,]?(?:据说|听说|好像|其实)?是$/.test(before) && RELATIVE_BEHIND.test(after)
  }) ||
  // 施总是他堂叔
  wordsBehind(called, text).some((behind) => IS_HIS_RELATIVE.test(behind)) ||
  wordsBehind(called, text).some((behind) =>
    listWholeForms(name).some(
      (form) =>
        /^[（(]/.test(behind) && behind.startsWith(form, 1) && RELATIVE_BEHIND.test(behind.slice(form.length + 1)),
    ),
  )
const IS_HIS_RELATIVE =
  /^是[他她]的?(?:[堂表亲]?[叔伯哥弟姐妹]|[侄甥舅姑姨]|父|母|爸|妈|儿子|女儿|老[公婆]|岳|公公|婆婆)/
const RELATIVE_BEHIND =
  /^的?(?:[堂表外]?[侄甥]|[儿女孙]|[堂表]?[哥弟姐妹]|父|母|爸|妈|爷|奶|[叔舅伯姑姨]|老[公婆]|妻|丈夫|媳妇)/

const COLLATERAL = /[大二三四小][叔舅伯姑姨]$/
const HIS_RELATIVE =
  /(?:[他她您你]的?(?:[堂表亲大小]?[哥弟姐妹]{1,2}|[叔舅伯姑]{1,2}|[父母]亲|[爸妈]{1,2}|妻子|丈夫|老[婆公]|爱人)|儿子|女儿|孙[子女]|外孙女?|[堂表]?侄[子女儿]?|外甥女?|女婿|儿媳)$/

/** 丽娜姐，敖总那边你去说: one is spoken to, and the other of. */
const areYouAndHe = (one: string, other: string, text: string) =>
  (isSpokenOfToYou(one, text) && isGreetedFirst(other, text)) ||
  (isSpokenOfToYou(other, text) && isGreetedFirst(one, text))

const isSpokenOfToYou = (called: string, text: string) =>
  Array.from(findEach(text, called)).some(
    (start) =>
      /[你您](?:[去再]|先)?[跟找和问给让叫帮]$/.test(text.slice(Math.max(0, start - 4), start)) ||
      /^那[边头里]?[，,]?(?:还是)?[你您]/.test(text.slice(start + called.length, start + called.length + 6)),
  )

const isGreetedFirst = (called: string, text: string) =>
  Array.from(findEach(text, called)).some(
    (start) =>
      /(?:^|\n).?$/.test(text.slice(Math.max(0, start - 2), start)) &&
      /^.{0,2}[，,！!：:]/.test(text.slice(start + called.length, start + called.length + 3)),
  )

/** 汤桂芝摔伤了，家属汤女士要求赔偿 */
const isFamilyOf = (name: string, called: string, text: string) =>
  findFirst(text, name) >= 0 &&
  wordsBefore(called, text).some((before) => /[家亲]属$/.test(before)) &&
  !wordsBefore(name, text).some((before) => /[家亲]属$/.test(before) || RELATED.test(before))

/** Whoever is called by a post or a title isn't somebody beside him who is named without it. */
const haveTwoPosts = (name: string, called: string, text: string) => {
  // 居委会小周 is 居委会干部周敏华.
  const isOnlyOnes = (post: RegExp) =>
    wordsBefore(called, text).some((before) => post.test(before)) &&
    !wordsBefore(name, text).some((before) => post.test(before.replace(/干部|人员$/, '')))
  const isHeadHimself = () => wordsBehind(name, text).some((behind) => IS_HEAD.test(behind))
  if (
    isOnlyOnes(PUBLIC_BODY) ||
    (isOnlyOnes(STAFF_OF_FIRM) && findFirst(text, name) >= 0) ||
    (isOnlyOnes(HEAD) && !isHeadHimself())
  )
    return true
  const [one = [], other = []] = [name, called].map((who) =>
    wordsBefore(who, text).flatMap((before) => POST.exec(before)?.[0] ?? []),
  )
  return one.length > 0 && other.length > 0 && !one.some((post) => other.includes(post))
}
/** 村委会耿主任 is no driver 耿立新. */
const PUBLIC_BODY = /(?:[村居]委会|街道|社区|学校|派出所) ?$/
/** 公司会计小韩 is no 韩热木赞 who claims from it. */
const STAFF_OF_FIRM = /(?:公司|厂里?|店里?)的?(?:会计|出纳|财务|文员|前台|采购|销售)$/
/** 村支书老封 is no 封二民. */
const HEAD = /(?:支书|村主任|村长|镇长|乡长)$/
const IS_HEAD = /^是.{0,3}(?:支书|村主任|村长|镇长|乡长)/
/** 村主任老靳 is no 会计靳小军. */
const POST =
  /(?:原告|被告|被?申请人|主任|书记|支书|会计|出纳|[队组村镇乡校院科站]长|司机|保安|门卫|电工|律师|法官|医生|护士)$/

/** 闻建国从四岁起就跟着老闻过: in one clause he is called by one name. */
export const actsOnHim = (name: string, called: string, text: string) =>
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

/** 王建国是老板，王丽是会计: 王总 is 王建国. And 付经理 is 付长海，现场经理. */
const hasTitle = (name: string, title: string, text: string) => {
  const isBoss = BOSS.test(title)
  const posts = OTHER_POSTS_OF[title]
  const isPost = title.length > 1 && !isFamiliar(title) && !/^(?:先生|女士|小姐|太太|夫人)$/.test(title)
  return (
    wordsBehind(name, text).some((behind) => {
      const post = IS_POST.exec(behind)?.[1] ?? ''
      return (
        behind.startsWith(title) ||
        (isPost && post.endsWith(title)) ||
        (isBoss && BOSS_BEFORE.test(post)) ||
        posts?.test(post) === true
      )
    }) ||
    wordsBefore(name, text).some(
      (before) =>
        (isPost && before.replace(/[:：叫是 ]$/, '').endsWith(title)) ||
        (isBoss && BOSS_BEFORE.test(before)) ||
        posts?.test(before.replace(/[:：叫是]$/, '')) === true,
    )
  )
}
/** 班主任王秀兰 is 王老师. */
const OTHER_POSTS_OF: Readonly<Record<string, RegExp>> = {
  老师: /(?:班主任|教师|教练)$/,
  师傅: /(?:司机|[瓦木油电水漆泥焊]工|工人|维修工)$/,
  会计: /(?:财务|出纳)$/,
  老板: /(?:包工头|经营者|店主)$/,
  书记: /支书$/,
}
const BOSS = /^(?:总|董|老板|董事长|总经理)$/
const BOSS_BEFORE = /(?:老板|总经理|董事长|代表人|法人|负责人|股东)[:：叫是]?$/
/** 付长海是现场经理 and 付长海（现场经理） */
const IS_POST = /^(?:是|系|任|担任|为|[（(，,、 ])(\p{Script=Han}{2,10})(?!\p{L})/u

/** 刘总不还押金。刘洋是他的会计 brings in somebody else. */
function isBroughtIn(name: string, called: string, text: string): boolean {
  const start = findFirst(text, name)
  const before = /[^\n]*$/.exec(text.slice(Math.max(0, start - 100), Math.max(0, start)))?.[0] ?? ''
  const behind = text.slice(start + name.length, start + name.length + 12)
  const post = STAFF_BEFORE.exec(before)?.[0] ?? IS_STAFF.exec(behind)?.[1]
  // But 司机老刘撞了人，司机刘洋 is one.
  const isOther =
    IS_HIS_RELATIVE.test(behind) || (post !== undefined && before.split(post).length < (before.endsWith(post) ? 3 : 2))
  return before.includes(called) && isOther
}
const STAFF = '会计|出纳|财务|采购|文员|前台|秘书|助理|员工|司机|保安|门卫|学生'
const STAFF_BEFORE = new RegExp(`(?:${STAFF})$`)
const IS_STAFF = new RegExp(`^(?:只|就|也)?是[^，。；\\n]{0,6}(${STAFF})`)

/** 送报纸的老田、六楼的田桂英 */
const isListedBeside = (name: string, called: string, text: string) =>
  wordsBehind(called, text).some((behind) => /^、[^，。；、\s]*/.exec(behind)?.[0].includes(name))

/** 王经理让王丽签字: in one clause nobody is called by two names. */
const areTwoInClause = (name: string, called: string, text: string) =>
  Array.from(findEach(text, name)).some((start) => isSaidOfTwo(called, name, text, start, CLAUSE)) ||
  Array.from(findEach(text, called)).some((start) => isSaidOfTwo(name, called, text, start, CLAUSE))

/** 刘总欠押金，刘洋在场: who was called 刘总 first isn't named in full a clause later. But 刘洋欠押金，刘总不认 tells of one. */
const isNamedLater = (name: string, called: string, text: string) =>
  isSaidOfTwo(called, name, text, findFirst(text, name), SENTENCE)

export const areTwoInSentence = (name: string, called: string, text: string) =>
  areTwoInClause(name, called, text) || isNamedLater(name, called, text)

/** In 老范和秋菊打起来，范长顺受了伤 he may be 老范 all the same. */
export const mayBeBoth = (name: string, called: string, text: string) =>
  isNamedLater(name, called, text) &&
  !areTwoInClause(name, called, text) &&
  // 刘律师您好，我是刘洋
  !wordsBefore(name, text).some((before) => /我[是叫]$/.test(before)) &&
  !isBroughtIn(name, called, text) &&
  !isHisRelative(name, called, text) &&
  !haveTwoPosts(name, called, text)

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
export function isOfOtherSex(name: string, written: string, text: string): boolean {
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

/** 简老师 isn't her son: 她儿子简明 */
export const isHerChild = (name: string, text: string) =>
  wordsBefore(name, text).some((before) => /[他她您][的大小]?(?:儿子|女儿|闺女|孙子|孙女)$/.test(before))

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

/** Who is called so by his age, as far as the text tells it. 他爸老佟 is neither 佟磊 nor any other who isn't somebody's father. Of a
 *  father and his son either may be 老敖, unless the son is 小敖. */
function findOfAge({ value, address }: Called, names: readonly string[], text: string): readonly string[] {
  // 钟小姐的妈妈 tells that she has one, as everybody does.
  const isChild = () => wordsBefore(value, text).some((before) => CHILD.test(before))
  const written = address.isSurname ? readGeneration(value, text) : undefined
  const told = written === 'young' && !isChild() ? undefined : written
  const clear = told ?? (OLD.test(address.after) ? 'old' : undefined)
  const generation = clear ?? ({ 老: 'old', 小: 'young' } as const)[address.before]
  const generations = new Map(
    names.map((name) => [name, readGeneration(name, text) ?? (hasFather(name, text) ? 'young' : undefined)]),
  )
  if (!generation) {
    // 敬老师 is the father of 女儿敬芸 and 儿子敬松.
    const [parent, other] = names.filter((name) => generations.get(name) !== 'young')
    return parent && !other && /^(?:老师|先生|女士|总|董|老板|教授|[叔伯爷婶])$/.test(address.after) ? [parent] : names
  }
  const same = names.filter((name) => generations.get(name) === generation)
  // Neither 乐思齐，4岁 nor a daughter is 老乐, nor who is called 小满.
  const rivals = names.filter(
    (name) =>
      !same.includes(name) &&
      !isMinor(name, text) &&
      !isOfOtherSex(name, '先生', text) &&
      !hasOnlyGivenName(name, text),
  )
  if (!clear && generation === 'old' && same.length > 0 && rivals.length > 0 && !text.includes(`小${address.core}`))
    return []
  return told || same.length > 0 ? same : names.filter((name) => !generations.get(name))
}

const isOldAndBusy = (one: Address, other: Address) =>
  [one, other].some(({ after }) => /^(?:阿婆|婆婆|奶奶|大娘|老太太?|阿公|爷爷|大爷)$/.test(after)) &&
  [one, other].some(({ after }) => /^(?:总|经理|主任|律师|法官|警官|老师|医生|队|[厂校院店队班]长)$/.test(after))

/** Somewhere in the text. */
const hasOnlyGivenName = (name: string, text: string) =>
  name.length === 3 &&
  Array.from(findEach(text, name.slice(1))).some((start) => text.charAt(start - 1) !== name.charAt(0))

const isMinor = (name: string, text: string) =>
  wordsBehind(name, text).some((behind) =>
    /^[（(，,]*(?:[男女][，,])?今?年?(?:1[0-7]|[1-9]|[一二三四五六七八九十])周?岁/.test(behind),
  )

/** 陈法官 is no client called 陈丽, nor 瞿镇长 any 瞿腊梅 who signs. */
const isOtherOfficial = (name: string, title: string, isListed: boolean, text: string) =>
  !isWrittenTo(name, text) &&
  (isOfAnotherOffice(name, title, isListed, text) ||
    // In a village the accountant is somebody else than those who quarrel.
    (title === '会计' && /村委会|村里/.test(text)))

/** 收件人：徐厚德 is greeted as 徐律师. */
const isWrittenTo = (name: string, text: string) =>
  wordsBefore(name, text).some((before) => /(?:^|[^\p{L}])(?:收[件信]人|致|To|@)[:：]? ?$/u.test(before))

const isOfAnotherOffice = (name: string, title: string, isListed: boolean, text: string) =>
  ((isListed ? OFFICIAL : LOCAL_OFFICIAL).test(title) && !holdsOffice(name, title, text)) ||
  // 王建国住院，王医生说要手术
  (isListed &&
    DOCTOR.test(title) &&
    isNamedFirst(name, surnameOf(name) + title, text) &&
    !holdsOffice(name, title, text)) ||
  // 傅律师您好 greets nobody's brother.
  (OFFICIAL.test(title) && wordsBefore(name, text).some((before) => HIS_RELATIVE.test(before) || RELATED.test(before)))

const isNamedFirst = (name: string, called: string, text: string) =>
  findFirst(text, name) >= 0 && findFirst(text, name) < findFirst(text, called)

/** Whoever has such a title is seldom a party. */
export const isOfficial = (title: string) => OFFICIAL.test(title)

const DOCTOR = /^(?:医生|医师|大夫|护士)$/
const LOCAL_OFFICIAL = /^(?:书记|支书|[村镇乡]长)$/
const OFFICIAL = /^(?:书记|支书|[村镇乡]长|法官|检察官|警官|律师|律|书记员|调解员|仲裁员|审判员)$/

/** 审判员：陈丽, 陈丽主持 and 陈丽法官 */
const holdsOffice = (name: string, title: string, text: string) =>
  [title, '主持'].some((behind) => text.includes(name + behind)) ||
  answersAs(surnameOf(name) + title, name, text) ||
  wordsBehind(name, text).some((behind) => IS_OFFICIAL.test(behind)) ||
  text.split(name).some((before) => OFFICE_BEFORE.test(before.slice(-8)))
/** “瞿律师在吗”, and in the next line 瞿凡：在 */
function answersAs(called: string, name: string, text: string): boolean {
  const lines = text.includes(called) && text.includes(`\n${name}`) ? text.split('\n') : []
  return lines.some(
    (line, index) =>
      line.includes(called) && /^.{2,4}[:：]/.test(lines[index + 1] ?? '') && lines[index + 1]?.startsWith(name),
  )
}

const OFFICES =
  '审判长|管理人(?:负责人)?|[审判陪书记检察仲裁调解执行]员|法官(?:助理)?|检察官|公诉人|主持|律师|代理人|辩护人|警官|民警|医[生师]|大夫|护士|书记|[镇乡村]长'
const OFFICE_BEFORE = new RegExp(`(?:${OFFICES})[:： \\u3000是叫为]*$`)
/** 郝建军系某村村支书，郝书记 */
const IS_OFFICIAL = new RegExp(`^(?:原来?|曾)?(?:是|系|担?任)[^，。；\\n]*?(?:支书|${OFFICES})(?!\\p{L})`, 'u')

/** 小韦 is the witness 韦春艳, and not 询问人：韦志刚. */
const takesRecord = (name: string, text: string) =>
  wordsBefore(name, text).some((before) =>
    /(?:[询讯]问人|记录人?|[审判仲裁书记]{2}员|审判长)[:： \u3000]*$/.test(before),
  )

/** Who writes 喊我老表田维签字 is another 田 than he. */
const speaksOf = (name: string, message: string) =>
  message
    .split(name)
    .slice(0, -1)
    .some((before) => RELATED.test(before.slice(-5)))

const RELATED = new RegExp(
  `${PARENT.source}|${CHILD.source}|(?:老?表|[堂表]?[哥弟姐妹]{1,2}|老[公婆]|爱人|亲戚)[叫是]?$`,
)

/** In 老王说王总没来 there are two, and which of them 王建国 is, nobody knows. */
function findApart(called: readonly Called[], text: string): Set<string> {
  const cores = new Map(called.map(({ value, address }) => [value, address.isSurname ? address.core : '']))
  const places = findWords(text, [...cores.keys()])
  return new Set(
    places.flatMap(({ word, start }, index) => {
      const next = places[index + 1]
      const isOther = next && next.word !== word && cores.get(word) && cores.get(next.word) === cores.get(word)
      return isOther && ACTS_ON.test(text.slice(start + word.length, next.start)) ? [word, next.word] : []
    }),
  )
}

const ACTS_ON = /^(?:[说讲称问叫让找跟骂打给欠]|告诉|通知|认为|要求)$/

/** What each is listed beside. Of 刘建国、刘总 the second is somebody else. */
function findLists(called: readonly { value: string }[], text: string): Map<string, string> {
  const lists = new Map<string, Set<string>>()
  const values = called.map(({ value }) => value)
  const add = (word: string, beside: readonly string[]) => {
    const list = lists.get(word) ?? new Set()
    for (const one of beside) list.add(one)
    lists.set(word, list)
  }
  let rowNames: string[] | undefined
  for (const { word, start } of findWords(text, values)) {
    const [before, behind] = [
      text.slice(Math.max(0, start - 5), start),
      text.slice(start + word.length, start + word.length + 5),
    ]
    if (/[^）)][、和与跟同及]$/.test(before)) add(word, [before])
    if (/^[、和与跟同及]/.test(behind)) add(word, [behind])
    // 韦春花 针车 13850 and 小韦 学徒 5400 stand in two rows.
    const isRow =
      /^[ \t](?!\d\d?:)/.test(behind) &&
      /(?:^|\n)[^\n]*$/.exec(text.slice(Math.max(0, start - 40), start))?.[0].trim() === ''
    if (!isRow) continue
    rowNames ??= text.match(/^\p{Script=Han}{2,4}(?=[ \t])/gmu) ?? []
    const others = rowNames.filter((name) => name !== word)
    if (others.length > 1) add(word, others)
  }
  return new Map([...lists].map(([word, beside]) => [word, [...beside].join('\n')]))
}
