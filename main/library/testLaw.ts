// Laws for tests, written by the corpus write path.

import type { Database } from 'better-sqlite3'
import { numberToChineseNumeral } from '../../shared/base/chineseNumerals'
import type { LawOrigin, ProcessedLaw } from '../../shared/library/laws'
import { upsertLaw } from '../corpus/writeLaw'

/** The outline lists chapters by their title and articles by their number, in reading order; 2001 is 第二条之一. */
export function makeTestLaw(id: string, title: string, outline: (string | number)[]): ProcessedLaw {
  const law: ProcessedLaw = {
    id,
    officialId: '',
    title,
    category: '地方性法规',
    issuingAuthority: '示例市人民代表大会常务委员会',
    promulgationDate: '2024-01-01',
    effectiveDate: '2024-03-01',
    status: 'effective',
    articleCount: outline.filter((entry) => typeof entry === 'number').length,
    sectionCount: outline.filter((entry) => typeof entry === 'string').length,
    sections: [],
    articles: [],
  }
  for (const [index, entry] of outline.entries()) {
    const order = index + 1
    if (typeof entry === 'string') {
      law.sections.push({ id: `${id}-section-${order}`, title: entry, level: 1, path: [], order })
    } else {
      const displayNumber = displayArticleNumber(entry)
      law.articles.push({
        id: `${id}-${String(entry).padStart(4, '0')}`,
        articleNumber: entry,
        displayNumber,
        path: law.sections.slice(-1).map((section) => section.title),
        text: `${title}${displayNumber}的内容。`,
        order,
      })
    }
  }
  return law
}

export function storeTestLaw(db: Database, law: ProcessedLaw, origin: LawOrigin = 'seed'): void {
  db.transaction(() => upsertLaw(db, law, origin))()
}

function displayArticleNumber(number: number): string {
  if (number < 1000) return `第${numberToChineseNumeral(number)}条`
  return `第${numberToChineseNumeral(Math.floor(number / 1000))}条之${numberToChineseNumeral(number % 1000)}`
}
