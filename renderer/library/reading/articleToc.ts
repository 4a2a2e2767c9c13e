// The table of contents of a law, from the headings above its articles.

import type { Article } from '../../../shared/library/laws'

export type ArticleTocItem =
  /** `article` is the first one under the heading. */
  | { kind: 'heading'; key: string; title: string; level: number; article: Article }
  | { kind: 'article'; key: string; article: Article }

/** A heading is repeated when its section comes back after another one. */
export function buildArticleToc(articles: readonly Article[]): ArticleTocItem[] {
  let before: string[] = []
  return articles.flatMap((article): ArticleTocItem[] => {
    const { id, path } = article
    const differsAt = path.findIndex((title, level) => title !== before[level])
    const firstNew = differsAt === -1 ? path.length : differsAt
    before = path
    const headings = path.map(
      (title, level) => ({ kind: 'heading', key: `${id}-h${level}`, title, level, article }) as const,
    )
    return [...headings.slice(firstNew), { kind: 'article', key: id, article }]
  })
}
