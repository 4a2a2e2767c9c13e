// Chinese names in letters that are no pinyin: 余美玲 is Yee Mei Ling in Hong Kong, and 詹凯文 is Kevin to his colleagues.

import { pinyin } from 'pinyin-pro'
import { surnameOf } from './givenNames'
import { words } from './partyWords'
import { remember } from './remember'

/** Each of the names in `latin` that fits only one of the `persons`, with him. */
export function findSoundingNames(
  persons: readonly string[],
  latin: readonly string[],
): [form: string, owner: string][] {
  if (latin.length === 0) return []
  const names = [...new Set(persons)].filter((name) => /^\p{Script=Han}{3,4}$/u.test(name))
  const bySurname = groupBy(names, listSurnames)
  const bySound = groupBy(names, (name) => [soundOfGivenName(name)])
  const foreign = [...new Set(persons)].filter((name) => /^\p{Script=Han}+(?:[·•]\p{Script=Han}+)+$/u.test(name))
  const parts = new Set(latin.flatMap((form) => (form.includes(' ') ? form.split(' ') : [])))
  return latin.flatMap((form): [string, string][] => {
    const [foreigner, another] = foreign.filter((name) => isTranscribed(name, form))
    if (foreigner && !another) return [[form, foreigner]]
    const fitting = form.includes(' ')
      ? splitForm(form)
          .flatMap((part) => bySurname.get(part) ?? [])
          .filter((name) => isSpelt(name, form))
      : listSounds(form)
          .flatMap((sound) => bySound.get(sound) ?? [])
          .filter((name) => endsAlike(name, form))
    const [owner, other] = new Set(fitting)
    // Where Kevin Brown is somebody, Kevin is he.
    return owner && !other && !parts.has(form) ? [[form, owner]] : []
  })
}

/** Moussa Diallo is 穆萨·迪亚洛, and Mark 马克·霍夫曼: each word has the consonants of a part. */
function isTranscribed(name: string, form: string): boolean {
  const parts = name.split(/[·•]/).map((part) => toConsonants(spell(part).map(toPlainSyllable).join('')))
  const words = splitForm(form).map((word) =>
    toConsonants(toPlainEnglish(word.normalize('NFD').replace(/\p{M}/gu, ''))),
  )
  return words.every((word) => word.length > 1 && parts.includes(word))
}

/** From 0 to 1, by the consonants that Rheinacker and 莱茵阿克 have in the same order. Two of them are any word's. */
export const compareSounds = (word: string, transcript: string): number =>
  shareOf(listConsonants(word), listTranscribed(transcript))

const listConsonants = remember((word) =>
  toSkeleton(
    word
      .normalize('NFD')
      .replace(/\p{M}/gu, '')
      .toLowerCase()
      .replace(/(.)\1+/g, '$1')
      .replace(/ck|c(?![eiyh])|q/g, 'k')
      .replace(/ch|[kg](?=i)|g(?=e)/g, 'j')
      .replace(/c|z|x/g, 's')
      .replace(/ph|v|w/g, 'f')
      .replace(/m(?=[bp])/g, 'n'),
  ),
)

const listTranscribed = remember((transcript) =>
  toSkeleton(
    spell(transcript)
      .map((syllable) =>
        syllable
          .replace(/^er$/, 'l')
          .replace(/^wu$|^y/, '')
          .replace(/^w/, 'f')
          .replace(/^zh|^ch|^q/, 'j')
          .replace(/^[cxz]/, 's'),
      )
      .join(''),
  ),
)

const toSkeleton = (word: string) =>
  word
    .replace(/ng|nn/g, 'n')
    .replace(/[aeiouhyw]/g, '')
    .replace(/r/g, 'l')
    .replace(/d/g, 't')
    .replace(/b/g, 'p')
    .replace(/g/g, 'k')

/** How much of both is the longest run that they have in common, with others between. */
function shareOf(one: string, other: string): number {
  if (Math.min(one.length, other.length) < 3) return one.charAt(0) === other.charAt(0) ? 0.5 : 0
  let last = new Array<number>(other.length + 1).fill(0)
  for (const character of one) {
    const next = [0]
    for (let at = 1; at <= other.length; at++) {
      const longer = Math.max(last[at] ?? 0, next[at - 1] ?? 0)
      next.push(character === other.charAt(at - 1) ? (last[at - 1] ?? 0) + 1 : longer)
    }
    last = next
  }
  const common = last.at(-1) ?? 0
  // 史密斯 has three of Smithson's, who is another.
  return (2 * common) / (one.length + other.length) - (common < 4 ? 0.1 : 0)
}

/** Those that Chinese tells apart otherwise count as one: 安东尼奥 and António. */
const toConsonants = (word: string) =>
  word
    .replace(/ng/g, 'n')
    .replace(/[aeiouhyw]/g, '')
    .replace(/[dt]/g, 't')
    .replace(/[bp]/g, 'p')
    .replace(/[gkqc]/g, 'k')
    .replace(/[sxz]/g, 's')
    .replace(/(.)\1+/g, '$1')

function groupBy(names: readonly string[], listKeys: (name: string) => readonly string[]): Map<string, string[]> {
  const groups = new Map<string, string[]>()
  for (const name of names) {
    for (const key of listKeys(name)) {
      const group = groups.get(key)
      if (group) group.push(name)
      else groups.set(key, [name])
    }
  }
  return groups
}

/** How a surname is written in Hong Kong, Taiwan and Singapore, where that isn't pinyin. */
export const listSurnameSpellings = (surname: string): readonly string[] => SPELLINGS.get(surname) ?? []

const SPELLINGS: ReadonlyMap<string, readonly string[]> = new Map(
  words(`
  陈chan,tan 黄wong,ng 张cheung,chang 李lee 王wong 刘lau,low 梁leung,leong 吴ng,woo 林lam,lim 何ho 郑cheng,tay 叶yip,yeh,ip 余yu,yee
  罗lo,law 周chow,chou,chau 曾tsang,tseng 蔡choi,tsai,chua 邓tang,teng 徐tsui,hsu,chui 许hui,hsu,koh 谢tse,hsieh 杨yeung,yeo 朱chu
  胡wu,woo 郭kwok,kuo 高ko,kao 冯fung 潘poon 赵chiu,chao 钟chung 江kong,chiang 蒋chiang 关kwan 苏so 卢lo 谭tam 陆luk 吕lui
  杜to,tu 麦mak 邱yau,chiu 沈shum 彭pang 孙suen 方fong 石shek,shih 邵shiu 温wan 简kan,chien 翁yung 欧au 黎lai 萧siu,hsiao 廖liu
  詹chim,chan 汤tong 袁yuen 阮yuen 甘kam 伍ng 莫mok 洪hung 康hong 夏ha,hsia 姚yiu 汪wong 唐tong 程ching,cheng 宋sung 戴tai 区au
  霍fok 招chiu 冼sin 岑shum,sham 侯hau 倪ngai 庄chong,chuang 雷lui 尹wan 严yim,yen 施sze,shih 章cheung,chang 游yau 龙lung 龚kung
  尤yau 邝kwong 骆lok 崔chui,tsui 秦chun,chin 颜ngan,yen 钱chin,chien 韩hon 任yam,jen 曹tso,tsao 薛sit,hsueh 白pak,pai 毛mo 司徒szeto 欧阳auyeung
  `).map((entry) => {
    const [, surname = '', spellings = ''] = /^(\p{Script=Han}+)(.+)$/u.exec(entry) ?? []
    return [surname, spellings.split(',')]
  }),
)

const spell = remember((name) => pinyin(name, { toneType: 'none', type: 'array', surname: 'head', v: true }))

/** In letters, of the whole name too. */
export const listSurnames = (name: string) => {
  const surname = surnameOf(name)
  return [spell(surname).join(''), ...listSurnameSpellings(surname)]
}
const splitForm = (form: string) => form.toLowerCase().split(/[ ,-]+/)

/** Chan Chi Ming, Chi-ming Chan and Peter Chan Chi Ming for 陈志明: the surname, and beside it what begins like each syllable. */
function isSpelt(name: string, form: string): boolean {
  const surnames = listSurnames(name)
  const given = spell(name).slice(surnameOf(name).length)
  const parts = splitForm(form)
  const begins = (from: number) =>
    given.every((syllable, index) => {
      const initial = /^(?:[zcs]h|.)/.exec(syllable)?.[0] ?? ''
      return INITIALS[initial]?.includes(parts[from + index]?.charAt(0) ?? '-')
    })
  return parts.some((part, at) => surnames.includes(part) && (begins(at + 1) || begins(at - given.length)))
}

/** What a syllable of pinyin may begin with elsewhere: 强 is Chiang and Keung. */
const INITIALS: Readonly<Record<string, string>> = {
  b: 'bp',
  p: 'p',
  d: 'dt',
  t: 't',
  g: 'gk',
  k: 'kh',
  h: 'hwf',
  f: 'f',
  l: 'l',
  m: 'm',
  n: 'nl',
  r: 'ryj',
  j: 'jckgt',
  q: 'qckt',
  x: 'xhsy',
  zh: 'zcj',
  ch: 'cst',
  sh: 's',
  z: 'ztcj',
  c: 'ct',
  s: 's',
  w: 'wmn',
  y: 'yjnw',
  a: 'aon',
  e: 'en',
  o: 'oa',
}

/** 凯文 is Kevin, and 丽莎 Lisa. Of one syllable too many would sound so. */
function soundOfGivenName(name: string): string {
  const given = spell(name).slice(surnameOf(name).length)
  return given.length === 2 ? toSound(given.map(toPlainSyllable).join('')) : ''
}

/** 大卫 has no d at the end, as David has. */
function listSounds(form: string): string[] {
  const english = toPlainEnglish(form.toLowerCase())
  const sound = /^[A-Z][a-z]{2,}$/.test(form) ? toSound(english) : ''
  return sound ? [sound, ...(english.endsWith('d') ? [sound.slice(0, -1)] : [])] : []
}

/** 凯莉 is no Carol. */
const endsAlike = (name: string, form: string) =>
  /n$/.test(toPlainSyllable(spell(name).at(-1) ?? '', 1)) || /[aeioukd]$/.test(toPlainEnglish(form.toLowerCase()))

/** 珍 sounds as in Jenny, and only in 海龙 the end is another than in Helen. */
const toPlainSyllable = (syllable: string, index: number) =>
  syllable
    .replace(/^zh|^q/, 'j')
    .replace(index > 0 ? /(?<!o)ng$/ : /ng$/, 'n')
    .replace(/i(?=[ae])|u(?=[aeo])/, '')
    .replace(/^r/, 'l')

const toPlainEnglish = (word: string) =>
  word
    .replace(/(?<=[a-z]{3})e$/, '')
    .replace(/ph/g, 'f')
    .replace(/ck|c(?![eiyh])/g, 'k')
    .replace(/c(?=[eiy])/g, 's')
    .replace(/(?<=[aeiou])h|r(?![aeiouy])/g, '')
    .replace(/r/g, 'l')
    .replace(/(?<=.)y/g, 'i')
    .replace(/v/g, 'w')

/** The first vowel and all consonants. */
function toSound(word: string): string {
  const vowel = /[aeiou]/.exec(word)?.[0] ?? ''
  const consonants = word
    .replace(/^[aeiou]/, '-')
    .replace(/sh/g, 's')
    .replace(/[aeiou]+/g, ' ')
  return ({ e: 'a', u: 'o' }[vowel] ?? vowel) + consonants.replace(/(.)\1+/g, '$1').replace(/ /g, '')
}
