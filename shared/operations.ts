// All that a page may ask of the main process, and all that the main process tells the pages: one row each.
// The pages' object `kestrane`, the handlers' types and the list of announced channels are computed from these tables.

import type { AppLockResult, AppLockStatus, AppUpdateInfo, Dashboard, FileActionResult, Preferences } from './app/app'
import type {
  GazetteCase,
  GazetteCaseLink,
  GazetteCaseSummary,
  GuidingCase,
  GuidingCaseLink,
  GuidingCaseSummary,
} from './corpus/cases'
import type {
  AnchorInput,
  AnchorUpdate,
  ConfirmedShorthand,
  DeadlineUpdate,
  Folder,
  FolderDetail,
  FolderDir,
  FolderEvent,
  FolderFact,
  FolderFactInput,
  FolderFile,
  FolderInput,
  FolderSubject,
  FolderSubjectInput,
  FolderTargetType,
  IndexedFolderFile,
  UpcomingEvent,
} from './folders/folders'
import type {
  Article,
  ArticleInput,
  ArticleRelation,
  ArticleRelationInput,
  ArticleRelationLists,
  ArticleVersion,
  DeskSummary,
  Law,
  LawDataVersion,
  LawInput,
} from './library/laws'
import type { AiRecord, AiRecordKind, ChecklistItem, DraftTemplateInput, SavedDraftTemplate } from './library/records'
import type { LawRef, ResolvedLawRef, SearchFacets, SearchInput, SearchResult } from './library/search'
import type {
  AttachmentImportResult,
  CaseReference,
  CaseReferenceInput,
  Highlight,
  HighlightInput,
  Note,
  NoteInput,
} from './notes/notes'

/** A `change` makes the other windows reload; a `request` never does, even where it writes. */
export const operations = {
  getAppLockStatus: request<() => AppLockStatus>('applock:status'),
  unlockAppLock: request<(password: string) => boolean>('applock:unlock'),
  setAppLockPassword: request<(currentPassword: string, newPassword: string) => AppLockResult>('applock:setPassword'),
  disableAppLock: request<(password: string) => AppLockResult>('applock:disable'),
  setAppLockIdleMinutes: request<(minutes: number) => AppLockStatus>('applock:setIdle'),
  getPreferences: request<() => Preferences>('prefs:get'),
  setPreferences: request<(input: Partial<Preferences>) => Preferences>('prefs:set'),
  checkAppUpdate: request<() => AppUpdateInfo>('app:checkUpdate'),
  openWindow: request<(route?: string) => void>('window:open'),
  openReferenceWindow: request<(route: string) => void>('window:openReference'),
  writeClipboardText: request<(text: string) => void>('clipboard:writeText'),

  dashboard: request<() => Dashboard>('dashboard'),
  listLaws: request<() => Law[]>('laws:list'),
  deskSummary: request<() => DeskSummary>('laws:desk'),
  archivedDeskLaws: request<() => Law[]>('laws:archivedOnDesk'),
  listLawDataVersions: request<() => LawDataVersion[]>('laws:versions'),
  resolveLawRefs: request<(refs: LawRef[]) => ResolvedLawRef[]>('laws:resolveRefs'),
  createLaw: change<(input: LawInput) => Law>('laws:create'),
  updateLaw: change<(lawId: string, input: LawInput) => Law>('laws:update'),
  deleteLaw: change<(lawId: string) => void>('laws:delete'),
  restoreLaw: change<(lawId: string) => void>('laws:restore'),
  permanentlyDeleteLaw: change<(lawId: string) => void>('laws:permanentDelete'),
  listDeletedLaws: request<() => Law[]>('laws:deleted'),
  listArticles: request<(lawId: string) => Article[]>('articles:list'),
  getArticle: request<(articleId: string) => Article | null>('articles:get'),
  createArticle: change<(input: ArticleInput) => Article>('articles:create'),
  updateArticleText: change<(articleId: string, text: string) => Article>('articles:update'),
  deleteArticle: change<(articleId: string) => void>('articles:delete'),
  listArticleVersions: request<(articleId: string) => ArticleVersion[]>('articles:versions'),
  articleRelations: request<(articleId: string) => ArticleRelationLists>('articleRelations:list'),
  articleRelationsForLaw:
    request<(lawId: string) => Record<string, ArticleRelationLists>>('articleRelations:listForLaw'),
  createArticleRelation: change<(input: ArticleRelationInput) => ArticleRelation>('articleRelations:create'),
  deleteArticleRelation: change<(relationId: string) => void>('articleRelations:delete'),
  toggleArticleFavorite: change<(articleId: string) => boolean>('favorites:toggleArticle'),
  toggleLawFavorite: change<(lawId: string) => boolean>('favorites:toggleLaw'),
  search: request<(input: SearchInput) => SearchResult[]>('search'),
  searchFacets: request<() => SearchFacets>('search:facets'),
  listGuidingCases: request<(keyword?: string) => GuidingCaseSummary[]>('guidingCases:list'),
  getGuidingCase: request<(caseId: string) => GuidingCase | null>('guidingCases:get'),
  guidingCaseLinksForLaw: request<(lawId: string) => GuidingCaseLink[]>('guidingCases:linksForLaw'),
  listGazetteCases: request<(keyword?: string) => GazetteCaseSummary[]>('gazetteCases:list'),
  getGazetteCase: request<(caseId: string) => GazetteCase | null>('gazetteCases:get'),
  gazetteCaseLinksForLaw: request<(lawId: string) => GazetteCaseLink[]>('gazetteCases:linksForLaw'),

  listAiRecords: request<(kind: AiRecordKind, limit?: number) => AiRecord[]>('aiRecords:list'),
  saveAiRecord: request<(kind: AiRecordKind, title: string, payload: unknown) => AiRecord>('aiRecords:save'),
  updateAiRecord: request<(recordId: string, payload: unknown) => void>('aiRecords:update'),
  deleteAiRecord: request<(recordId: string) => void>('aiRecords:delete'),
  clearAiRecords: request<() => number>('aiRecords:clear'),
  listDraftTemplates: request<() => SavedDraftTemplate[]>('draftTemplates:list'),
  saveDraftTemplate: request<(input: DraftTemplateInput) => SavedDraftTemplate>('draftTemplates:save'),
  deleteDraftTemplate: request<(templateId: string) => void>('draftTemplates:delete'),
  addReviewChecklistItem:
    request<(contractType: string, title: string, description: string) => ChecklistItem>('review:addChecklistItem'),
  deleteReviewChecklistItem: request<(itemId: string) => void>('review:deleteChecklistItem'),

  listNotes: request<() => Note[]>('notes:list'),
  listDeletedNotes: request<() => Note[]>('notes:deleted'),
  notesForArticle: request<(articleId: string) => Note[]>('notes:forArticle'),
  createNote: change<(input: NoteInput) => Note>('notes:create'),
  updateNote: change<(noteId: string, input: NoteInput) => Note>('notes:update'),
  deleteNote: change<(noteId: string) => void>('notes:delete'),
  restoreNote: change<(noteId: string) => void>('notes:restore'),
  permanentlyDeleteNote: change<(noteId: string) => void>('notes:permanentDelete'),
  toggleNoteStar: change<(noteId: string) => boolean>('notes:toggleStar'),
  listHighlights: request<() => Highlight[]>('highlights:list'),
  createHighlight: change<(input: HighlightInput) => Highlight>('highlights:create'),
  deleteHighlight: change<(highlightId: string) => void>('highlights:delete'),
  caseReferencesForNote: request<(noteId: string) => CaseReference[]>('caseReferences:forNote'),
  createCaseReference: change<(input: CaseReferenceInput) => CaseReference>('caseReferences:create'),
  updateCaseReference:
    change<(caseReferenceId: string, input: CaseReferenceInput) => CaseReference>('caseReferences:update'),
  deleteCaseReference: change<(caseReferenceId: string) => void>('caseReferences:delete'),
  importNoteImages: request<(filePaths?: string[]) => AttachmentImportResult>('attachments:import'),

  listFolders: request<() => Folder[]>('folders:list'),
  createFolder: change<(input: FolderInput) => Folder>('folders:create'),
  updateFolder: change<(folderId: string, input: FolderInput) => Folder>('folders:update'),
  deleteFolder: change<(folderId: string) => void>('folders:delete'),
  getFolderDetail: request<(folderId: string) => FolderDetail>('folders:detail'),
  addFolderItem: change<(folderId: string, targetType: FolderTargetType, targetId: string) => void>('folders:addItem'),
  removeFolderItem:
    change<(folderId: string, targetType: FolderTargetType, targetId: string) => void>('folders:removeItem'),
  foldersForTarget: request<(targetType: FolderTargetType, targetId: string) => string[]>('folders:forTarget'),
  addFolderSubject: request<(folderId: string, input: FolderSubjectInput) => FolderSubject[]>('folders:addSubject'),
  removeFolderSubject: request<(folderId: string, value: string) => FolderSubject[]>('folders:removeSubject'),
  saveFolderFact: request<(folderId: string, input: FolderFactInput) => FolderFact[]>('folders:saveFact'),
  deleteFolderFact: request<(folderId: string, factId: string) => FolderFact[]>('folders:deleteFact'),
  listFolderEvents: request<(folderId: string) => FolderEvent[]>('folders:events'),
  addFolderAnchor: request<(folderId: string, input: AnchorInput) => FolderEvent[]>('folders:addAnchor'),
  updateFolderAnchor:
    request<(folderId: string, anchorId: string, input: AnchorUpdate) => FolderEvent[]>('folders:updateAnchor'),
  updateFolderDeadline:
    request<(folderId: string, eventId: string, input: DeadlineUpdate) => FolderEvent[]>('folders:updateDeadline'),
  deleteFolderEvent: request<(folderId: string, eventId: string) => FolderEvent[]>('folders:deleteEvent'),
  upcomingDeadlines: request<(withinDays?: number) => UpcomingEvent[]>('folders:upcoming'),
  exportFolderIcs: request<(folderId: string) => FileActionResult>('folders:exportIcs'),
  applyShorthandDraft: request<(folderId: string, draft: ConfirmedShorthand) => FolderDetail>('folders:applyShorthand'),
  bindFolderDir: request<(folderId: string) => FolderDir[] | null>('folders:bindDir'),
  unbindFolderDir: request<(folderId: string, dirPath: string) => FolderDir[]>('folders:unbindDir'),
  rescanFolderDirs: request<(folderId: string) => FolderFile[]>('folders:rescanDirs'),
  markFolderFilesSeen: request<(folderId: string, fileIds: string[]) => FolderFile[]>('folders:markFilesSeen'),
  revealFolderPath: request<(targetPath: string) => void>('folders:revealPath'),
  searchFolderFiles: request<(query: string) => IndexedFolderFile[]>('folders:searchFiles'),
}

/** What the main process pushes. A subscription answers with its undo. */
export const events = {
  onDataChanged: pushed<() => void>('data:changed'),
  onAppLockChanged: pushed<(status: AppLockStatus) => void>('applock:changed'),
  onAppLockSetupHint: pushed<() => void>('applock:setupHint'),
  onWindowNavigate: pushed<(route: string) => void>('window:navigate'),
  onLayoutToggleNotesOnly: pushed<() => void>('layout:toggleNotesOnly'),
  onAppUpdateAvailable: pushed<(update: AppUpdateInfo) => void>('app:updateAvailable'),
}

/** A page's one-way report of the route that it shows. */
export const ROUTE_REPORT_CHANNEL = 'window:route'

type Calls = { [Name in keyof typeof operations]: NonNullable<(typeof operations)[Name]['call']> }
/** What a page's listener of each pushed event receives. */
export type Listeners = { [Name in keyof typeof events]: NonNullable<(typeof events)[Name]['listener']> }
// biome-ignore lint/suspicious/noExplicitAny: `any` is what lets every argument list match.
type Later<Call extends (...args: any[]) => unknown> = (...args: Parameters<Call>) => Promise<ReturnType<Call>>

/** The pages' object `kestrane`. */
export type Bridge = {
  // The clipboard is written without waiting, so that a button answers at once.
  [Name in keyof Calls]: Name extends 'writeClipboardText' ? Calls[Name] : Later<Calls[Name]>
} & {
  [Name in keyof Listeners]: (listener: Listeners[Name]) => () => void
} & {
  reportRoute(route: string): void
  /** The path on disk of a dropped or chosen file; empty for one that is not on the disk. */
  getPathForFile(file: unknown): string
}

/** The main process's side: one handler a row, none missing, none left over. Arguments are what a page really sent. */
export type Handlers = { [Name in keyof Calls]: Calls[Name] | Later<Calls[Name]> }

export type Operation<Call = unknown> = {
  channel: string
  announced: boolean
  /** Only a type, never set. */
  call?: Call
}

function request<Call>(channel: string): Operation<Call> {
  return { channel, announced: false }
}

function change<Call>(channel: string): Operation<Call> {
  return { channel, announced: true }
}

function pushed<Listener>(channel: string): { channel: string; listener?: Listener } {
  return { channel }
}
