import { Copy, NotebookPen } from 'lucide-react'
import { MarkdownWithLawRefs } from '../../library/LawRefText'
import { Hint } from '../../ui/arrangement'
import { IconButton } from '../../ui/Button'
import { copyText } from '../../ui/copyText'
import { MarkdownView } from '../../ui/MarkdownView'
import { Panel, PanelHeading } from '../../ui/Panel'
import { useAction } from '../../ui/useAction'
import type { TabProps } from './folderActions'
import { saveFolderSummaryAsNote, useFolderSummary } from './folderSummary'
import styles from './detail.module.css'

export function FolderSummaryPanel({ detail, actions }: TabProps) {
  const { text, isRunning } = useFolderSummary(detail.folder.id)
  const [save] = useAction(
    () => actions.run(() => saveFolderSummaryAsNote(detail), '归纳已存为笔记并放入案件夹'),
    '归纳没有存为笔记，请再试一次',
  )
  if (!text && !isRunning) return null
  return (
    <Panel>
      <PanelHeading title={isRunning ? '案件归纳（生成中…）' : '案件归纳'}>
        {!isRunning && (
          <>
            <IconButton icon={<Copy />} label="复制归纳内容" onClick={() => void copyText(text, '已复制归纳内容')} />
            <IconButton
              icon={<NotebookPen />}
              label="存为笔记"
              title="存为笔记并放入案件夹"
              onClick={() => void save()}
            />
          </>
        )}
      </PanelHeading>
      {isRunning && !text && <Hint>正在阅读案件夹材料…</Hint>}
      {isRunning && text && <MarkdownView text={text} isStreaming />}
      {!isRunning && (
        <>
          <MarkdownWithLawRefs text={text} isBlue />
          <Hint className={styles.summaryNote}>AI 归纳仅供参考，请以律师专业判断为准。</Hint>
        </>
      )}
    </Panel>
  )
}
