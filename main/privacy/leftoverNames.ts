// What a masked text may still tell of somebody, though no name was found there: 老陈, 陆阿姨, 晨光五金厂, and the beginning of a
// company's name before its pseudonym.

import { callsAnybody } from './addresses'
import { anyWord } from './anyWord'
import { cutSentence, isSentenceWord } from './companyNames'
import { isEverydayWord } from './everydayWords'
import { CJK } from './partyLabels'
import { NOT_IN_ORG_NAME, SURNAMES } from './partyWords'
import { isOrdinaryWord, splitWords, startsWord } from './personShape'
import { isPlace, placeLength } from './places'
import { isBetweenWords } from './textWords'
import { isSomePlace } from './townships'

const SURNAME = `[${[...SURNAMES].join('')}]`
const NICKNAME = new RegExp(`[老小]${SURNAME}|${SURNAME}(?:阿姨|老板|师傅|掌柜|叔叔|大[哥姐爷妈])`, 'g')

/** 老陈, 小李, 陆阿姨 */
export function findNicknames(text: string): string[] {
  return [...text.matchAll(NICKNAME)].flatMap(({ index, 0: found }) => {
    // 小李 is two words to the segmenter, 小时 is one, and in 老板娘 the second character goes on.
    // 几位乡老都在
    if (/^小于$|都$/.test(found)) return []
    // 老支书, 养老金
    const goesOn = [index - 1, index + 1].some((start) => isEverydayWord(text.slice(Math.max(0, start), start + 2)))
    const isName =
      callsAnybody(text, index, found) &&
      !goesOn &&
      startsWord(text, index) &&
      startsWord(text, index + found.length) &&
      !isOrdinaryWord(found)
    return isName ? [found] : []
  })
}

const BEFORE = new RegExp(`[${CJK}]*$`)

/** 户名甲公司, 开户行乙公司, 判令丙公司, 5月3日丁公司 */
const LABEL_END = /[名行令日月年号户方人说讲问答称]/

/** The 银通 that the segmenter doesn't know. */
const LOOSE = /(?:^| )[^ 名行令日月年号户方人说讲问答称] [^ 名行令日月年号户方人说讲问答称](?: |$)/

/** 河北银通甲公司: what stands before the pseudonym belongs to the name. */
export function findBrokenCompanies(maskedText: string, tokens: readonly string[]): string[] {
  const companies = tokens.filter((token) => token.endsWith('公司'))
  return [...maskedText.matchAll(anyWord(companies))].flatMap(({ index }) => {
    const run = (BEFORE.exec(maskedText.slice(Math.max(0, index - 6), index))?.[0] ?? '').replace(PSEUDONYM, '')
    const last = splitWords(run).at(-1) ?? ''
    const isRest = isPlace(last) || (last.length === 1 && !isSentenceWord(last) && !LABEL_END.test(last))
    const rest = cutSentence(run)
    const isVerb = NOT_IN_ORG_NAME.some((word) => run.endsWith(word))
    // 陈某甲話甲公司未付款
    // 账单上甲公司, 贵司甲公司
    const isWords =
      splitWords(rest).every((word) => word.length === 1 || isOrdinaryWord(word)) &&
      !LOOSE.test(splitWords(rest).join(' '))
    const start = index - rest.length
    const couldBeRest =
      isRest && !isVerb && !isWords && rest.length > 1 && !isOrdinaryWord(rest) && !/某|^[贵我本]司/.test(rest)
    // 在辽阳甲公司, in 贵安新区甲公司, and the 明归 of 写明归甲公司
    const isPlaced = placeLength(rest) === rest.length || isSomePlace(rest)
    return couldBeRest && !isPlaced && isBetweenWords(maskedText, start, index) ? [rest] : []
  })
}

/** 蔡某乙 of 蔡某乙代持甲公司的股权, and 小丁 of 隔壁小丁甲公司的人 */
const PSEUDONYM = /^.*(?:某[甲乙丙丁戊己庚辛壬癸]?|小[甲乙丙丁戊己庚辛壬癸])/
