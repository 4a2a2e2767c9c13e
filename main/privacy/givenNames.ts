// Persons by their given names, as families and colleagues call them: 丽华 is 马丽华, and Priya is Priya Raghunathan.

import { isEnglishWord } from './englishWords'
import { countWordsWith, isEverydayWord } from './everydayWords'
import { hasFathersName, isTransliterated, splitMinorityName } from './minorityNames'
import { soundsAlike } from './misspelt'
import { EVERYDAY_SURNAMES, isGivenCharacter } from './nameCharacters'
import { COMPOUND_SURNAMES, NAME_FOLLOWER, SURNAMES, words } from './partyWords'
import { ALWAYS_APART, hasClearEdges, isOrdinaryWord, splitWords, startsWord } from './personShape'
import { isTown } from './places'
import { findEach, findFirst, findWords } from './wordSearch'

export type GivenNames = {
  /** Whom each given name means that stands alone in the text, or behind a wrong surname. Null where two have it. */
  owners: Map<string, string | null>
  /** Those that are words too, where nothing tells that a person is meant, with who may be. */
  doubtful: Map<string, string>
  /** 陈云鹤, where only 尚云鹤 is known. */
  strangers: Set<string>
}

/** `told` are those of them whom the user has listed. */
export function findGivenNames(
  persons: readonly string[],
  text: string,
  told: ReadonlySet<string> = new Set(),
): GivenNames {
  const bearers = new Map<string, string[]>()
  for (const name of new Set(persons)) {
    for (const given of listGivenNames(name)) {
      if (given.length > 1) bearers.set(given, [...(bearers.get(given) ?? []), name])
    }
  }
  const strangers = new Set<string>()
  const misheard = new Map<string, string>()
  const named = new Set<string>()
  const alone = new Map<string, number[]>()
  const joined = new Set<string>()
  let lastEnd = -1
  for (const { word, start } of findWords(text, [...bearers.keys()])) {
    // In 艳梅小兵 the 梅 belongs to 覃艳梅.
    const isBehindName = start === lastEnd
    lastEnd = start + word.length
    if (isBehindName) joined.add(word)
    const whole = bearers.get(word)?.find((name) => text.startsWith(name, start - name.indexOf(word)))
    const before = text.charAt(start - 1)
    // 想叫振东还钱 is no misheard 焦振东.
    // Nor does 关于炳坤 tell of a misheard 余炳坤, or 房东静怡 of 董静怡.
    // 是月建勋 tells of 越建勋, though 是月 is a word.
    const isWhole = before !== '叫' && (ALWAYS_APART.has(text.charAt(start - 2)) || startsWord(text, start - 1))
    const heard = isWhole ? bearers.get(word)?.find((name) => soundsAlike(name, before + word)) : undefined
    // 阿苏木呷 and 吉克木呷 are no 阿余木呷.
    const clan = bearers.get(word)?.every(hasClan) ? text.slice(Math.max(0, start - 2), start) : ''
    const firstName = whole ? '' : readFirstName(word, text, start)
    if (whole) named.add(whole)
    else if (firstName) strangers.add(`${firstName} ${word}`)
    else if (heard) misheard.set(before + word, heard)
    else if (CLANS.has(clan)) strangers.add(clan + word)
    else if (
      SURNAMES.has(before) &&
      !EVERYDAY_SURNAMES.has(before) &&
      // 有玉兰签字
      !/[有系是]/.test(before) &&
      !isBehindName &&
      startsWord(text, start - 1) &&
      !isForeign(bearers.get(word)) &&
      // 涂磊哥 is 涂磊, also where 磊哥不加班 writes.
      !persons.some((name) => name.length > 1 && (before + word).startsWith(name))
    )
      strangers.add(before + word)
    // 红旗村, where 齐红旗 lives
    else if (isWord(word, text) && /[村镇乡路街厂矿]/.test(text.charAt(start + word.length))) continue
    // 叫应松开车, where 松开 is a word
    else if (persons.includes(word) || standsAlone(word, text, start))
      alone.set(word, [...(alone.get(word) ?? []), start])
  }
  const owners = new Map<string, string | null>(misheard)
  const doubtful = new Map<string, string>()
  const frames = listFrames(
    [...persons, ...alone.keys()].filter((name) => !isWord(name, text)),
    text,
  )
  for (const [given, places] of alone) {
    const all = bearers.get(given) ?? []
    // 叶尔兰·木拉提别克 has his name from his father 木拉提别克.
    if (all.every((name) => hasFathersName(name) && !name.startsWith(given)) && isFather(given, places, text)) continue
    // 阿不都拉·卡德尔 rather than 热孜万古丽·阿不都拉, who is called after her father
    const begun = all.filter((name) => /[·•]/.test(name) && name.startsWith(given))
    const names = begun.length > 0 ? begun : all
    const listed = names.filter((name) => told.has(name))
    // 海涛说司机叫仇海涛: who is called so before the other is named is the client 姜海涛.
    const isMeantSo = (name: string) =>
      listed.length === 0 || told.has(name) || findFirst(text, name) < (places[0] ?? 0)
    const present = names.filter((name) => named.has(name) && isMeantSo(name))
    const [owner, other] = [present, listed, names].find((some) => some.length > 0) ?? []
    const isShared = (other || [...strangers].some((name) => name.endsWith(given))) && !hasChangedSurname(given, text)
    const isMeant =
      !isWord(given, text) ||
      // 威尔逊 is in the dictionary too.
      (given.length > 2 && isForeign(names)) ||
      persons.includes(given) ||
      joined.has(given) ||
      places.some((start) => {
        const end = start + given.length
        return (
          isJoined(text, end, bearers) || standsForPerson(text, start, end) || frames.has(readFrame(text, start, end))
        )
      })
    if (isMeant) owners.set(given, isShared || !owner ? null : owner)
    else if (owner) doubtful.set(given, owner)
  }
  return { owners, doubtful, strangers }
}

/** 涂静怡（原名明静怡） is one, and so is 和国庆 who 改随母姓叫昌国庆. */
const hasChangedSurname = (given: string, text: string) =>
  Array.from(findEach(text, given)).some((start) => {
    const [between, again] = text.slice(start + given.length, start + 36).split(given)
    return again !== undefined && /^[^。；;\n]*(?:曾用名|[原现]名|改)[^。；;\n]*$/.test(between ?? '')
  })

/** The Yi have a clan's name before their own. */
const CLANS = new Set(
  words(`
  阿苏 阿余 阿苦 阿尔 阿说 阿牛 阿育 阿库 阿的 阿侯 阿陆 吉克 吉木 吉伍 吉史 吉狄 吉则 沙马 沙玛 曲木 曲比 海来 海日 莫色 马海 马黑 木乃 木帕 俄木 俄地 尔古 尔恩
  的日 勒格 勒伍 瓦扎 瓦其 洛古 洛子 贾巴 金古 井巴 日黑 火补 赤黑 罗洪 贾司 惹几 苏呷 比布 且沙 立立 布约 约其 甲巴 毛呷 拉马 热烈 加巴 能足 尼苦 麦吉 吉布
  `),
)
const hasClan = (name: string) => name.length === 4 && CLANS.has(name.slice(0, 2))

/** 他父亲木拉提别克, 吐尔逊是她爸爸 and 木拉提别克的儿子 */
const isFather = (given: string, places: readonly number[], text: string) =>
  places.some(
    (start) =>
      /(?:父亲?|爸爸?|爹|老人)[叫是]?$/.test(text.slice(Math.max(0, start - 4), start)) ||
      /^(?:是.{1,6}(?:父亲|爸|爹)|的(?:儿子|女儿|孩子)|(?:大叔|大爷|老人)(?!家))/.test(
        text.slice(start + given.length, start + given.length + 12),
      ),
  )

/** 远 has 50, and 国 and 新 more than 100. */
const MANY_WORDS = 60

/** Behind a sign 庆生 is somebody also in 庆生出冷汗, where the segmenter reads 生出, and 那顺 in 可那顺那个围栏, where no word goes on. */
function standsAlone(given: string, text: string, start: number): boolean {
  const end = start + given.length
  if (hasClearEdges(text, start, end)) return true
  // 跟上峰说, where the segmenter reads 跟上
  if (/[跟找问和给叫让对]/.test(text.charAt(start - 1)) && standsForPerson(text, start, end)) return true
  const around = [text.slice(start - 1, start + 1), text.slice(end - 1, end + 1)]
  // 去年德贵在靖西修路, where the segmenter reads 贵在 and leaves 德 alone
  if (!isWord(given, text) && !isEverydayWord(around[0] ?? '')) return true
  // 有志远的手印, 今欠佳怡工程款 and 其妻子涵: 涵 has no other word there, and the sentence goes on behind it. But 中国华电 tells of no
  // 国华, nor 中华人民共和国的 of 和国.
  const behind = text.slice(end, end + 2)
  const goesOnBehind = !/^\p{Script=Han}/u.test(behind) || NAME_FOLLOWER.has(behind.charAt(0)) || isEverydayWord(behind)
  const isName = !isWord(given, text) && [...given].every(isGivenCharacter) && !NAME_FOLLOWER.has(given.slice(-1))
  const isLeftAlone = countWordsWith(given.slice(-1)) < MANY_WORDS && !isEverydayWord(around[1] ?? '')
  if (isName && goesOnBehind && isLeftAlone) return true
  // 东升高空作业摔下来
  if (!/\p{L}/u.test(text.charAt(start - 1)) && isEverydayWord(text.slice(end, end + 2)) && !isWord(given, text))
    return true
  // 文才拿两头牛抵债, where the segmenter reads 才 alone
  if (!/\p{L}/u.test(text.charAt(start - 1)) && ACTS.test(text.slice(end, end + 16))) return true
  // 金秀才回来问, where 秀才 is a word
  const [next = ''] = splitWords(text.slice(end, end + 4))
  const goesOn = next === '才' || NAME_FOLLOWER.has(next)
  if (!/\p{L}/u.test(text.charAt(start - 1)) && goesOn && !isWord(given, text)) return true
  const [first = ''] = splitWords(text.slice(start, start + 6))
  return !/\p{L}/u.test(text.charAt(start - 1)) && first.length < given.length && !isWord(given, text)
}

/** 古丽 of 阿依古丽·买买提 has no surname before it. */
const isForeign = (names: readonly string[] = []) => names.every((name) => /[·•]/.test(name))

/** Whatever he may be called by, each once. */
function listGivenNames(name: string): Set<string> {
  const parts = [
    givenNameOf(name),
    ...compoundSurnameOf(name),
    ...splitMinorityName(name),
    ...splitLatinName(name),
    ...partsOf(name),
    // 赛里克江, whom his friends call 赛里克
    ...(/[·•]/.test(name) ? [name.split(/[·•]/)[0] ?? ''] : []),
    // 威尔逊 of 詹姆斯·威尔逊, and 艾山 of 买买提·艾山, who is called after him
    ...(/[·•]/.test(name) ? [name.split(/[·•]/).at(-1) ?? ''] : []),
  ]
  return new Set(parts)
}

/** 丽华 of 马丽华, 努尔兰 of 努尔兰·哈力克, 车厘子 of Cherry车厘子. */
function givenNameOf(name: string): string {
  const [, behindLatin] = /^[A-Za-z\d_.-]+(\p{Script=Han}{2,})$/u.exec(name) ?? []
  if (behindLatin) return behindLatin
  const [first = '', second] = name.split(/[·• ]/)
  // 吐尔逊江 is 吐尔逊 to his friends.
  if (second !== undefined) return first.length > 3 ? first.replace(/[江汗]$/, '') : first
  return surnameOf(name).length < name.length ? name.slice(surnameOf(name).length) : ''
}

/** 令狐 is enough for 令狐一鸣. */
function compoundSurnameOf(name: string): string[] {
  const surname = surnameOf(name)
  return surname.length > 1 && surname.length < name.length ? [surname] : []
}

/** 木呷 is 吉克木呷, 乌力吉 那顺乌力吉, and 艾尼 艾尼瓦尔·托合提. */
function partsOf(name: string): string[] {
  const [first = '', second] = name.split(/[·•]/)
  if (!/^\p{Script=Han}{3,7}$/u.test(first) || (first.length === 3 && !second)) return []
  const lengths = Array.from({ length: Math.max(first.length - 3, 1) }, (_, index) => index + 2)
  return lengths
    .flatMap((length) => [first.slice(0, length), first.slice(-length)])
    .filter((part) => !/^[阿老小]/.test(part) || (hasClan(name) && name.endsWith(part)))
}

/** Zhao Yiming is called Yiming, and Begoña Iglesias Pazos may be Begoña or Iglesias. */
function splitLatinName(name: string): string[] {
  return LETTERED_NAME.test(name) ? name.split(' ').filter((part) => /^\p{Lu}\p{Ll}{2,}$/u.test(part)) : []
}

const LETTERED_NAME = /^\p{Lu}[\p{L}'’-]+(?: \p{Lu}[\p{L}.'’-]*){1,4}$/u

/** Of a foreign name the text tells: Will is somebody, unless "will" stands there too. */
function isWord(given: string, text: string): boolean {
  if (!/^[A-Z]/.test(given)) return isOrdinaryWord(given) || isTown(given)
  return findWords(text, [given.toLowerCase()]).length > 0
}

export function surnameOf(name: string): string {
  // 陈王子墨 has the surnames of both parents, and 张简 is one in Taiwan.
  const hasTwo =
    /^\p{Script=Han}{4}$/u.test(name) &&
    !isTransliterated(name) &&
    [...name].every((one, index) => (index < 2 ? SURNAMES.has(one) : isGivenCharacter(one)))
  return COMPOUND_SURNAMES.has(name.slice(0, 2)) || hasTwo ? name.slice(0, 2) : name.slice(0, 1)
}

const ACTS =
  /^(?:[:：]|[还付赔]清?[，。；]|(?:[还又也]|后来|当时)(?:说|讲|提[了出]|答应|同意|拿[走了]|[签写]了)|[（(][^（()）]{1,12}[）)][:：]|说|讲|称|答|生前|家里[没不有]|回[复话]|表示|认为|同意|承认|签[字了]|拖欠|提起[上反诉]|先[动打]|[打骂欠]|拿[走了着\d一两三四五六七八九十]|的?(?:媳妇|老[婆公]|妻子|丈夫|爱人|[儿女]子?|孩子|父[母亲]|母亲|房子|车子?|工资|遗产|户口)|[他她]|[大二三四五六七八幺]?[哥姐嫂叔姨爸妈孃婶伯舅]|的?(?:手机|电话|微信|身份证|账户|签名))/
const BEFORE_PERSON =
  /(?:[叫找问跟喊帮@]|[叫喊][他她我你]|我是|儿子|女儿|丈夫|妻子|父亲|母亲|[哥弟姐妹]{2}|大[哥姐]|[老妹弟]弟?|媳妇|老[婆公]|[叔姨]|@|(?:代表人|负责人|经营者|联系人|股东|董事|经理)[:：是]?)$/
const JOINED = /^[和与跟同、及]([\u4e00-\u9fa5]{2})/

/** 建国和丽华: here the word is somebody. */
function isJoined(text: string, end: number, bearers: ReadonlyMap<string, string[]>): boolean {
  const [, next = ''] = JOINED.exec(text.slice(end, end + 4)) ?? []
  return bearers.has(next) && !isOrdinaryWord(next)
}

/** What is around names that share or owe something: 民选 is somebody in 归民选， and 民选两棵， beside 归民利， and 民利三棵，. */
export const listFrames = (names: readonly string[], text: string): ReadonlySet<string> =>
  new Set(findWords(text, names).flatMap(({ word, start }) => readFrame(text, start, start + word.length) || []))

/** The Emeka of Emeka Okafor, where only Chinedu Okafor is known. */
function readFirstName(surname: string, text: string, start: number): string {
  const [, first = ''] = FIRST_NAME.exec(text.slice(Math.max(0, start - 24), start)) ?? []
  return /^\p{Lu}\p{Ll}/u.test(surname) && !isEnglishWord(first) && !TITLE.test(first) ? first : ''
}

const FIRST_NAME = /(?<!\p{L})(\p{Lu}\p{Ll}{2,}) $/u
const TITLE = /^(?:Mrs|Miss|Madam|Prof|Capt|Captain|Auntie|Uncle)$/

/** Empty where nothing tells anything. */
export function readFrame(text: string, start: number, end: number): string {
  const [before, behind] = [text.slice(Math.max(0, start - 1), start), text.slice(end, end + 3)]
  if (/[归给欠跟]/.test(before)) return before + (/^\p{L}/u.exec(behind)?.[0] ?? '')
  return /^[，。；、：\n]?$/.test(before) && /^(?:\d{3}|[一二两三四五六七八九十])/.test(behind) ? '1' : ''
}

/** ：竹子，先借我两万 */
export const isGreeted = (text: string, start: number, end: number) =>
  /[:：\n]/.test(text.charAt(start - 1)) && /[，,！!]/.test(text.charAt(end))

/** 建国说, 叫建国, 素芬三孃 */
export function standsForPerson(text: string, start: number, end: number): boolean {
  return (
    isGreeted(text, start, end) ||
    ACTS.test(text.slice(end, end + 16)) ||
    BEFORE_PERSON.test(text.slice(Math.max(0, start - 4), start))
  )
}
