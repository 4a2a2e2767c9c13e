// Names in letters: companies by their legal form, persons where a letter or a title names them.

import { pinyin } from 'pinyin-pro'
import { isEnglishWord } from './englishWords'
import { isPlaceInLetters } from './latinPlaces'
import type { MaskTerm } from './maskTerms'
import { SURNAMES } from './partyWords'
import { findPlaceEnds, placeLength } from './places'
import { findEach } from './wordSearch'

const WORD = "[A-Z][\\p{Script=Latin}\\d'’&.-]*"
const LEGAL_FORM =
  '(?:C[oO]\\.?,? ?(?:Ltd|LTD)|P(?:te|TE|ty|TY)\\.? ?(?:Ltd|LTD)|Ltd|LTD|Limited|LIMITED|LLC|LLP|Inc|Corp(?:oration)?|PLC|GmbH|AG|S\\.?A\\.?R\\.?L|S\\.?A\\.? de C\\.?V|S\\.?A\\.?S|S\\.?A|S\\.?p\\.?A|B\\.?V|DAC|K\\.?K|AS|A/S|A\\.[SŞ]|AB|ApS|Oyj?|OÜ|N\\.?V|S\\.?r\\.?l|L\\.?P|S\\.?L|KG|SE|Kft|s\\.r\\.o|[dD]\\.?o\\.?o|Sp\\.? z ?o\\.? ?o|Ltda?|Lda|JSC|OOO|Sdn\\.? Bhd|Berhad|Tbk|FZ(?:E|CO)|Solicitors|Law Firm|(?:Trading|Holdings|Industries|International|Logistics|Shipping|Shipyard|Factory|Group)(?! \\(?[A-Z]))\\.?'
/** Baker, Smith & Jones LLP is one name. In "by Friday, Westmark Ltd" it begins behind the comma, and so does Ningbo Import & Export. */
const LISTED = `(?:,(?= ${WORD}(?:, ${WORD})* (?:&|and) ))?`
const COMPANY = new RegExp(
  `(?<![\\p{Script=Latin}])(?!C[oO]\\.?,? ?(?:Ltd|LTD))${WORD}(?:${LISTED} +(?:\\(?${WORD}\\)?|of|and|ve|&|d[aiou]s?|del?(?: la)?)){0,7}?,? ${LEGAL_FORM}(?![\\p{Script=Latin}])`,
  'gu',
)

/** Where the legal form comes first: Công ty TNHH Sao Việt, (주)대륜식품, 株式会社フジモリ. */
const FORM_BEFORE =
  /Công [Tt]y (?:TNHH|Cổ [Pp]hần|CP)(?: \p{Lu}\p{Ll}+)+|(?:[（(][주株][）)]|주식회사|㈜) ?[\p{Script=Hangul}\p{Script=Katakana}ー]{2,}|(?:株式|有限)会社[\p{Script=Katakana}ー]{2,}\p{Script=Han}{0,2}/gu

/** Joost van der Meulen */
export const PARTICLES = '(?: (?:van|von|de[rnls]?|d[aiou]s?|l[ae]|el|al|bin|ter|zu))*'

/** Without initials alone: A. Smith would be any A. A point ends the sentence but behind an initial: Thomas A. Smith. He left. */
const PERSON = `[A-Z][\\p{Script=Latin}'’]{2,}(?:${PARTICLES} (?:[A-Z]\\.|[A-Z][\\p{Script=Latin}'’-]*)){0,3}`
const TITLE = '(?:(?:Capt|Captain|Mr|Ms|Mrs|Miss|Dr|Prof)\\.? |(?:Mr|Ms|Mrs|Dr|Prof)\\.)'
const PERSONS = [
  // A mail's head, and how it begins and ends.
  new RegExp(`^[> \\t]*(?:From|To|Cc|Bcc|发件人|收件人|抄送|密送)[:：] *(?<name>${PERSON})`, 'gmu'),
  new RegExp(`^[> \\t]*(?:Hi|Hello|Hey|Dear) (?:${TITLE})?(?<name>${PERSON})(?=[ ,，:：!]|$)`, 'gmu'),
  new RegExp(
    `(?:^[> \\t]*|[.!?] )(?:(?:Best |Kind )?[Rr](?:egar|g)ds|Best|Thanks|Many thanks|Cheers|Sincerely|Yours)(?:[,，.!]?\\s*\\n[> \\t]*|, )(?<name>${PERSON})[ \\t]*$`,
    'gmu',
  ),
  // 需请示CEORaymond
  /(?<![A-Z])(?:HR(?:BP)?|C[EFTOM]O)(?!Manager|Department|Office|Team|System|Report|Policy)(?<name>\p{Lu}\p{Ll}{2,})(?=[\p{Script=Han}，。、；,;]|$)/gmu,
  new RegExp(`(?<![\\p{Script=Latin}])${TITLE}(?<name>${PERSON.replace('{2,}', '+')})`, 'gu'),
  // 黎嘉欣女士 (Karen Lai)
  new RegExp(`(?=[（(])(?<=\\p{Script=Han} ?)[（(](?<name>${PERSON.replace('{0,3}', '{1,3}')})[）)]`, 'gu'),
  // Vivian Tao发函
  new RegExp(
    `(?<![\\p{Script=Latin}] ?)(?<name>${PERSON.replace('{0,3}', '{1,3}')}) ?(?=说|称|表示|认为|同意|签|发[函来了]|回[复信]|要求|提出|承认|确认|通知|的意思|先生|女士)`,
    'gu',
  ),
  // 签字的是Desmond Koh, 老板是德国人Hans Becker
  new RegExp(
    `(?:[是叫找问由给向、]|(?<!器)人|代表|经理|董事|老板|[：:]) ?(?<name>${PERSON.replace('{0,3}', '{1,3}')})(?=\\s*[\\p{Script=Han}，。；、（）,;()_]|\\s*$)`,
    'gmu',
  ),
]

export function findLatinCompanies(text: string): string[] {
  const withForm = Array.from(text.matchAll(COMPANY), ({ index, 0: name }) =>
    // SHOWS NOTIFY PARTY AS "TRAN GIA"
    / AS$/.test(name) && name === name.toUpperCase() && /^ ["“A-Z]/.test(text.slice(index + name.length))
      ? ''
      : withoutWordBefore(name.trim().replace(BEFORE_COMPANY, '')),
  ).filter(Boolean)
  const withTrade = Array.from(text.matchAll(CAPITALISED), ([words]) => readFirm(words.split(' '))).filter(
    (name) => name && !withForm.some((one) => one.includes(name)),
  )
  return [...withForm, ...withTrade, ...(text.match(FORM_BEFORE) ?? [])]
}

const CAPITALISED = /(?<![\p{Script=Latin}\d@.])\p{Lu}[\p{L}'’-]*(?: (?:& )?\p{Lu}[\p{L}'’-]*)+/gu

/** Southbay Marine and REEFSTONE LAW FIRM: in the marked papers whoever has a name before a trade is a firm. But Linda Weng may be Logistics Manager. */
function readFirm(words: readonly string[]): string {
  const isOwn = (word = '') => !isOnlyTrade(capitalise(word)) && !isPlaceInLetters(word)
  const isTrade = (word = '') => TRADE_IN_ENGLISH.test(capitalise(word))
  const trade = words.findIndex(
    (word, index) =>
      index > 0 &&
      ONLY_OF_FIRM.test(capitalise(word)) &&
      isOwn(words[index - 1]) &&
      !isPlaceInLetters(words.slice(0, index).join(' ')),
  )
  const end = words.findIndex((word, index) => index > trade && !isTrade(word))
  if (trade < 0 || (end > 0 && !isOwn(words[end]))) return ''
  const start = words.findLastIndex((word, index) => index < trade && isEnglishWord(word)) + 1
  return words.slice(start, end < 0 ? words.length : end).join(' ')
}

const capitalise = (word: string) => word.charAt(0) + word.slice(1).toLowerCase()

/** However, Baker, Smith & Jones LLP refused. */
function withoutWordBefore(name: string): string {
  const [first = '', ...others] = name.split(', ')
  const rest = others.join(', ')
  return / (?:&|and) /.test(rest) && isNoSurname(first.split(' ').at(-1) ?? '') ? withoutWordBefore(rest) : name
}

/** Nordhaven Holding AB owns 诺德海文轴承（大连）有限公司, which would be a Co., Ltd. */
export const isFirmAbroad = (name: string, chinese: string) =>
  FOREIGN_FORM.test(name) && placeLength(readSeat(chinese)) > 0
const FOREIGN_FORM =
  / (?:Holdings?|LLC|LLP|Inc|PLC|GmbH|AG|AB|AS|A\/S|B\.?V|N\.?V|S\.?A|S\.?r\.?l|S\.?p\.?A|Oyj?|K\.?K|(?:Pte|Pty)\.? Ltd|Sdn\.? Bhd)\.?$/

/** 大连 of 诺德海文轴承（大连）有限公司 */
export const readSeat = (company: string) =>
  /[（(](\p{Script=Han}{2,3})[）)]/u.exec(company)?.[1] ?? company.slice(0, findPlaceEnds(company).at(-2))

/** Those that only begin like a Chinese firm that is told. */
export function findForeignFirms(text: string, told: readonly MaskTerm[], toldForms: readonly MaskTerm[]): MaskTerm[] {
  const brands = toldForms.filter(
    ({ kind, value }) =>
      kind === 'company' &&
      /^[A-Z]/.test(value) &&
      !told.some((term) => /^[A-Z]/.test(term.value) && term.value.includes(value)),
  )
  const isNamesake = (name: string) => brands.some(({ value }) => name.startsWith(`${value} `))
  return findLatinCompanies(text)
    .filter((name) => FOREIGN_FORM.test(name) && isNamesake(name))
    .map((value) => ({ value, kind: 'company' as const }))
}

/** If Westmark Ltd pays, Series A Financing of Suzhou Geyan Co., Ltd, and another company before "and". */
const BEFORE_COMPANY =
  /^[A-Z]+\d+\.? |^(?:AND|OR|BUT|THE|BY|TO|FOR|FROM|WITH|OF|AT|IN|ON|BETWEEN) |^(?:If|When|While|Since|Because|Although|Unless|Until|As|And|But|The|Our|Your|On|In|At|By|For|From|To|With|Under|After|Before|Between) |^(?:.*[Rr]egards|Thanks|Sincerely|Cheers|Yours),(?: [^ ,]+ [^ ,]+,)? |^(?:Mr|Ms|Mrs|Dr)\.? .* of |^.*\b(?:Agreement|Contract|Financing|Acquisition|Behalf|Shares|Purchase|Sale|Board|Directors) of |^.* and (?=\S+ [A-Z]\S+ )/

/** Two words or more, and no legal form. */
export function isLatinPerson(name: string): boolean {
  const isTrade = name.split(' ').some((word, index) => index > 0 && TRADE_IN_ENGLISH.test(word))
  return WHOLE_PERSON.test(name) && !isTrade && !new RegExp(COMPANY).test(name)
}

/** Marit Eide, where somebody is called Marit, Oliver James Hartley, of whom the reader has seen the end, and both Tony 黄 and Tony. */
export function withSurnameInLetters(name: string, text: string): string[] {
  if (!NAME_IN_LETTERS.test(name)) return [name]
  const places = [...findEach(text, name)].filter((start) => !/\p{L}/u.test(text.charAt(start - 1)))
  for (const start of places) {
    const end = start + name.length
    const [behind = '', chinese = ''] = CHINESE_SURNAME.exec(text.slice(end, end + 3)) ?? []
    if (SURNAMES.has(chinese)) return [name + behind, name]
  }
  const wholeNames = places.flatMap((start) => {
    const end = start + name.length
    const behind = WORDS_BEHIND.exec(text.slice(end, end + REACH))
    if (!behind) return []
    const first = (WORDS_BEFORE.exec(text.slice(Math.max(0, start - REACH), start))?.[0] ?? '').trim().split(' ')
    const last = behind[0].trim().split(' ')
    const stop = last.findIndex(isNoSurname)
    const words = [...first.slice(first.findLastIndex(isNoSurname) + 1), name, ...last.slice(0, stop < 0 ? 2 : stop)]
    return words.join(' ').trim()
  })
  const whole = wholeNames.find((one) => one !== name)
  if (!whole || !(isLatinPerson(whole) || !IN_LATIN.test(whole))) return [name]
  // Faisal Al Mheiri is called Al Mheiri too.
  return name.includes(' ') ? [whole, name] : [whole]
}

/** Two words are no longer. */
const REACH = 40
const CHINESE_SURNAME = /^ ?(\p{Script=Han})(?!\p{L})/u
const NAME_IN_LETTERS = /^\p{Lu}\p{Ll}+(?: \p{Lu}\p{Ll}+)?$/u
const IN_LATIN = /\p{Script=Latin}/u
const WORD_OF_NAME = "\\p{Lu}(?:\\.|[\\p{Ll}’'-]{2,})"
const WORDS_BEFORE = new RegExp(`(?<!\\p{L})(?:${WORD_OF_NAME} ){1,2}$`, 'u')
const WORDS_BEHIND = new RegExp(`^(?: ${WORD_OF_NAME}){0,2}(?!\\p{Script=Latin})`, 'u')
const isNoSurname = (word: string) => isEnglishWord(word) || NO_SURNAME.test(word) || isPlaceInLetters(word)

/** Kevin Monday, Kevin Team */
const NO_SURNAME =
  /[Dd]ay$|^(?:January|February|March|April|June|July|August|September|October|November|December|The|Will|Can|Frau|Herr|Señora?|Madame|Monsieur|Don|Per)$/

/** What only firms are, as Southbay Marine. */
const OF_FIRM =
  'Firm|Group|Holdings?|Partners|International|Global|Asia|Pacific|Trad(?:e|ing)|Ship(?:ping|management)|Chartering|Agency|Ventures|Marine|Maritime|Carriers|Bulk|Logistics|Commodities|Contracting|Technolog(?:y|ies)|Solutions|Consulting|Capital|Investments?|Offshore|Industries|Studios?|Properties'
/** What stands in the names of many firms, and in nobody's. Of these Teak Furniture names none. */
export const TRADE_IN_ENGLISH = new RegExp(
  `^(?:${OF_FIRM}|Limited|Corp|Inc|Company|China|Europe|America|Transport|Freight|Interior|Drilling|Construction|Engineering|Tech|Software|Systems|Services|Finance|Energy|Metals|Mining|Chemicals?|Pharma.*|Medical|Health(?:care)?|Foods?|Beverages?|Textiles?|Handlooms?|Garments?|Fashion|Apparel|Furniture|Light(?:ing|s)|Lamps?|Glass|Steel|Ceramics?|Electronics?|Electric|Motors?|Auto.*|Machinery|Industr(?:y|ial)|Manufacturing|Materials|Plastics?|Packaging|Products|Supply|Retail|Stores?|Hotels?|Resorts?|Travel|Media|Entertainment|Pictures|Films?|Games?|Sports?|Design|Education|Property|Estate|Agriculture|Farms?|Flowers|Seafood|Fisher(?:y|ies)|Paper|Toys?|Jewell?e?ry|Cosmetics|Beauty)$`,
)
const ONLY_OF_FIRM = new RegExp(`^(?:${OF_FIRM})$`)

/** Co., Ltd, the Lighting Ltd of a whole name, and Minimum Guarantee. */
export const isOnlyTrade = (name: string) =>
  name
    .split(/[ ,.]+/)
    .every((word) => !word || TRADE_IN_ENGLISH.test(word) || LEGAL_WORD.test(word) || isEnglishWord(word))

const LEGAL_WORD = /^(?:Co|Ltd|LLC|LLP|PLC|GmbH|Pte|Pty)$/

const WHOLE_PERSON = /^\p{Lu}[\p{Ll}'’-]+(?: \p{Lu}[\p{L}'’.-]*){1,3}$/u

export function findLatinNames(text: string): MaskTerm[] {
  const companies = findLatinCompanies(text)
  const persons = PERSONS.flatMap((pattern) => [...text.matchAll(pattern)])
    // CFO Linda
    .map(({ groups }) => groups?.name?.trim().replace(/^(?:HR|PM|VP|MD|GM|C[EFTO]O) (?=[A-Z][a-z])/, '') ?? '')
    .map(withoutEnglishWords)
    .filter(
      (name) =>
        name && !NOBODY.test(name) && !isPlaceInLetters(name) && !companies.some((company) => company.startsWith(name)),
    )
  return [
    ...companies.map((value) => ({ value, kind: 'company' as const })),
    ...[...persons, ...findSpeltNames(text)].map((value) => ({ value, kind: 'person' as const })),
  ]
}

/** Desmond Koh of Desmond Koh Director, and nobody in Managing Director and Project Polar. */
function withoutEnglishWords(name: string): string {
  const all = name.split(' ')
  const end = all.findIndex(isEnglishWord)
  return end < 0 ? name : all.slice(0, end).join(' ')
}

/** SUN JIAKUI of PER SUN JIAKUI MOB */
export function withoutWordsAround(name: string): string {
  const all = name.split(' ')
  const start = all.findIndex((word) => !isEnglishWord(word))
  return withoutEnglishWords(all.slice(start).join(' '))
}

/** Lian Yixin (练艺馨): whatever 练 means elsewhere, the letters before it tell that this is somebody. */
const findSpeltNames = (text: string): string[] =>
  Array.from(text.matchAll(/([A-Z][a-z]+) ([A-Z][a-z]+) ?[（(](\p{Script=Han}{2,4})[）)]/gu)).flatMap(
    ([, one = '', other = '', name = '']) => {
      const sound = pinyin(name, { toneType: 'none', type: 'array', surname: 'head', v: true }).join('')
      return [one + other, other + one].some((letters) => letters.toLowerCase() === sound) ? name : []
    },
  )

const NOBODY =
  /^(?:All|Both|Captain|Master|Owners?|Agents?|Charterers?|Friends?|Team|Sir|Madam|Sirs|Everyone|Folks|Colleagues|Customer|Client|There|The|Hong Kong|New York)\b/
