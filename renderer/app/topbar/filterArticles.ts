import type { PageNav } from '../../base/store'
import { normalizeArticleRef } from '../../library/articleRefs'

const MAX_MATCHES = 200

/** Digits find numbers that begin with them, the very number first, and 577条 that number alone. Anything else finds labels. */
export function filterArticles(articles: PageNav['articles'], filter: string): PageNav['articles'] {
  const wanted = normalizeArticleRef(filter)
  const [, digits, end] = /^第?(\d+)(条?)$/.exec(wanted) ?? []
  if (!digits) return articles.filter(({ label }) => label.includes(wanted)).slice(0, MAX_MATCHES)
  const exact = articles.filter(({ num }) => num === Number(digits))
  const others = articles.filter(({ num }) => num !== Number(digits) && String(num).startsWith(digits))
  return [...exact, ...(end ? [] : others)].slice(0, MAX_MATCHES)
}
