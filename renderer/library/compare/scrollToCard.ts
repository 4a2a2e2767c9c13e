/** A card that stands there needs no movement, and then none would end. */
const AT_THE_TOP_PX = 2

/** Moves the article's card below the head of its column. Cards out of sight have only an estimated height, so the place is
 *  set right once those around it are drawn. */
export function scrollToCard(column: HTMLElement | null, articleId: string): void {
  const cards = [...(column?.querySelectorAll<HTMLElement>('[data-article]') ?? [])]
  const card = cards.find(({ dataset }) => dataset.article === articleId)
  const head = column?.querySelector('header')
  if (!column || !card || !head) return
  const distance = card.getBoundingClientRect().top - head.getBoundingClientRect().bottom
  if (Math.abs(distance) < AT_THE_TOP_PX) return
  column.addEventListener('scrollend', () => card.scrollIntoView({ block: 'start' }), { once: true })
  card.scrollIntoView({ block: 'start', behavior: 'smooth' })
}
