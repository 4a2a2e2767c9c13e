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

export type GuidingCaseLink = { articleId: string; caseId: string; number: number; title: string }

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

export type GazetteCaseLink = { articleId: string; caseId: string; title: string }
