// What kind of question it is, by fixed rules and without a model, and the texts that go with each kind. A rule that
// doesn't fire costs nothing: the question is then searched for like any other.

import { listRange, numberArticle } from '../library/lawCitations'
import { readVersionBefore } from '../library/lawRefSpans'
import type { LawRef } from '../library/search'

export type QaIntent = 'find_article' | 'calculate' | 'find_cases' | 'explain_concept' | 'general'

export type QaRoute = {
  intent: QaIntent
  /** Of "find_article" only: the articles that the question names, or a law without one. */
  refs?: LawRef[]
}

export function routeQaQuestion(question: string): QaRoute {
  const text = question.trim()
  const refs = listNamedArticles(text)
  if (refs.length > 0) return { intent: 'find_article', refs }
  if (CALCULATIONS.some((pattern) => pattern.test(text))) return { intent: 'calculate' }
  if (CASE_WORDS.some((word) => text.includes(word))) return { intent: 'find_cases' }
  if (CONCEPTS.some((pattern) => pattern.test(text))) return { intent: 'explain_concept' }
  const lawTitle = findLawTitle(text)
  return lawTitle ? { intent: 'find_article', refs: [{ lawTitle }] } : { intent: 'general' }
}

/** The first line that the user sees of the work. */
export const INTENT_NARRATION: Record<QaIntent, string> = {
  find_article: '正在从本地法库取这一条的原文…',
  explain_concept: '正在找这个概念的法条依据与相关规定…',
  find_cases: '正在检索指导性案例与公报案例…',
  calculate: '正在按法定标准计算…',
  general: '正在检索相关法条与案例…',
}

/** Two questions that may come next. */
export function followUpChips({ intent }: QaRoute, question: string): string[] {
  switch (intent) {
    case 'find_article':
      return ['这一条在实务中怎么适用？', '有没有适用这一条的案例？']
    case 'explain_concept': {
      const subject = [...question.replace(/[？?。.！!]/g, '')].slice(0, 18).join('')
      return [`${subject}的构成要件有哪些？`, '有没有相关的指导性案例？']
    }
    case 'find_cases':
      return ['这些案例的裁判要旨是什么？', '对应的法条依据是哪几条？']
    case 'calculate':
      return ['计算依据是哪一条？', '有没有可以减免的情形？']
    case 'general':
      return ['相关的法条依据有哪些？', '实务中法院一般怎么认定？']
  }
}

/** The parts of every answer, in their order. */
export const ANSWER_SECTIONS = ['结论', '法律依据', '实务提示'] as const

/** For the model. */
export function answerStructureHint(): string {
  const [conclusion, basis, practice] = ANSWER_SECTIONS
  return [
    '回答按三段写，每段用这个小标题起头：',
    `**${conclusion}**：先用一两句话直接给出结论，不铺垫。`,
    `**${basis}**：逐条列出依据，每条写明法律全称与条号（如《中华人民共和国民法典》第五百七十七条），并标注材料编号。`,
    `**${practice}**：说明实务中要注意什么（举证、时限、地方差异等）；材料不支持的提示不要写。`,
  ].join('\n')
}

export function hasThreeSections(answer: string): boolean {
  return ANSWER_SECTIONS.every((title) => answer.includes(title))
}

const TITLE_END = '(?<=法典|条例|解释|细则|法|规定|办法)'
/** A law's title without marks ends as early as it can, and begins as early too: words before it may become part of it. */
const PLAIN_TITLE = `[一-龥]{1,20}?${TITLE_END}`
/** That of an interpretation is long, and may hold a law's: 最高人民法院关于适用《中华人民共和国民事诉讼法》的解释. */
const OFFICIAL_TITLE = `[一-龥、]{0,24}(?:关于|实施)(?:(?!第)[一-龥、]|《[^《》\\n]{2,60}》){2,60}?${TITLE_END}`
/** Between marks it is whole, with the title that it may hold and the number in brackets. */
const MARKED_TITLE = '《((?:[^《》\\n]|《[^《》\\n]*》){2,100})》'
/** Behind digits: 食品安全法10倍赔偿 and 刑法14周岁 name no article. */
const COUNTED = '[%年月日天周小号岁个人名次倍级分元块百千万多]'
/** Of a version or a part: （2018年修正）, （三） */
const NOTE = '(?<note>[（(][^（）()\\n]{1,20}[）)])?'
const NUMERAL = '[〇零一二三四五六七八九十百千0-9]{1,8}'
const ADDITION = '(?:之(?<addition>[一二三四五六七八九十0-9]+))?'
/** In 第585条至第588条 and 1062-1064条. */
const TO = '\\s*[至到~～—–-]\\s*第?\\s*'
/** A law in front of a number, or an article: 第二十六条, and in digits also 26条, 133条之一 or 26 alone, but not 2020年. */
const NAMED = new RegExp(
  `(?:${MARKED_TITLE}|(?<plain>${OFFICIAL_TITLE}|(?:(?:19|20)\\d\\d年?)?${PLAIN_TITLE}))` +
    `${NOTE}(?:的?规定|[里中]?的|[里中])?\\s*(?=第|\\d)|` +
    `(?:第\\s*(?<full>${NUMERAL})(?:\\s*条|(?=${TO}${NUMERAL}\\s*条))|(?<digits>\\d{1,4})(?![\\d.]|\\s*${COUNTED})\\s*条?)` +
    `${ADDITION}(?:${TO}(?<last>${NUMERAL})\\s*条)?`,
  'g',
)
/** What may stand between two articles of one law. */
const JOINER = /^(?:[\s、，,；;。？?和与及或跟]|以及|还有|或者)*$/

/** 刑法第二百六十六条和第二百二十四条 are two articles of one law; 合同第三条 is none. */
function listNamedArticles(text: string): LawRef[] {
  const refs: LawRef[] = []
  let lawTitle: string | undefined
  let end = 0
  for (const { 0: whole, 1: marked, index, groups = {} } of text.matchAll(NAMED)) {
    const version = marked ? readVersionBefore(text.slice(0, index)) : ''
    const name = marked ?? groups.plain
    const title = name && name + version + (groups.note ?? '')
    if (title || !JOINER.test(text.slice(end, index))) lawTitle = title
    end = index + whole.length
    const first = title ? null : numberArticle(groups.full ?? groups.digits ?? '', groups.addition)
    if (!lawTitle || !first) continue
    const last = numberArticle(groups.last ?? '')
    for (const articleNumber of [first, ...(last ? listRange(first, last) : [])]) refs.push({ lawTitle, articleNumber })
  }
  return refs
}

function findLawTitle(text: string): string | null {
  const title = firstMatch(text, MARKED_TITLE, `(${PLAIN_TITLE})`)?.[1]
  return title && isLawName(title) ? title : null
}

/** Of two patterns the one that matches earlier. */
function firstMatch(text: string, ...patterns: string[]): RegExpExecArray | null {
  const matches = patterns.map((pattern) => new RegExp(pattern).exec(text)).filter((match) => match !== null)
  return matches.sort((one, other) => one.index - other.index)[0] ?? null
}

/** Without a number a title is a guess: 按法律规定 names no law called 按法. */
function isLawName(title: string): boolean {
  if (title.length < 3 || /^[按依该这那和与的是有无不在以被把将对向因后均仅更]/.test(title)) return false
  return /(?:法典|条例|解释|细则)$/.test(title) || title.length >= 4
}

const CALCULATIONS = [
  /诉讼费|案件受理费|保全费|财产保全|执行费/,
  /律师费.*(?:标准|指导价|收费)|(?:标准|指导价|收费).*律师费/,
  /LPR|贷款市场报价利率|利息怎么算|利息计算/,
  /民间借贷.*利率|利率.*上限|四倍/,
  /违约金.*(?:过高|调整|上限)/,
  /加倍债务利息|加倍部分债务利息|迟延履行/,
  /工伤.*(?:赔偿|待遇|几级)/,
  /交通事故.*赔偿|人身损害赔偿|抚养费/,
  /上诉期|举证期限|诉讼时效|仲裁时效|什么时候届满/,
  /(?:时效|期限|期间)\s*[是为]?\s*(?:多少|多久|多长)/,
  /多长时间内|多少天|多少日|几天内|几日内/,
  /怎么算|如何计算|计算公式|算一下|多少钱/,
]

const CASE_WORDS = [
  '类案',
  '类似案例',
  '类似的案例',
  '判例',
  '案例',
  '裁判要旨',
  '法院怎么判',
  '法院一般怎么',
  '判决结果',
  '指导性案例',
  '实务中法院',
]

const CONCEPTS = [/什么是|何谓|是什么意思|怎么理解|如何理解|的定义|指的是|构成要件/, /[与和].{1,8}的区别/]
