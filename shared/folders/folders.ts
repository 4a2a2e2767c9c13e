// Case folders as they cross the bridge: parties, facts, key dates with their deadlines, and bound directories.
// Dates are texts "YYYY-MM-DD".

import type { Article } from '../library/laws'
import type { Note } from '../notes/notes'
import type { Confidence } from './deadlineTypes'

export type Folder = {
  id: string
  name: string
  description: string
  articleCount: number
  noteCount: number
  factCount: number
  /** Key dates and deadlines. */
  dateCount: number
  /** In the bound directories. */
  fileCount: number
  createdAt: string
  updatedAt: string
}
export type FolderInput = { name: string; description?: string }
export type FolderTargetType = 'article' | 'note'

export type SubjectKind = 'person' | 'company'
export type FolderSubject = { value: string; kind: SubjectKind; role: string; createdAt?: string }
export type KnownName = Pick<FolderSubject, 'value' | 'kind'>
/** `createdAt` brings a party back to its place, after which companies are lettered and forms filled. */
export type FolderSubjectInput = { value: string; kind?: SubjectKind; role?: string; createdAt?: string }

export type FactMethod = 'rule' | 'llm' | 'manual'
export type FolderFact = {
  id: string
  field: string
  value: string
  source: string
  method: FactMethod
  confidence: number
  createdAt: string
  updatedAt: string
}
export type FolderFactInput = {
  field: string
  value: string
  source?: string
  method?: FactMethod
  confidence?: number
  /** Brings a fact back to its place: of two case numbers a form takes the first. */
  createdAt?: string
}

/** A key date ("anchor") or a deadline computed from one. */
export type FolderEvent = {
  id: string
  kind: 'anchor' | 'deadline'
  /** The key date that a deadline is computed from; empty for key dates. */
  anchorId: string
  anchorType: string
  date: string
  title: string
  basis: string
  /** Of a deadline its rule, of a key date the exception that the lawyer chose for it. */
  rule: string
  lawRef: string
  lawArticleId: string
  /** The article's own words, which name the exceptions too. Empty for key dates. */
  lawQuote: string
  /** Empty for key dates. */
  confidence: Confidence | ''
  /** Of a key date when and by what its limitation period started anew; else empty. */
  interruptions: string
  explain: string[]
  remindAt: string[]
  status: 'open' | 'done'
  isUserEdited: boolean
  /** Of a deadline the day of its key date; empty for key dates. */
  startDate: string
  /** Its last day is named by a paper or by the parties: it doesn't run on past days off. */
  isNamedDay: boolean
  /** What to say where a later act may have taken the place of an open deadline; else empty. */
  overtaken: string
  /** Whole days from today to `date`; negative when past. */
  daysLeft: number
}
/** An event in a list that spans folders. */
export type UpcomingEvent = FolderEvent & { folderId: string; folderName: string }

/** `kind` is the exception under which the key date falls, where the lawyer has said so. */
export type AnchorUpdate = { date: string; basis?: string; kind?: string; interruptions?: string }
export type AnchorInput = AnchorUpdate & { anchorType: string; title?: string }
export type DeadlineUpdate = { date?: string; status?: 'open' | 'done' }
/** The part of a quick-note draft that the user confirmed. */
export type ConfirmedShorthand = {
  facts?: FolderFactInput[]
  anchors?: AnchorInput[]
  /** The quick notes themselves: they tell more than what was taken from them, and become a note of the case. */
  record?: { title: string; text: string }
}

/** A folder that a search has found, and those of its parties and facts that hold the words. */
export type FoundFolder = Folder & { matches: string[] }

export type FolderDir = {
  path: string
  watch: boolean
  createdAt: string
  exists: boolean
  /** At the last scan. */
  fileCount: number
  /** Folders in it that the scan has left out: behind too many files, or closed to the user. */
  unreadFolders: number
}
export type FolderFile = {
  id: string
  path: string
  name: string
  ext: string
  byteSize: number
  modifiedAt: string
  isNew: boolean
}
/** How many files a new scan has found that the folder didn't know, the directories that aren't there, and how many folders
 *  in the others it has left out. */
export type RescanResult = { added: number; missingPaths: string[]; unreadFolders: number }
/** Of one folder, the most recently modified. */
export const MAX_FOUND_FILES = 200
/** A file in a list that spans folders. */
export type IndexedFolderFile = FolderFile & { folderId: string; folderName: string }

export type FolderDetail = {
  folder: Folder
  /** Its name, its numbers and its cause: they tell which periods hold. */
  matter: string
  articles: Article[]
  notes: Note[]
  subjects: FolderSubject[]
  subjectSuggestions: FolderSubject[]
  facts: FolderFact[]
  events: FolderEvent[]
  dirs: FolderDir[]
  /** The latest of them. */
  newFiles: FolderFile[]
  newFileCount: number
}
