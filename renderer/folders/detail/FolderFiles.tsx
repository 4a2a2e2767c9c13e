import { useState } from 'react'
import { type FolderFile, MAX_FOUND_FILES } from '../../../shared/folders/folders'
import { useAnswer } from '../../base/useAnswer'
import { Hint } from '../../ui/arrangement'
import { SearchField } from '../../ui/fields'
import { Panel, PanelHeading } from '../../ui/Panel'
import { Row, Rows } from '../../ui/Rows'
import { formatBytes } from '../../ui/text'
import { useSettled } from '../../ui/useSettled'
import { describeUnread } from './FolderDirsCard'
import { type FolderActions, heading, type TabProps } from './folderActions'
import styles from './detail.module.css'

type FileRowsProps = { files: readonly FolderFile[]; actions: FolderActions }

/** Each shows its file in the system's file manager. */
export function FolderFileRows({ files, actions }: FileRowsProps) {
  return (
    <Rows className={styles.files}>
      {files.map(({ id, name, path, byteSize }) => (
        <Row
          key={id}
          name={<span title={path}>{name}</span>}
          facts={formatBytes(byteSize)}
          onSelect={() => void actions.run(() => kestrane.revealFolderPath(path))}
        />
      ))}
    </Rows>
  )
}

/** The case tells only its latest new files: those behind them are seen too. */
export async function dismissNewFiles(folderId: string, files: FolderFile[]): Promise<void> {
  let left = files
  while (left.length > 0) {
    left = await kestrane.markFolderFilesSeen(
      folderId,
      left.map(({ id }) => id),
    )
  }
}

const LEAST_SEARCHED = 2

/** The new files, or those of all whose names hold the text. */
export function FolderFilesList({ detail: { folder, dirs, newFiles }, actions }: TabProps) {
  const [filter, setFilter] = useState('')
  const text = useSettled(filter.trim())
  const isSearched = text.length >= LEAST_SEARCHED
  const { value: found } = useAnswer(isSearched ? 'searchFolderFiles' : null, text, folder.id)
  const total = folder.fileCount
  const unread = describeUnread(dirs.reduce((sum, { unreadFolders }) => sum + unreadFolders, 0))
  if (total === 0) return null
  const files = isSearched ? (found ?? []) : newFiles.filter(({ name }) => name.includes(text))
  return (
    <Panel>
      <PanelHeading title={heading('卷宗文件', text ? files.length : total)}>
        <SearchField label="按文件名筛选" placeholder="按文件名筛" value={filter} onChange={setFilter} />
      </PanelHeading>
      <FolderFileRows files={files} actions={actions} />
      {isSearched && found?.length === 0 && (
        <Hint>{[`没有名字含「${text}」的文件`, unread].filter(Boolean).join('；')}。</Hint>
      )}
      {isSearched && found?.length === MAX_FOUND_FILES && (
        <Hint>只列出最近改过的 {MAX_FOUND_FILES} 个。再多输几个字，可以找得更准。</Hint>
      )}
      {!isSearched && newFiles.length < total && (
        <Hint>
          {!text && (newFiles.length > 0 ? `以上是最近的 ${newFiles.length} 份新文件。` : '没有新文件。')}
          输入文件名里的两个字，可以找到其他文件。
        </Hint>
      )}
    </Panel>
  )
}
