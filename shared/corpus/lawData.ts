// The maker's law data as the pages see it: what the data host has, what of it lies on the desk, and how far a download is.

export type LawUpdate = {
  lawId: string
  title: string
  kind: 'new' | 'changed'
  effectiveDate: string
  articleCount: number
  /** Only province laws have one. */
  region?: string
}

/** A law that can be put on the desk. Texts that the host doesn't give are empty. */
export type CatalogLaw = {
  lawId: string
  title: string
  articleCount: number
  effectiveDate: string
  status: string
  category: string
  sizeBytes: number
  /** The law that has taken its place, when it is known. */
  supersededBy?: string
  supersededByTitle?: string
  /** Only province laws have one. */
  region?: string
  /** The city, prefecture or county that issued it; absent for the province itself. */
  subRegion?: string
}

/** Counts are of the current laws. */
export type RegionSummary = {
  region: string
  lawCount: number
  articleCount: number
  archivedCount: number
  sizeBytes: number
  /** What a download of the whole province takes; absent where there is none. */
  packBytes?: number
}

export type Failed = { status: 'failed'; message: string }

export type LawDataCheckResult =
  | {
      status: 'ok'
      updates: LawUpdate[]
      catalog: CatalogLaw[]
      manifestDate: string
      totalLaws: number
      archivedLaws: number
      localLaws: number
      regions: RegionSummary[]
    }
  | Failed

/** Of one pull, after each of its laws. */
export type LawUpdateProgress = { done: number; total: number; title: string }

/** `failedTitles` are of laws that were not fetched, not whole or not written. `refusal` says why the library takes no more. */
export type LawUpdateResult = { importedCount: number; failedTitles: string[]; canceled: boolean; refusal?: string }
export type LawDataApplyResult = ({ status: 'ok' } & LawUpdateResult) | Failed

export type RegionCatalogResult = { status: 'ok'; region: string; catalog: CatalogLaw[] } | Failed

export type RegionTitleEntry = { lawId: string; title: string; status: string; region: string; articleCount: number }
export type RegionTitlesResult = { status: 'ok'; laws: RegionTitleEntry[] } | Failed

/** Bytes count the download, `done` and `total` the laws that are being stored. */
export type RegionPackProgress = {
  region: string
  phase: 'download' | 'import'
  receivedBytes: number
  totalBytes: number
  done: number
  total: number
}

/** `trashedCount` tells how many others lie in the trash and have stayed there. */
export type RegionPackResult =
  | { status: 'ok'; region: string; importedCount: number; trashedCount?: number }
  | { status: 'canceled'; region: string }
  | Failed
