import type { Article } from '../../../shared/library/laws'
import type { SelfLaw } from '../LawRefText'

/** The law's references to its own articles are answered from what the page has. */
export function toSelfLaw(articles: readonly Article[]): SelfLaw {
  const byNumber = new Map(articles.map((article) => [article.articleNumber, article]))
  const title = articles[0]?.lawTitle ?? ''
  return {
    title,
    date: articles[0]?.lawDate,
    findArticle(articleNumber) {
      const article = byNumber.get(articleNumber)
      if (!article) return null
      const { id: articleId, lawId, displayNumber, text, status } = article
      return { lawTitle: title, lawId, resolvedLawTitle: title, status, articleNumber, articleId, displayNumber, text }
    },
  }
}
