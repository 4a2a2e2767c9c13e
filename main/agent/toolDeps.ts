// The ports through which the assistant's tools reach the rest of the program: they know no other way to data, files or
// models. Every port that fails says why in a sentence for the model.

import type { AnchorType, ContractDeadline, DeadlineAnchor } from '../../shared/folders/deadlineTypes'
import type { FolderEvent, FolderFact, IndexedFolderFile, UpcomingEvent } from '../../shared/folders/folders'
import type { CalculatorOutput } from '../../shared/skills/runCalculator'
import type { SkillListEntry } from '../../shared/skills/skills'
import type { OcrEngine, OcrResult } from '../documents/localRecognition'
import type { Found, FoundArticle, FoundCase, FoundNote, NoteSearchOptions } from '../library/keywordSearch'
import type { RunTexts } from './runTexts'

export type ReadFolder = {
  name: string
  /** Empty when the folder has none. */
  summary: string
  facts: FolderFact[]
  events: FolderEvent[]
  eventCount: number
  /** What tells which kind of case it is, and so which periods hold. */
  matter: string
}

/** A key date as a model proposes it. */
export type KeyDate = DeadlineAnchor & { type: AnchorType; basis: string }

/** A form with the values that may go into it. */
export type PlacedForm = {
  formId: string
  /** The form's own name. */
  formType: string
  /** By label. */
  values: Record<string, string>
  /** What the case and the lawyer's own details put in besides, by label. */
  added: Record<string, string>
  /** The labels of numbers, sums and dates that none of the run's texts holds. They stay out. */
  unfounded: string[]
  /** The same within longer texts, as they are written there. They stay in. */
  doubtful: string[]
  /** What the form's own rules read otherwise in these texts. It stays in. */
  contradicted: string[]
}

export type FilledForm = {
  formType: string
  filled: number
  /** The labels of the empty fields. */
  missing: string[]
  path: string
}

export type AgentToolDeps = {
  now?: () => Date
  /** Read once, for the description of `calc_run`. */
  calculatorSkills?: () => SkillListEntry[]
  /** Open deadlines, however old, and hearings from this week on; of all folders when none is given. The most urgent first;
   *  `rest` tells what the limit leaves out. */
  listDeadlines: (folderId: string | null, limit: number) => Found<UpcomingEvent> & { rest: string }
  searchLaws: (query: string, limit: number) => Found<FoundArticle>
  getArticle: (articleId: string) => { lawTitle: string; displayNumber: string; text: string; status: string } | null
  /** The id of an article that is there. Models also give its name, or leave out a zero. */
  findArticleId: (named: string) => string | undefined
  /** 《title》第N条, of an article that exists. */
  nameArticle: (articleId: string) => string
  searchCases: (query: string, limit: number) => Found<FoundCase>
  readFolder: (folderId: string) => ReadFolder | null
  saveFolderFact: (folderId: string, field: string, value: string, source: string) => void
  addFolderEvent: (folderId: string, type: string, date: string, note: string) => void
  /** Undefined when there is a note with this very text: a model, or the user who retries a task, may send it twice. */
  createNote: (title: string, content: string, articleId: string | null) => string | undefined
  /** Notes of this case and of none, or those of all other cases. */
  searchNotes: (query: string, options: NoteSearchOptions) => Found<FoundNote>
  runSkill: (skillId: string, inputs: Record<string, unknown>) => CalculatorOutput[]
  /** What the run knows without its model. */
  texts: RunTexts
  placeForm: (formType: string, folderId: string | null, values: Record<string, unknown>) => PlacedForm
  fillForm: (form: PlacedForm, folderId: string | null) => Promise<FilledForm>
  /** The deadlines that these key dates have started, as they stand in the folder. */
  listStartedDeadlines: (folderId: string, keyDates: KeyDate[]) => ContractDeadline[]
  /** Stores the key dates with their deadlines, all or none. One that the folder has already only gets what is new of its
   *  basis. */
  createDeadline: (folderId: string, keyDates: KeyDate[]) => ContractDeadline[]
  exportIcs: (folderId: string) => Promise<{ count: number; path: string }>
  listDir: (folderId: string, limit: number) => Found<IndexedFolderFile>
  /** The path on disk that a model means: names in it may have come back in another form. */
  findPath: (targetPath: string, folderId: string | null) => string
  openDir: (targetPath: string) => Promise<void>
  ocrImage: (imagePath: string, engine: OcrEngine) => Promise<OcrResult>
}
