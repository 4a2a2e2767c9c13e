// Guiding cases and gazette cases as they cross the bridge.

export type CaseArticleLink = { articleId: string; lawTitle: string; displayNumber: string }

export type GuidingCaseSummary = {
  id: string
  number: number
  title: string
  keywords: string[]
  publishedAt: string
}

/** The four text parts have a line feed between their paragraphs. */
export type GuidingCase = {
  id: string
  number: number
  title: string
  keywords: string[]
  publishedAt: string
  issuedLine: string
  gist: string
  facts: string
  result: string
  reasoning: string
  relatedLaws: string[]
  sourceUrl: string
  links: CaseArticleLink[]
}

/** `hasOldNumber`: the law was renewed after the case, and the number may have meant another article. */
type LinkedCase = { articleId: string; caseId: string; title: string; hasOldNumber?: true }

export type GuidingCaseLink = LinkedCase & { number: number }

export type GazetteCaseSummary = {
  id: string
  title: string
  category: string
  issueYear: number
  issueNo: number
  caseNumber: string
  court: string
  docType: string
}

export type GazetteCase = GazetteCaseSummary & { summary: string[]; body: string[]; sourceUrl: string }

export type GazetteCaseLink = LinkedCase

/** The judgment is older than its issue, by months. */
export function gazetteDay(issueYear: number): string {
  return `${issueYear}-01-01`
}
