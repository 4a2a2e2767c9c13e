// The ports of the assistant's tools, for one run. Each call asks for the database anew, so that none writes into one that a
// restore has replaced, and tells all windows when it has written something.

import fs from 'node:fs'
import path from 'node:path'
import { shell } from 'electron'
import { agentWeekRange } from '../../shared/agent/week'
import { stripMarkdown } from '../../shared/base/markdown'
import { ALL_RULES, computeDeadlinesByContract, lawReferenceText } from '../../shared/folders/deadlines'
import type { ContractDeadline } from '../../shared/folders/deadlineTypes'
import { describeRest, isOpen, pickUrgent } from '../../shared/folders/dueState'
import { articleStatus } from '../../shared/library/lawStatus'
import { noteForModel } from '../../shared/notes/noteForModel'
import { citeSkillLawRef } from '../../shared/skills/skillLawRefs'
import { pushEventToAll } from '../base/appWindows'
import { getDatabase } from '../base/database'
import { ocrImage } from '../documents/recognizeImage'
import { exportFolderIcs } from '../folders/calendarExport'
import { listBoundPaths, listIndexedFolderFiles } from '../folders/directories'
import { revealFolderPath } from '../folders/directoryActions'
import { upcomingDeadlines } from '../folders/dueDates'
import { addMissingAnchors, listFolderEvents, listStartedDeadlines } from '../folders/events'
import { listFolderFacts, saveFolderFact } from '../folders/facts'
import { queryFolders } from '../folders/folderRows'
import { getFolderDetail } from '../folders/folders'
import { readMatter } from '../folders/startedDeadlines'
import { articleExists, requireArticle } from '../library/articleRows'
import { getArticle } from '../library/articles'
import { findTypedArticles } from '../library/citedArticles'
import { findArticles, findCasesByKeywords, findNotesByKeywords } from '../library/keywordSearch'
import { getLaw } from '../library/lawRows'
import { createNoteOnce } from '../notes/notes'
import { builtinSkillPackages } from '../skills/builtinSkillPackages'
import { getSkillRegistry } from '../skills/skillRegistry'
import { fillForm, placeForm } from './formPort'
import { placeInCase, toAnchorInput } from './keyDates'
import { findMeantPath } from './meantPath'
import type { RunTexts } from './runTexts'
import type { AgentToolDeps, KeyDate, ReadFolder } from './toolDeps'

/** What a model took from quick notes is as sure. */
const MODEL_CONFIDENCE = 0.8
const IMAGE = /\.(png|jpe?g|webp|bmp|tiff?|heic)$/i

type PortOptions = {
  signal: AbortSignal
  /** Recognised images are added to them. */
  texts: RunTexts
}

export function createToolPorts({ signal, texts }: PortOptions): AgentToolDeps {
  texts.addResult(listOwnCitations())
  return {
    texts,
    calculatorSkills: () => getSkillRegistry().enabled(),
    listDeadlines(folderId, limit) {
      const open = upcomingDeadlines(getDatabase(), { folderId, hearingsSince: agentWeekRange(new Date()).start })
      const items = pickUrgent(open, limit)
      return { items, total: open.length, rest: describeRest(open, items) }
    },
    searchLaws: (query, limit) => findArticles(getDatabase(), query, limit),
    getArticle: readArticle,
    findArticleId,
    nameArticle(articleId) {
      const { lawTitle, displayNumber } = requireArticle(getDatabase(), articleId)
      return `《${lawTitle}》${displayNumber}`
    },
    searchCases: (query, limit) => findCasesByKeywords(getDatabase(), query, limit),
    searchNotes: (query, options) => findNotesByKeywords(getDatabase(), query, options),
    createNote: (title, content, articleId) =>
      write(
        () => createNoteOnce(getDatabase(), { title, content, tags: [], articleIds: articleId ? [articleId] : [] })?.id,
      ),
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
        const anchors = keyDates.map(toAnchorInput)
        addMissingAnchors(getDatabase(), folderId, anchors)
        return listStarted(folderId, keyDates)
      }),
    listStartedDeadlines: listStarted,
    runSkill(skillId, inputs) {
      const result = getSkillRegistry().run(skillId, inputs)
      if (!result.ok) throw new Error(result.message)
      return result.outputs
    },
    placeForm: (formType, folderId, values) => placeForm(getDatabase(), { formType, folderId, values, texts }),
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
      texts.add(result.text)
      return result
    },
  }
}

/** The articles on which the program's own calculators and deadlines rest: a note may cite them unread. */
function listOwnCitations(): string {
  const refs = builtinSkillPackages().flatMap(({ lawRefs }) => lawRefs.map((ref) => citeSkillLawRef(ref)))
  const rules = ALL_RULES.map(({ lawRef, lawQuote }) => `${lawReferenceText(lawRef)}：${lawQuote}`)
  return [...refs, ...rules].join('\n')
}

/** The window of the run too: the user may look at the very case. */
function write<Result>(change: () => Result): Result {
  const result = change()
  pushEventToAll('onDataChanged')
  return result
}

function findArticleId(named: string): string | undefined {
  const db = getDatabase()
  const id = named.trim()
  const numbered = id.replace(/(?<=-)\d{1,3}$/, (number) => number.padStart(4, '0'))
  const known = [id, numbered].find((candidate) => articleExists(db, candidate))
  if (known) return known
  const [cited, ...others] = findTypedArticles(db, named)
  return others.length === 0 ? cited?.articleId : undefined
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
  const matter = readMatter(db, folderId)
  return { name: folder.name, summary: folder.description, facts, events, eventCount: events.length, matter }
}

/** All that the case says, for the texts of a run. A deadline is no day on which anything happened. */
export function readFolderTexts(folderId: string): string[] {
  const { folder, subjects, facts, events, notes } = getFolderDetail(getDatabase(), folderId)
  const keyDates = events.filter(({ kind }) => kind === 'anchor')
  return [
    folder.name,
    folder.description,
    ...subjects.map(({ value }) => value),
    // What a model has said proves nothing.
    ...facts.flatMap(({ field, value, source, method }) => (method === 'llm' ? [] : `${field}：${value}，${source}`)),
    ...keyDates.map(({ date, title, basis, interruptions }) => `${date} ${title}，${basis}，${interruptions}`),
    ...notes.map(({ title, content }) => `${title}\n${stripMarkdown(noteForModel(content))}`),
  ]
}

/** The dates are those of the folder, where the lawyer may have moved or deleted a deadline. */
function listStarted(folderId: string, keyDates: KeyDate[]): ContractDeadline[] {
  const folder = readFolder(folderId)
  return keyDates.flatMap((keyDate) => {
    const { type: anchorType, date } = keyDate
    const stored = listStartedDeadlines(getDatabase(), folderId, { anchorType, date })
    return computeDeadlinesByContract([placeInCase(folder, keyDate)]).flatMap((deadline) => {
      const found = stored.find(({ rule }) => deadline.rule.endsWith(`（${rule}）`))
      return found ? { ...deadline, due: found.date } : []
    })
  })
}

async function exportDeadlines(folderId: string, signal: AbortSignal): Promise<{ count: number; path: string }> {
  const exported = listFolderEvents(getDatabase(), folderId).filter(isOpen)
  const result = await exportFolderIcs(folderId, signal)
  if (result.status === 'canceled') throw new Error('用户没有选保存位置，日程没有导出')
  if (result.status !== 'success') throw new Error(result.message)
  return { count: exported.length, path: result.path }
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
