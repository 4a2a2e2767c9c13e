/** Moves the article's card to the top of its column. Cards out of sight have only an estimated height, so the place is
 *  set right once those around it are drawn. */
export function scrollToCard(column: HTMLElement | null, articleId: string): void {
  const card = column?.querySelector(`[data-article="${CSS.escape(articleId)}"]`)
  if (!column || !card) return
  column.addEventListener('scrollend', () => card.scrollIntoView({ block: 'start' }), { once: true })
  card.scrollIntoView({ block: 'start', behavior: 'smooth' })
}
