import { Copy, Trash2, X } from 'lucide-react'
import type { AiRecord } from '../../../shared/ai/records'
import { asRecord } from '../../../shared/base/asRecord'
import { type DigestTask, digestRecordTask } from '../../../shared/digest/digestPrompts'
import { deleteAiRecord } from '../../ai/deleteAiRecord'
import { useAppStore } from '../../base/store'
import { MarkdownWithLawRefs } from '../../library/LawRefText'
import { Hint } from '../../ui/arrangement'
import { IconButton } from '../../ui/Button'
import { Chip, Chips } from '../../ui/Chips'
import { copyText } from '../../ui/copyText'
import { formatLocalTime } from '../../ui/localTime'
import { Sheet } from '../../ui/Sheet'
import { useAction } from '../../ui/useAction'
import { WorkBar } from '../../ui/WorkBar'
import { useDigest } from '../digestStore'
import { DIGEST_DISCLAIMERS } from './DigestResults'
import styles from './views.module.css'

const DIGEST_HISTORY_LABELS: Record<DigestTask, string> = {
  summary: '历史摘要',
  analysis: '历史分析',
  bundle: '历史卷宗归纳',
}

/** A result from the archive, to read. */
export function RecordView({ record }: { record: AiRecord }) {
  const { title, createdAt, payload } = record
  const task = digestRecordTask(payload)
  const { text, fileNames } = asRecord(payload)
  const shown = typeof text === 'string' ? text : ''
  const names = task === 'bundle' && Array.isArray(fileNames) ? fileNames.map(String) : []
  const close = () => useDigest.setState({ openRecord: null })
  const [deleteDigestRecord] = useAction(async () => {
    await deleteAiRecord(record, useAppStore.getState().markDataChanged)
    close()
  }, '记录没有删除，请再试一次')
  return (
    <>
      <WorkBar title={title} status={`${formatLocalTime(createdAt)} · ${DIGEST_HISTORY_LABELS[task]}`}>
        <IconButton icon={<Copy />} label="复制" onClick={() => void copyText(shown, '已复制')} />
        <IconButton icon={<Trash2 />} label="删除" onClick={() => void deleteDigestRecord()} />
        <IconButton icon={<X />} label="关闭" onClick={close} />
      </WorkBar>
      <Sheet hasText className={styles.sheet}>
        {names.length > 0 && (
          <Chips label="卷宗文件">
            {names.map((name, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two files may have the same name.
              <Chip key={index} label={name} />
            ))}
          </Chips>
        )}
        <MarkdownWithLawRefs text={shown} isLarge isBlue writtenOn={createdAt} />
        <Hint>{DIGEST_DISCLAIMERS[task]}</Hint>
      </Sheet>
    </>
  )
}
