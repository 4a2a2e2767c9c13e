// Laws whose text or status in the library is known to be incomplete, with the notice shown on them. An entry needs
// evidence, and goes once an update of the corpus has closed the gap.

export type CorpusGap = {
  lawId: string
  title: string
  kind: 'repealed-upstream' | 'superseded' | 'successor-missing'
  /** The status that the library gave the law when the gap was recorded. */
  libraryStatus: string
  /** The law whose text lacks. The user may have brought it in himself. */
  successor?: string
  /** Only for a gap that a new version of the same law will close. */
  libraryPromulgation?: string
  notice: string
  /** How the gap was found, for whoever keeps this list. */
  evidence: string
  recordedAt: string
}

export const CORPUS_GAPS: readonly CorpusGap[] = [
  {
    lawId: 'xzfg-d34e23ff9d',
    title: '工商行政管理所条例',
    kind: 'successor-missing',
    libraryStatus: 'repealed',
    successor: '市场监督管理所条例',
    notice: '这部条例已废止；取代它的《市场监督管理所条例》（2026-11-01 施行）还没收进法律库',
    evidence:
      'Compared on 2026-11-19: the regulation is listed as repealed, its successor as in force since 2026-11-01. Neither source served the text of the successor.',
    recordedAt: '2026-11-19',
  },
]

const UNCONFIRMED_STATUS = '官方来源暂时取不到新文本，这部法规的效力状态还没核准，引用前请对照官方版本。'

const TAIL_BY_KIND: Record<CorpusGap['kind'], string> = {
  'repealed-upstream': UNCONFIRMED_STATUS,
  superseded: UNCONFIRMED_STATUS,
  'successor-missing': '新规的正文两边来源都暂时取不到，法律库里现在找不到现行规定，引用前请对照官方版本。',
}

export function corpusGapFor(lawId: string): CorpusGap | undefined {
  return CORPUS_GAPS.find((gap) => gap.lawId === lawId)
}

export function corpusGapText(gap: CorpusGap): string {
  return `${gap.notice}（截至 ${gap.recordedAt} 的比对）。${TAIL_BY_KIND[gap.kind]}`
}

type KnownLaw = { id: string; title: string; status: string; promulgationDate: string }

/** Whether the library has moved past the gap. Once it does so by itself, the entry can go. */
export function isGapClosed(gap: CorpusGap, laws: readonly KnownLaw[]): boolean {
  // A file's name often adds a year.
  if (laws.some(({ title }) => title.replace(/（[^）]*）$/, '') === gap.successor)) return true
  const law = laws.find(({ id }) => id === gap.lawId)
  if (!law) return false
  if (law.status !== gap.libraryStatus) return true
  return gap.libraryPromulgation !== undefined && law.promulgationDate !== gap.libraryPromulgation
}
