// The law library's records as they cross the bridge.

/** Only "repealed" and "amended" mean that a law is no longer in force; an unknown status counts as current. */
export type LawStatus = 'effective' | 'pending' | 'amended' | 'repealed'

/** Preinstalled, fetched from the law data channel, or brought in by the user (a file, or made by hand). */
export type LawOrigin = 'seed' | 'cloud' | 'import'

export type Law = {
  id: string
  /** Number of the issuing document; empty when there is none. */
  officialId: string
  title: string
  category: string
  issuingAuthority: string
  promulgationDate: string
  effectiveDate: string
  status: string
  articleCount: number
  sectionCount: number
  updatedAt: string
  /** When its source had this text; empty for a law that the user has made. */
  dataDate: string
  isFavorite: boolean
  isDeleted: boolean
  origin: LawOrigin
  /** Province of a local regulation; empty for national laws. */
  region: string
}

export type LawInput = {
  title: string
  officialId?: string
  category: string
  issuingAuthority: string
  promulgationDate: string
  effectiveDate: string
  status: string
}

export type Article = {
  id: string
  lawId: string
  lawTitle: string
  /** Of the law's present text. */
  lawDate: string
  articleNumber: number
  displayNumber: string
  /** Titles of the enclosing headings, outermost first. */
  path: string[]
  text: string
  status: string
  isUserModified: boolean
  /** Not one that the user has added to an official law. */
  isOfficial: boolean
  isFavorite: boolean
  noteCount: number
  previousId: string | null
  nextId: string | null
}

export type ArticleInput = { lawId: string; articleNumber: number; text: string }

/** A law with all its articles, or one of them. */
export type AttachedTo = { lawId: string; articleId?: undefined } | { articleId: string; lawId?: undefined }

/** `folderItems` are places in cases. */
export type AttachedCounts = { highlights: number; relations: number; folderItems: number; favorites: number }

export type ArticleVersion = { id: string; articleId: string; text: string; effectiveDate: string; createdAt: string }

export type ArticleRelationType =
  'references' | 'explains' | 'conflicts' | 'depends_on' | 'similar' | 'procedure' | 'user_related'

export type ArticleRelation = {
  id: string
  sourceArticleId: string
  targetArticleId: string
  relationType: ArticleRelationType
  sourceType: string
  anchorText: string | null
  anchorStartOffset: number | null
  note: string
  createdAt: string
  updatedAt: string
}

export type ArticleRelationInput = {
  sourceArticleId: string
  targetArticleId: string
  relationType: ArticleRelationType
  anchorText?: string | null
  anchorStartOffset?: number | null
  note?: string
}

/** A relation as one of its two articles sees it; `article` is the one at the other end. */
export type ArticleRelationItem = ArticleRelation & { direction: 'outgoing' | 'incoming'; article: Article }

export type ArticleRelationLists = { outgoing: ArticleRelationItem[]; incoming: ArticleRelationItem[] }

/** One row of the import ledger. */
export type LawDataVersion = {
  id: string
  lawId: string
  lawTitle: string
  sourceHash: string
  importedAt: string
  articleCount: number
  sectionCount: number
  addedArticleCount: number
  updatedArticleCount: number
  missingArticleCount: number
}

export type DeskSummary = {
  lawCount: number
  byRegion: { region: string; count: number; currentCount: number }[]
}

/** The one law shape that every import path writes. */
export type ProcessedLaw = Omit<Law, 'updatedAt' | 'dataDate' | 'isFavorite' | 'isDeleted' | 'origin' | 'region'> & {
  region?: string
  sections: { id: string; title: string; level: number; path: string[]; order: number }[]
  articles: {
    id: string
    articleNumber: number
    displayNumber: string
    path: string[]
    text: string
    order: number
  }[]
}
