// The ports of the assistant's tools, for one run. Each call asks for the database anew, so that none writes into one that a
// restore has replaced, and tells all windows when it has written something.

import fs from 'node:fs'
import path from 'node:path'
import { shell } from 'electron'
import { agentWeekRange } from '../../shared/agent/week'
import { computeDeadlinesByContract } from '../../shared/folders/deadlines'
import { articleStatus } from '../../shared/library/lawStatus'
import { pushEventToAll } from '../base/appWindows'
import { getDatabase } from '../base/database'
import { ocrImage } from '../documents/recognizeImage'
import { exportFolderIcs } from '../folders/calendarExport'
import { listBoundPaths, listIndexedFolderFiles } from '../folders/directories'
import { revealFolderPath } from '../folders/directoryActions'
import { addMissingAnchors, listFolderEvents, listOpenDates } from '../folders/events'
import { listFolderFacts, saveFolderFact } from '../folders/facts'
import { queryFolders } from '../folders/folderRows'
import { listFolderSubjects } from '../folders/subjects'
import { articleExists, requireArticle } from '../library/articleRows'
import { getArticle } from '../library/articles'
import { findArticlesByKeywords, findCasesByKeywords, findNotesByKeywords } from '../library/keywordSearch'
import { getLaw } from '../library/lawRows'
import { createNote } from '../notes/notes'
import { getSkillRegistry } from '../skills/skillRegistry'
import { fillForm, placeForm } from './formPort'
import { findMeantPath } from './meantPath'
import { findDate, keepFounded } from './runTexts'
import type { AgentToolDeps, ReadFolder } from './toolDeps'

/** What a model took from quick notes is as sure. */
const MODEL_CONFIDENCE = 0.8
const IMAGE = /\.(png|jpe?g|webp|bmp|tiff?|heic)$/i

type PortOptions = {
  signal: AbortSignal
  /** What the user wrote and the page handed over. Recognised images are added to it. */
  texts: string[]
}

export function createToolPorts({ signal, texts }: PortOptions): AgentToolDeps {
  const textsOf = (folderId: string | null) => [...texts, folderId ? readFolderTexts(folderId) : ''].join('\n')
  return {
    calculatorSkills: () => getSkillRegistry().enabled(),
    listDeadlines: (folderId, limit) =>
      listOpenDates(getDatabase(), { folderId, limit, monday: agentWeekRange(new Date()).start }),
    searchLaws: (query, limit) => findArticlesByKeywords(getDatabase(), query, limit),
    getArticle: readArticle,
    hasArticle: (articleId) => articleExists(getDatabase(), articleId),
    nameArticle(articleId) {
      const { lawTitle, displayNumber } = requireArticle(getDatabase(), articleId)
      return `《${lawTitle}》${displayNumber}`
    },
    searchCases: (query, limit) => findCasesByKeywords(getDatabase(), query, limit),
    searchNotes: (query, limit) => findNotesByKeywords(getDatabase(), query, limit),
    createNote: (title, content, articleId) =>
      write(() => createNote(getDatabase(), { title, content, tags: [], articleIds: articleId ? [articleId] : [] }).id),
    readFolder,
    saveFolderFact: (folderId, field, value, source) =>
      write(() => {
        const fact = { field, value, source, method: 'llm', confidence: MODEL_CONFIDENCE } as const
        saveFolderFact(getDatabase(), folderId, fact)
      }),
    addFolderEvent: (folderId, anchorType, date, basis) =>
      write(() => addMissingAnchors(getDatabase(), folderId, [{ anchorType, date, basis }])),
    createDeadline: (folderId, keyDates) =>
      write(() => {
        const anchors = keyDates.map(({ type, date, basis }) => ({ anchorType: type, date, basis }))
        addMissingAnchors(getDatabase(), folderId, anchors)
        return computeDeadlinesByContract(keyDates)
      }),
    runSkill(skillId, inputs) {
      const result = getSkillRegistry().run(skillId, inputs)
      if (!result.ok) throw new Error(result.message)
      return result.outputs
    },
    findDate: (date, folderId) => findDate(date, textsOf(folderId)),
    // Rules find the same whatever the form.
    extractFields: (text, _formType, folderId) => keepFounded(text, textsOf(folderId)),
    placeForm: (formType, folderId, values) =>
      placeForm(getDatabase(), { formType, folderId, values, texts: textsOf(folderId) }),
    fillForm: (form, folderId) => fillForm(getDatabase(), form, folderId, signal),
    exportIcs: (folderId) => exportDeadlines(folderId, signal),
    listDir(folderId, limit) {
      const files = listIndexedFolderFiles(getDatabase(), { folderId })
      return { items: files.slice(0, limit), total: files.length }
    },
    findPath: (targetPath, folderId) => findMeantPath(targetPath, listKnownPaths(folderId)),
    openDir: showInFileManager,
    async ocrImage(imagePath, engine) {
      if (!IMAGE.test(imagePath)) throw new Error('只能识别图片文件，请换一张 png 或 jpg')
      const result = await ocrImage(imagePath, engine, signal)
      texts.push(result.text)
      return result
    },
  }
}

/** The window of the run too: the user may look at the very case. */
function write<Result>(change: () => Result): Result {
  const result = change()
  pushEventToAll('onDataChanged')
  return result
}

function readArticle(articleId: string) {
  const db = getDatabase()
  const article = getArticle(db, articleId)
  if (!article) return null
  return { ...article, status: articleStatus(article.status, getLaw(db, article.lawId).status) }
}

/** Only what the tools tell: the whole folder would take forty times as long. */
function readFolder(folderId: string): ReadFolder | null {
  const db = getDatabase()
  const [folder] = queryFolders(db, 'WHERE id = ?', folderId)
  if (!folder) return null
  const events = listFolderEvents(db, folderId)
  const facts = listFolderFacts(db, folderId)
  return { name: folder.name, summary: folder.description, facts, events, eventCount: events.length }
}

function readFolderTexts(folderId: string): string {
  const { summary = '', facts = [], events = [] } = readFolder(folderId) ?? {}
  return [
    summary,
    ...listFolderSubjects(getDatabase(), folderId).map(({ value }) => value),
    ...facts.flatMap(({ value, source }) => [value, source]),
    ...events.flatMap(({ date, basis }) => [date, basis]),
  ].join('\n')
}

async function exportDeadlines(folderId: string, signal: AbortSignal): Promise<{ count: number; path: string }> {
  const open = listFolderEvents(getDatabase(), folderId).filter(
    ({ kind, status }) => kind === 'deadline' && status === 'open',
  )
  const result = await exportFolderIcs(folderId, signal)
  if (result.status === 'canceled') throw new Error('用户没有选保存位置，日程没有导出')
  if (result.status !== 'success') throw new Error(result.message)
  return { count: open.length, path: result.path }
}

function listKnownPaths(folderId: string | null): string[] {
  const db = getDatabase()
  const files = listIndexedFolderFiles(db, { folderId: folderId ?? undefined }).map((file) => file.path)
  return [...new Set([...listBoundPaths(db, folderId), ...files.map((file) => path.dirname(file)), ...files])]
}

/** Opens directories only: macOS would start a program, which there is one too. */
async function showInFileManager(targetPath: string): Promise<void> {
  const isProgram = process.platform === 'darwin' && path.extname(targetPath) !== ''
  const isDirectory = fs.statSync(targetPath, { throwIfNoEntry: false })?.isDirectory()
  if (!isDirectory || isProgram) {
    revealFolderPath(targetPath)
    return
  }
  const problem = await shell.openPath(targetPath)
  if (problem) throw new Error('这个文件夹没有打开，可能已被移动或所在磁盘未连接')
}
