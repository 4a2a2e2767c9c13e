// Which law replaces a repealed one. The answer is read from the repeal clause of the newer law, never guessed.

import type { ProcessedLaw } from '../library/laws'

/** Where a law lists what it repeals. Kept by hand; `note` is for whoever keeps it. */
export const REPEAL_CLAUSES = [
  {
    lawTitle: '中华人民共和国生态环境法典',
    articleNumber: 1242,
    note: 'In the supplementary provisions: gives the date from which the code applies and repeals ten earlier laws.',
  },
]

/** `basis` cites the clause as shown to the user. */
export type SuccessionEntry = { supersededBy: string; supersededByTitle: string; basis: string }

/** The titles in the sentences that repeal something, each once. */
export function parseRepealedTitles(text: string): string[] {
  const repealing = text.split(/[。；]/).filter((sentence) => sentence.includes('废止'))
  const titles = repealing.flatMap((sentence) =>
    [...sentence.matchAll(/《([^》]*)》/g)].map(([, title = '']) => title.trim()),
  )
  return [...new Set(titles.filter((title) => title !== ''))]
}

/** By the id of the repealed law, within the laws given. Throws when a law no longer has its repeal clause where the
 *  table says. */
export function buildSuccessionMap(laws: readonly ProcessedLaw[]): Map<string, SuccessionEntry> {
  const lawsByTitle = new Map(laws.map((law) => [law.title, law]))
  const successions = new Map<string, SuccessionEntry>()
  for (const { lawTitle, articleNumber } of REPEAL_CLAUSES) {
    const successor = lawsByTitle.get(lawTitle)
    if (!successor) continue
    const clause = successor.articles.find((article) => article.articleNumber === articleNumber)
    if (!clause) throw new Error(`${lawTitle}没有第${articleNumber}条，废止清单口径已失效`)
    const repealedTitles = parseRepealedTitles(clause.text)
    if (repealedTitles.length === 0) throw new Error(`${lawTitle}第${articleNumber}条没解析出废止名单，先核对正文`)
    const basis = `《${lawTitle}》${clause.displayNumber}`
    for (const title of repealedTitles) {
      const repealed = lawsByTitle.get(title)
      if (repealed) successions.set(repealed.id, { supersededBy: successor.id, supersededByTitle: lawTitle, basis })
    }
  }
  return successions
}
