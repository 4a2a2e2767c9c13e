// The palette's search within the law being read: over the articles already here, without asking the main process.

import type { Article } from '../../../shared/library/laws'
import { findArticlesByText, findNamedArticle } from '../../library/articleRefs'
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
