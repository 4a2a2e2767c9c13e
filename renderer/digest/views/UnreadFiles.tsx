import { CloudOcrOffer } from '../../documents/OcrScanNotice'
import { Actions, toneClass } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { useAction } from '../../ui/useAction'
import { type UnreadFile, useDigest } from '../digestStore'
import { retryUnreadFile, useReading } from '../readDocuments'

/** The files of the last reading that gave no text. A scan can still be read by the model service. */
export function UnreadFiles() {
  const unreadFiles = useDigest((digest) => digest.unreadFiles)
  return unreadFiles.map((file, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: two files may have the same name.
    <Unread key={index} file={file} />
  ))
}

function Unread({ file }: { file: UnreadFile }) {
  const { isBusy } = useReading()
  const [retry] = useAction(() => retryUnreadFile(file), '云端识别没有完成，请再试一次')
  const forget = () =>
    useDigest.setState(({ unreadFiles }) => ({ unreadFiles: unreadFiles.filter((other) => other !== file) }))
  return (
    <div>
      <Actions>
        <p className={toneClass('danger')}>
          《{file.fileName}》提取失败：{file.message}
        </p>
        <Button variant="quiet" isSmall onClick={forget}>
          忽略
        </Button>
      </Actions>
      <CloudOcrOffer suggestion={file.cloudSuggestion} busy={isBusy} onCloudRetry={() => void retry()} />
    </div>
  )
}
