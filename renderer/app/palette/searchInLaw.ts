// The palette's search within the law being read: over the articles already here, without asking the main process.

import type { Article } from '../../../shared/library/laws'
import { readTypedCitation } from '../../../shared/library/typedCitation'
import { findArticleByRef, findArticlesByText, normalizeArticleRef } from '../../library/articleRefs'
import { snippetAround } from '../../ui/text'
import type { PaletteItem } from './paletteItems'

const MAX_SECTIONS = 8
const MAX_ARTICLES = 60
const SNIPPET_LENGTH = 60

/** The article that the query names, then headings that hold it, then other articles, each group in reading order. */
export function searchInLaw(articles: Article[], query: string): PaletteItem[] {
  if (!query) return []
  const named = findNamedArticle(articles, query)
  const exact = named ? [articleItem(named, named.text.slice(0, SNIPPET_LENGTH))] : []
  const matches = findArticlesByText(articles, query)
    .filter((article) => article !== named)
    .slice(0, MAX_ARTICLES)
    .map((article) => articleItem(article, snippetAround(article.text, findFirst(article.text, query))))
  return [...exact, ...findSections(articles, query), ...matches]
}

const NUMBER = '(?:\\d+|[零〇一二两三四五六七八九十百千]+)'
const NAMED_ARTICLE = new RegExp(`第${NUMBER}条(?:之${NUMBER})?`)

/** A numeral is an article number when it is the whole query, with or without this law's name, or stands in 第…条. */
function findNamedArticle(articles: Article[], query: string): Article | undefined {
  const wanted = normalizeArticleRef(query)
  const typed = readTypedCitation(wanted)
  const isOfThisLaw = typed && articles[0]?.lawTitle.endsWith(typed.lawTitle.replace('中华人民共和国', ''))
  const ref = isOfThisLaw ? typed.numeral : NAMED_ARTICLE.exec(wanted)?.[0]
  return ref ? findArticleByRef(articles, ref) : articles.find((article) => article.displayNumber === wanted)
}

/** Each heading once, leading to its first article. */
function findSections(articles: Article[], query: string): PaletteItem[] {
  const firstArticles = new Map<string, Article>()
  for (const article of articles) {
    for (const heading of article.path) {
      if (heading.includes(query) && !firstArticles.has(heading)) firstArticles.set(heading, article)
    }
  }
  return [...firstArticles].slice(0, MAX_SECTIONS).map(([heading, article]) => ({
    id: `section-${heading}`,
    type: 'action',
    title: heading,
    subtitle: '章节',
    path: `/article/${article.id}`,
  }))
}

/** The query or the first of its words that the text has. */
function findFirst(text: string, query: string): string {
  return [query, ...query.split(/\s+/)].find((words) => text.includes(words)) ?? query
}

function articleItem(article: Article, snippet: string): PaletteItem {
  return { id: article.id, type: 'article', title: article.displayNumber, snippet, status: article.status }
}
