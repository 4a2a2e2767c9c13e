// How documents get onto the digest page. A file that can't be read changes nothing there, and neither does one that was
// read too late.

import { create } from 'zustand'
import type { DocumentTextBatchResult, DocumentTextResult, OcrProgress } from '../../shared/documents/documents'
import { toast } from '../ui/toast'
import { type CaseFile, type DigestDocument, dropDigestTask, type UnreadFile, useDigest } from './digestStore'

/** `isCloud`: the pages go to the model service. */
type Reading = { isBusy: boolean; isCloud: boolean; progress: OcrProgress | null }
export const useReading = create<Reading>(() => ({ isBusy: false, isCloud: false, progress: null }))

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
    files: await Promise.all(
      paths.map(async (path) => {
        const read = await kestrane.extractDocumentTextPath(path)
        const fileName = nameFile(path)
        return read.status === 'canceled' ? { status: 'failed', message: '没有读完', fileName } : { ...read, fileName }
      }),
    ),
  }))
}

/** The same scan once more, by the model service. */
export function retryWithCloudOcr(filePath: string): Promise<void> {
  return readOne(() => kestrane.cloudOcrDocumentPath(filePath), {
    isCloud: true,
    tellSuccess: ({ charCount }) => toast(`云端识别完成，共 ${charCount} 字`, { tone: 'success' }),
  })
}

/** The same for a scan that could not be read on this machine. In a case file it joins the others. */
export async function retryUnreadFile(file: UnreadFile): Promise<void> {
  const { filePath } = file
  if (!filePath) return
  if (!useDigest.getState().files) return retryWithCloudOcr(filePath)
  await runReading(
    () => kestrane.cloudOcrDocumentPath(filePath),
    (result) => {
      const { files, unreadFiles } = useDigest.getState()
      if (result.status === 'failed') toast(result.message, { tone: 'danger' })
      if (result.status !== 'ok' || !files) return
      dropDigestTask()
      useDigest.setState({
        files: [...files, makeCaseFile(result)],
        unreadFiles: unreadFiles.filter((other) => other !== file),
      })
    },
    true,
  )
}

async function readOne(
  read: () => Promise<DocumentTextResult>,
  { isCloud, tellSuccess }: { isCloud?: boolean; tellSuccess?: (document: DigestDocument) => void } = {},
): Promise<void> {
  function accept(result: DocumentTextResult, isLatest: boolean) {
    if (!isLatest) return
    const document = acceptExtractedDocument(result)
    if (document) tellSuccess?.(document)
  }
  await runReading(read, accept, isCloud)
}

/** Null when nothing has changed. */
function acceptExtractedDocument(result: DocumentTextResult): DigestDocument | null {
  if (result.status === 'failed') tellUnread(result)
  if (result.status !== 'ok') return null
  const { status: _, ...document } = result
  dropDigestTask()
  const { filePath } = document
  const isReadAgain = filePath !== undefined && filePath === useDigest.getState().document?.filePath
  // What the last document was says nothing of this one.
  useDigest.setState({ document, files: null, unreadFiles: [], ...(!isReadAgain && { mode: 'judgment' }) })
  return document
}

/** What can still be done about a scan stays on the page. */
function tellUnread({ message, filePath, cloudSuggestion }: Omit<UnreadFile, 'fileName'>): void {
  if (filePath && cloudSuggestion) {
    useDigest.setState({ unreadFiles: [{ fileName: nameFile(filePath), message, filePath, cloudSuggestion }] })
  } else {
    toast(message, { tone: 'danger' })
  }
}

function nameFile(filePath: string): string {
  return filePath.split(/[/\\]/).at(-1) ?? filePath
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
  const unreadFiles: UnreadFile[] = []
  for (const file of read) {
    if (file.status === 'ok') {
      added.push(makeCaseFile(file))
    } else {
      const { status: _, ...unread } = file
      unreadFiles.push(unread)
    }
  }
  if (added.length > 0) {
    dropDigestTask()
    useDigest.setState({ document: null, files: [...(files ?? []), ...added], unreadFiles })
  } else if (document && unreadFiles[0]) {
    tellUnread(unreadFiles[0])
  } else {
    useDigest.setState({ files: files ?? [], unreadFiles })
  }
}

function makeCaseFile({ fileName, text, charCount, ocr }: CaseFile): CaseFile {
  return { fileName, text, charCount, ocr }
}

/** `isLatest`: nothing else was asked for since. */
async function runReading<Result>(
  read: () => Promise<Result>,
  accept: (result: Result, isLatest: boolean) => void,
  isCloud = false,
): Promise<void> {
  lastReading += 1
  const reading = lastReading
  useReading.setState({ isBusy: true, isCloud, progress: null })
  try {
    const result = await read()
    accept(result, reading === lastReading)
  } finally {
    if (reading === lastReading) useReading.setState({ isBusy: false, progress: null })
  }
}
