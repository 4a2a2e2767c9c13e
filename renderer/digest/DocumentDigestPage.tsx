// Documents go in, and their gist comes out: a summary, the evaluation of a judgment, or the timeline of a case.

import { useEffect } from 'react'
import { ModelRequiredRoute } from '../ai/ModelRequiredRoute'
import { FileDropZone } from '../base/FileDropZone'
import { DROP_DOCUMENT_HINT, isDocumentPath } from '../base/fileDrops'
import { PageHeader } from '../ui/PageHeader'
import { PageScroll } from '../ui/PageScroll'
import { archiveRescuedResults, useDigest } from './digestStore'
import { handleDigestDrop, useReading } from './readDocuments'
import { CaseFileView } from './views/CaseFileView'
import { DigestStart } from './views/DigestStart'
import { DocumentView } from './views/DocumentView'
import { RecordView } from './views/RecordView'

export function DocumentDigestPage() {
  return (
    <ModelRequiredRoute feature="文书解读" kind="digest">
      <Digest />
    </ModelRequiredRoute>
  )
}

function Digest() {
  const { openRecord, files, document } = useDigest()
  useEffect(archiveRescuedResults, [])
  useEffect(() => kestrane.onDocumentOcrProgress((progress) => useReading.setState({ progress })), [])
  // Not only from the first word on: the page would move under the reader's eyes.
  const isReading = openRecord || files || document
  return (
    <FileDropZone
      invitation="松开即可读取文书（docx / doc / pdf / pages / md / txt）"
      accepts={isDocumentPath}
      hint={DROP_DOCUMENT_HINT}
      onDrop={(paths) => void handleDigestDrop(paths)}
    >
      <PageScroll width={isReading ? 'reading' : 'workbench'}>
        <PageHeader
          title="文书解读"
          subtitle="提取文书要点、分析判决说理，或把一案多份文书归纳为时间线；只依据原文。"
        />
        {openRecord && <RecordView record={openRecord} />}
        {!openRecord && files && <CaseFileView files={files} />}
        {!openRecord && !files && document && <DocumentView document={document} />}
        {!openRecord && !files && !document && <DigestStart />}
      </PageScroll>
    </FileDropZone>
  )
}
