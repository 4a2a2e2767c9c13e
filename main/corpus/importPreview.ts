// Reads a law from a document or from a migration file, for the user to look at before anything is stored.

import path from 'node:path'
import type { Database } from 'better-sqlite3'
import { localDateString } from '../../shared/base/dates'
import { compareEditions, findOtherKind, isPending, mayReplace, type Standing } from '../../shared/corpus/lawEdition'
import type { ImportedLawMeta, LawImportPreview } from '../../shared/corpus/lawImport'
import { findArchivedStatus, inferLawCategory, nameEdition, splitVersion } from '../../shared/corpus/lawPreamble'
import { parseLawParagraphs } from '../../shared/corpus/parseLaw'
import { extractDocument } from '../documents/extractDocument'
import { cleanLawTitle } from '../library/lawTitles'
import { isProtectedLaw } from '../library/officialText'
import { isRepealed } from '../library/repeals'
import { identifyArticles, keepStoredTexts } from './importedArticles'
import { readLawFile } from './lawFile'
import { findStoredLaw, type StoredLaw } from './storedEditions'
import { calculateLawDiff } from './writeLaw'

/** Every failure is a sentence for the user. */
export async function buildLawImportPreview(db: Database, filePath: string): Promise<LawImportPreview> {
  const fileName = path.basename(filePath)
  const extension = path.extname(filePath)
  const fileTitle = path
    .basename(filePath, extension)
    .replace(/[_\s]+/g, ' ')
    .trim()
  const law =
    extension.toLowerCase() === '.json' ? readLawFile(filePath, fileTitle) : await readLawDocument(filePath, fileTitle)
  return { filePath, fileName, ...law, ...compareWithLibrary(db, law) }
}

type ReadLaw = Pick<LawImportPreview, 'format' | 'meta' | 'sections' | 'articles' | 'warnings'>

async function readLawDocument(filePath: string, fileTitle: string): Promise<ReadLaw> {
  const { format, paragraphs } = await extractDocument(filePath, { keepBreaks: true })
  const law = parseLawParagraphs(paragraphs, { isPdf: format === 'pdf' })
  const { titleGuess, preamble, metadata, sections, articles, warnings } = law
  const name = chooseTitle(fileTitle, titleGuess)
  const head = `${fileTitle}\n${preamble}`
  const kind = findOtherKind(head, articles)
  const title = kind && !name.includes(kind) ? `${name}（${kind}）` : name
  const { version } = splitVersion(fileTitle).version ? splitVersion(fileTitle) : splitVersion(titleGuess)
  const meta = {
    title,
    ...metadata,
    promulgationDate: metadata.promulgationDate || version,
    category: inferLawCategory(title),
    // A text on its way to a law, or about one, never holds.
    ...(kind ? { status: 'pending', effectiveDate: '' } : { status: findArchivedStatus(head) ?? 'effective' }),
  }
  return { format, meta, sections, articles, warnings }
}

/** The user has named the file after the law, perhaps by its short name or with a date added: then the document's own title
 *  is meant, by which the library knows the law. Any other word makes it another text. A name that the system gave says
 *  nothing. */
function chooseTitle(fileTitle: string, heading: string): string {
  const title = cleanLawTitle(splitVersion(heading).title)
  const shorten = (name: string) => name.replaceAll(/中华人民共和国|[《》\s]/g, '')
  const [shortFileTitle, shortTitle] = [shorten(fileTitle), shorten(title)]
  const isOwnTitle =
    shortFileTitle.includes(shortTitle) &&
    VERSION.test(shortFileTitle.replace(shortTitle, '')) &&
    fileTitle !== `中华人民共和国${title}`
  const isNamed = /[一-龥]/.test(fileTitle) && !NAME_OF_SYSTEM.test(fileTitle)
  return isNamed && !(title && isOwnTitle) ? cleanLawTitle(splitVersion(fileTitle).title) : title || fileTitle
}

/** （2023年修正）, 20200528, 2018年修订版, （最新全文）, - 副本. */
const VERSION = /^(?:[\d\s年月日()（）[\]【】._-]|修正|修订|现行|最新|全文|副本|拷贝|版)*$/
/** 新建文本文档, 新建 Microsoft Word 文档, 未命名, 文档1. */
const NAME_OF_SYSTEM = /^(?:新建.*文档|未命名|无标题|文档)[\s\d()（）]*$/

type Comparison = Pick<LawImportPreview, 'existingLawId' | 'existingDiff' | 'beside' | 'meta'>

/** Only the law's newer text takes its place by itself. Any other stands beside it, under a name of its own. */
function compareWithLibrary(db: Database, { meta, articles }: ReadLaw): Comparison {
  const today = localDateString(Date.now())
  const stored = findStoredLaw(db, meta.title)
  if (!stored) return { existingLawId: null, existingDiff: null, beside: null, meta: judgeAlone(db, meta, today) }
  const standing = compareEditions({ ...meta, articles }, stored, today)
  const beside = standBeside(stored, meta, standing)
  const asUpdate = compareTexts(db, stored, meta, articles)
  const isSame = isUnchanged(asUpdate) && standing !== 'earlier'
  if (isSame || standing === 'newer') return { ...asUpdate, beside: { ...beside, reason: '' } }
  const ownMeta = { ...meta, title: beside.title, status: beside.status }
  // The same file may have come before.
  const copy = findStoredLaw(db, beside.title)
  const asCopy = copy?.title === beside.title ? compareTexts(db, copy, ownMeta, articles) : null
  if (asCopy && isUnchanged(asCopy)) return { ...asCopy, beside: null }
  if (!isProtectedLaw(db, stored.id) || mayReplace(standing)) return { ...asUpdate, beside }
  return { existingLawId: null, existingDiff: null, beside, meta: ownMeta }
}

function compareTexts(db: Database, stored: StoredLaw, meta: ImportedLawMeta, articles: ReadLaw['articles']) {
  const { hadArticles: _, ...existingDiff } = calculateLawDiff(db, {
    id: stored.id,
    articles: keepStoredTexts(db, stored.id, identifyArticles(stored.id, articles)),
  })
  // What a document's title says of its category is less than what the library knows. A text that is here already holds as
  // much as before.
  const status = isUnchanged({ existingDiff }) ? stored.status : meta.status
  const ownMeta = { ...meta, title: stored.title, category: stored.category || meta.category, status }
  return { existingLawId: stored.id, existingDiff, meta: ownMeta }
}

function isUnchanged({ existingDiff }: Pick<Comparison, 'existingDiff'>): boolean {
  return Object.values(existingDiff ?? {}).every((count) => count === 0)
}

function judgeAlone(db: Database, meta: ImportedLawMeta, today: string): ImportedLawMeta {
  if (meta.status !== 'effective') return meta
  if (isPending(meta, today)) return { ...meta, status: 'pending' }
  return isRepealed(db, meta.title, meta.promulgationDate) ? { ...meta, status: 'repealed' } : meta
}

function standBeside(
  stored: StoredLaw,
  { promulgationDate, effectiveDate }: ImportedLawMeta,
  standing: Standing,
): NonNullable<Comparison['beside']> {
  const { status, reason } = STANDINGS[standing]
  const title = nameEdition(stored.title, promulgationDate || (standing === 'undated' ? '' : effectiveDate))
  return { title, status, reason: reason.replace('{stored}', stored.promulgationDate).replace('{day}', effectiveDate) }
}

const STANDINGS: Record<Standing, { status: string; reason: string }> = {
  newer: { status: 'effective', reason: '' },
  earlier: { status: 'amended', reason: '这份文本早于库中 {stored} 公布的文本，会作为旧文本另存，现行文本不变。' },
  same: { status: 'amended', reason: '库中已有同一版文本，文字与这份不同。这份会另存，库中的文本不变。' },
  undated: { status: 'amended', reason: '缺少公布日期，看不出这份文本是否比库中的新。它会另存，库中的文本不变。' },
  pending: { status: 'pending', reason: '这份文本自 {day} 起施行，在那之前会另存，现行文本不变。' },
  'unclear start': { status: 'pending', reason: '这是较新的文本，但没有写明是否已经施行。已施行的，请选择更新。' },
  'several laws': {
    status: 'amended',
    reason: '有条号出现不止一次，文件里可能不止一部法规。它会另存，库中的文本不变。',
  },
  excerpt: { status: 'amended', reason: '这份文本条号不全，像是节选。它会另存，库中的文本不变。' },
}
