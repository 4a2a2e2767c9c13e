import type { PageNav } from '../store'

const MAX_MATCHES = 200

/** Digits find numbers, the very number first; anything else finds labels. */
export function filterArticles(articles: PageNav['articles'], filter: string): PageNav['articles'] {
  const wanted = filter.trim()
  if (!/^\d+$/.test(wanted)) return articles.filter(({ label }) => label.includes(wanted)).slice(0, MAX_MATCHES)
  const exact = articles.filter(({ num }) => num === Number(wanted))
  const others = articles.filter(({ num }) => num !== Number(wanted) && String(num).startsWith(wanted))
  return [...exact, ...others].slice(0, MAX_MATCHES)
}
