// How documents get onto the digest page. A file that can't be read changes nothing there, and neither does one that was
// read too late.

import { create } from 'zustand'
import type {
  DocumentTextBatchResult,
  DocumentTextResult,
  FailedText,
  OcrProgress,
} from '../../shared/documents/documents'
import { tellUnread } from '../documents/tellUnread'
import { toast } from '../ui/toast'
import { type CaseFile, type DigestDocument, dropDigestTask, useDigest } from './digestStore'

type Reading = { isBusy: boolean; progress: OcrProgress | null }
export const useReading = create<Reading>(() => ({ isBusy: false, progress: null }))

let lastReading = 0

export function pickDocument(): Promise<void> {
  return readOne(() => kestrane.pickDocumentText())
}

export function pickCaseFiles(): Promise<void> {
  return readSeveral(() => kestrane.pickDocumentTexts())
}

/** The documents among the dropped files. */
export function handleDigestDrop(paths: string[]): Promise<void> {
  const [first = '', ...others] = paths
  if (others.length === 0 && !useDigest.getState().files) return readOne(() => kestrane.extractDocumentTextPath(first))
  return readSeveral(async () => ({
    status: 'ok',
    files: await Promise.all(paths.map(async (path) => nameFile(path, await kestrane.extractDocumentTextPath(path)))),
  }))
}

/** A scan among the case files, by the model service. */
export async function readCaseScan(scanPath: string): Promise<void> {
  await readSeveral(async () => {
    const read = await kestrane.cloudOcrDocumentPath(scanPath)
    return { status: 'ok', files: [nameFile(scanPath, read)] }
  })
}

function nameFile(path: string, read: DocumentTextResult): ReadFiles[number] {
  const fileName = path.split(/[/\\]/).at(-1) ?? path
  return read.status === 'canceled' ? { status: 'failed', message: '没有读完', fileName } : { ...read, fileName }
}

/** The same scan once more, by the model service. */
export function retryWithCloudOcr(filePath: string): Promise<void> {
  return readOne(
    () => kestrane.cloudOcrDocumentPath(filePath),
    ({ charCount }) => toast(`云端识别完成，共 ${charCount} 字`, { tone: 'success' }),
  )
}

async function readOne(
  read: () => Promise<DocumentTextResult>,
  tellSuccess?: (document: DigestDocument) => void,
): Promise<void> {
  await runReading(read, (result, isLatest) => {
    if (!isLatest) return
    if (result.status === 'failed') void offerCloud(result)
    const document = acceptExtractedDocument(result)
    if (document) tellSuccess?.(document)
  })
}

async function offerCloud(unread: FailedText): Promise<void> {
  const scanPath = await tellUnread(unread)
  if (scanPath) await retryWithCloudOcr(scanPath)
}

/** Null when nothing has changed. */
function acceptExtractedDocument(result: DocumentTextResult): DigestDocument | null {
  if (result.status !== 'ok') return null
  const { status: _, ...document } = result
  dropDigestTask()
  useDigest.setState({ document, files: null, unreadFiles: [] })
  return document
}

async function readSeveral(read: () => Promise<DocumentTextBatchResult>): Promise<void> {
  await runReading(read, (result, isLatest) => {
    // More files only add to a case file.
    if (result.status === 'ok' && (isLatest || useDigest.getState().files)) acceptExtractedBundle(result.files)
  })
}

type ReadFiles = Extract<DocumentTextBatchResult, { status: 'ok' }>['files']

function acceptExtractedBundle(read: ReadFiles): void {
  const { files, document } = useDigest.getState()
  const added: CaseFile[] = []
  // Other scans still wait for the model service.
  const unreadFiles = useDigest
    .getState()
    .unreadFiles.filter(({ scanPath }) => scanPath && !read.some(({ filePath }) => filePath === scanPath))
  for (const file of read) {
    if (file.status === 'ok') added.push({ fileName: file.fileName, text: file.text, charCount: file.charCount })
    else unreadFiles.push({ fileName: file.fileName, message: file.message, scanPath: file.filePath })
  }
  if (added.length > 0) {
    dropDigestTask()
    useDigest.setState({ document: null, files: [...(files ?? []), ...added], unreadFiles })
  } else if (document) {
    toast(unreadFiles.at(-1)?.message ?? '', { tone: 'danger' })
  } else {
    useDigest.setState({ files: files ?? [], unreadFiles })
  }
}

/** `isLatest`: nothing else was asked for since. */
async function runReading<Result>(
  read: () => Promise<Result>,
  accept: (result: Result, isLatest: boolean) => void,
): Promise<void> {
  lastReading += 1
  const reading = lastReading
  useReading.setState({ isBusy: true, progress: null })
  try {
    const result = await read()
    accept(result, reading === lastReading)
  } finally {
    if (reading === lastReading) useReading.setState({ isBusy: false, progress: null })
  }
}
