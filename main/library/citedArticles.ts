// Finds the articles that a user or a model cited by title and number.

import type { Database } from 'better-sqlite3'
import { clipExcerpt } from '../../shared/base/clipText'
import { printArticleNumber } from '../../shared/library/lawCitations'
import { COMMON_LAW_NAMES, readVersionBefore } from '../../shared/library/lawRefSpans'
import { articleStatus } from '../../shared/library/lawStatus'
import {
  type ArticleReference,
  type LawRef,
  MAX_LAW_REFS_PER_REQUEST,
  type ResolvedLawRef,
} from '../../shared/library/search'
import { isLawName, readTypedCitation } from '../../shared/library/typedCitation'
import { type EarlierArticle, findEarlierArticle, findEdition } from './earlierTexts'
import {
  type LawsByTitle,
  normalizeLawTitle,
  preferLaw,
  readLawsByTitle,
  readVersionNote,
  shortenCitedTitle,
} from './lawTitles'
import { expandQueryVariants } from './searchQuery'
import { findNamedLaws } from './shortNames'

/** The article that a model cited, by a title that may be shortened. Null when the library has none. */
export function findArticleReference(db: Database, lawTitle: string, articleNumber: number): ArticleReference | null {
  const [cited] = findCitedArticles(db, [{ lawTitle, articleNumber }])
  if (!cited) return null
  const { articleId, displayNumber, isUserModified } = cited
  return { articleId, lawTitle: cited.lawTitle, displayNumber, isUserModified: isUserModified === 1 }
}

/** The articles that a model cited, each once, without what the library lacks. With `isStrict` neither a law that is commonly cited by
 *  its name alone nor what is no law at all, such as 买卖合同, is a part of another's title. */
export function findCitedArticles(db: Database, refs: LawRef[], isStrict = false): CitedArticle[] {
  const named = refs.filter((ref) => isArticleNumber(ref.articleNumber) && shortenCitedTitle(ref.lawTitle))
  if (named.length === 0) return []
  const laws = readLawsByTitle(db, shortenCitedTitle)
  const found = named.flatMap((ref) => findCitedArticle(db, laws, ref, isStrict) ?? [])
  return distinctArticles(found)
}

/** The articles that a law question names. 合同法 is that law or none, and never 劳动合同法; 消法 goes by its full name. */
export function findAskedArticles(db: Database, refs: LawRef[]): CitedArticle[] {
  const found = refs.flatMap((ref) => {
    const named = findNamedArticles(db, ref.lawTitle, [ref.articleNumber])
    return named.length > 0 ? named : findCitedArticles(db, [writeCommonName(ref)], true)
  })
  return distinctArticles(found)
}

/** The articles that a whole query cites, in its order. */
export function findTypedArticles(db: Database, query: string): CitedArticle[] {
  const typed = readTypedCitation(query)
  if (!typed?.lawTitle) return []
  return distinctArticles(findNamedArticles(db, typed.lawTitle, [typed.articleNumber, ...typed.furtherNumbers]))
}

/** Of a name that fits several laws the first one is meant that has the first article. */
function findNamedArticles(db: Database, lawTitle: string, numbers: (number | undefined)[]): CitedArticle[] {
  const named = findNamedLaws(db, lawTitle)
  for (const law of named.length > 0 ? named : findNamedLaws(db, writeCommonName({ lawTitle }).lawTitle)) {
    const places = numbers.map((articleNumber) => ({ lawId: law.id, articleNumber }))
    const articles = readArticlesByNumber(db, places).map((article, index) =>
      law.meantDay ? readFormerArticle(db, { ...law, meantDay: law.meantDay }, numbers[index] ?? 0, article) : article,
    )
    if (articles[0]) {
      return articles.flatMap((article) => (article ? { ...article, lawTitle: law.title, lawStatus: law.status } : []))
    }
  }
  return []
}

/** What the number meant on that day, and below it what has become of it. Where the library lacks the earlier text, the present
 *  one says that it is another. */
function readFormerArticle(
  db: Database,
  { id, meantDay }: { id: string; meantDay: string },
  articleNumber: number,
  present?: NumberedArticle,
): NumberedArticle | undefined {
  const earlier = findEarlierArticle(db, id, articleNumber, meantDay)
  if (!earlier)
    return present && { ...present, displayNumber: `${present.displayNumber}（现行条文，法库缺所引旧文本）` }
  if (earlier.isSame) return present
  const { articleId, presentNumber, presentText, year } = earlier
  const [place, below] = presentNumber
    ? [`，现见${presentNumber}`, `\n\n现行${presentNumber}：\n${presentText}`]
    : ['', '']
  return {
    articleId,
    displayNumber: `${printArticleNumber(articleNumber)}（${year}年文本${place}）`,
    text: earlier.text + below,
    status: 'amended',
    isUserModified: 0,
  }
}

/** Two articles of an earlier text may have become one. */
function distinctArticles(articles: CitedArticle[]): CitedArticle[] {
  return [...new Map(articles.map((article) => [article.articleId + article.displayNumber, article])).values()]
}

/** The laws and articles behind typed references, without those that the library lacks. */
export function resolveLawRefs(db: Database, refs: LawRef[]): ResolvedLawRef[] {
  const laws = readLawsByTitle(db, normalizeLawTitle)
  const found = distinctRefs(refs.slice(0, MAX_LAW_REFS_PER_REQUEST)).flatMap((ref) => {
    const edition = findEdition(laws, ref.lawTitle, ref.citedOn)
    return edition ? [{ ...ref, ...edition, lawId: edition.law.id }] : []
  })
  const articles = readArticlesByNumber(db, found)
  return found.flatMap(({ law, meantDay, isYounger, ...ref }, index): ResolvedLawRef[] => {
    const resolved = { ...ref, resolvedLawTitle: law.title, status: law.status }
    if (ref.articleNumber === undefined) return [resolved]
    const earlier = meantDay ? findEarlierArticle(db, law.id, ref.articleNumber, meantDay) : undefined
    if (earlier && !earlier.isSame) return [resolveEarlier(resolved, ref.articleNumber, earlier)]
    const article = articles[index]
    if (!article) return []
    const { articleId, displayNumber, text, isUserModified } = article
    return [
      {
        ...resolved,
        status: articleStatus(article.status, law.status),
        articleId,
        displayNumber,
        text: clipExcerpt(text, 600),
        isUserModified: isUserModified === 1,
        ...(isYounger && !earlier && { isYounger }),
      },
    ]
  })
}

function resolveEarlier(law: ResolvedLawRef, articleNumber: number, earlier: EarlierArticle): ResolvedLawRef {
  const { articleId, presentNumber, text, year } = earlier
  const displayNumber = `${printArticleNumber(articleNumber)}（${year}年）`
  return { ...law, status: 'amended', articleId, presentNumber, displayNumber, text }
}

function isArticleNumber(value: unknown): value is number {
  return Number.isInteger(value) && (value as number) > 0
}

export type CitedArticle = NumberedArticle & { lawTitle: string; lawStatus: string }

/** A law titled as cited wins over one whose title is a part of the citation, of which the longest says most, and that over
 *  one whose title only contains the cited one. */
function findCitedArticle(db: Database, laws: LawsByTitle, ref: LawRef, isStrict: boolean): CitedArticle | undefined {
  const cited = shortenCitedTitle(ref.lawTitle)
  const isWhole = isStrict && (COMMON_LAW_NAMES.includes(cited) || !isLawName(cited))
  const closeness = (title: string) => (title === cited ? Infinity : cited.includes(title) ? title.length : 0)
  const candidates = [...laws]
    .filter(([title]) => title === cited || (!isWhole && (title.includes(cited) || isNamedIn(cited, title))))
    .sort(([one], [other]) => closeness(other) - closeness(one) || 0)
    .flatMap(([shortTitle, sameTitle]) => sameTitle.map((law) => ({ ...law, shortTitle })))
  const places = candidates.map((law) => ({ lawId: law.id, articleNumber: ref.articleNumber }))
  const articles = readArticlesByNumber(db, places)
  const holders = candidates.flatMap((law, index) => {
    const article = articles[index]
    return article ? [{ ...law, article }] : []
  })
  const sameTitle = holders.filter((law) => law.shortTitle === holders[0]?.shortTitle)
  const law = preferLaw(sameTitle, ref.lawTitle)
  return law && { ...law.article, lawTitle: law.title, lawStatus: law.status }
}

/** 请问劳动合同法 names the law, and 劳动合同法实施条例 and 关于适用劳动合同法的解释 name texts of their own. */
function isNamedIn(cited: string, title: string): boolean {
  return cited.includes(title) && !TEXT_ABOUT_LAW.test(cited.slice(cited.lastIndexOf(title) + title.length))
}
const TEXT_ABOUT_LAW = /(?:解释|办法|细则|条例|批复|若干问题的规定|若干规定)[一二三四五六七八九十]*$/

/** Words before a common name belong to the question: 请问消法 is 消费者权益保护法. Only a version is part of the name. */
function writeCommonName(ref: LawRef): LawRef {
  const title = expandQueryVariants(shortenCitedTitle(ref.lawTitle)).at(-1) ?? ''
  const name = COMMON_LAW_NAMES.filter((one) => title.endsWith(one)).sort((one, other) => other.length - one.length)[0]
  if (!name) return ref
  const version = readVersionNote(ref.lawTitle) || readVersionBefore(title.slice(0, -name.length))
  return { ...ref, lawTitle: name + version }
}

/** With trimmed titles; one that repeats another is left out. */
function distinctRefs(refs: LawRef[]): LawRef[] {
  const distinct = new Map<string, LawRef>()
  for (const ref of refs) {
    const lawTitle = ref.lawTitle.trim()
    const articleNumber = typeof ref.articleNumber === 'number' ? ref.articleNumber : undefined
    const citedOn = typeof ref.citedOn === 'string' ? ref.citedOn : undefined
    const key = `${lawTitle}#${articleNumber ?? ''}#${citedOn ?? ''}`
    if (lawTitle && !distinct.has(key)) distinct.set(key, { lawTitle, articleNumber, ...(citedOn && { citedOn }) })
  }
  return [...distinct.values()]
}

type NumberedArticle = {
  articleId: string
  displayNumber: string
  text: string
  status: string
  isUserModified: 0 | 1
}

/** At the index of each place its article, undefined where the law lacks that number. */
function readArticlesByNumber(
  db: Database,
  places: { lawId: string; articleNumber?: number }[],
): (NumberedArticle | undefined)[] {
  const rows = db
    .prepare<[string], NumberedArticle & { place: number }>(
      `SELECT place.key AS place, articles.id AS articleId, display_number AS displayNumber, text, status,
        is_user_modified AS isUserModified
      FROM json_each(?) AS place CROSS JOIN articles
        ON law_id = place.value ->> 'lawId' AND article_number = place.value ->> 'articleNumber'`,
    )
    .all(JSON.stringify(places))
  const found = new Map(rows.map(({ place, ...article }) => [place, article]))
  return places.map((_, index) => found.get(index))
}
