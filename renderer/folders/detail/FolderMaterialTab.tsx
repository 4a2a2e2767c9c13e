import { FolderMinus } from 'lucide-react'
import type { FolderTargetType } from '../../../shared/folders/folders'
import { noteTitle } from '../../../shared/notes/notes'
import { ArchivedBadge } from '../../library/ArchivedBadge'
import { notePreviewText } from '../../notes/noteText'
import { Columns, Hint } from '../../ui/arrangement'
import { IconButton } from '../../ui/Button'
import { Entry } from '../../ui/Entry'
import { Panel, PanelHeading } from '../../ui/Panel'
import { toastUndo } from '../../ui/toast'
import { FolderDirsCard } from './FolderDirsCard'
import { FolderFilesList } from './FolderFiles'
import { FolderSubjectRoster } from './FolderSubjectRoster'
import type { TabProps } from './folderActions'
import styles from './detail.module.css'

export function FolderMaterialTab(props: TabProps) {
  const { detail, actions } = props
  const { folder, articles, notes } = detail
  const remove = (type: FolderTargetType, id: string) =>
    actions.run(async () => {
      await kestrane.removeFolderItem(folder.id, type, id)
      toastUndo('已从案件夹移除', () => actions.run(() => kestrane.addFolderItem(folder.id, type, id)))
    })
  const drawRemove = (type: FolderTargetType, id: string) => (
    <IconButton icon={<FolderMinus />} isSmall label="移除" onClick={() => void remove(type, id)} />
  )
  return (
    <>
      <FolderSubjectRoster {...props} />
      <FolderDirsCard {...props} />
      <Columns className={styles.sides}>
        <Panel>
          <PanelHeading title={`相关法条（${articles.length}）`} />
          {articles.length === 0 && <Hint>在阅读页点法条上的「案件夹」，再点「加入案件夹」。</Hint>}
          <ul>
            {articles.map(({ id, displayNumber, lawTitle, text, status }) => (
              <Entry
                key={id}
                isLarge
                to={`/article/${id}`}
                title={displayNumber}
                mark={<ArchivedBadge status={status} />}
                text={text}
                place={lawTitle}
                actions={drawRemove('article', id)}
              />
            ))}
          </ul>
        </Panel>
        <Panel>
          <PanelHeading title={`笔记（${notes.length}）`} />
          {notes.length === 0 && <Hint>在笔记卡片上点「加入案件夹」。</Hint>}
          <ul>
            {notes.map(({ id, title, content, tags, linkedArticleIds: [articleId] }) => (
              <Entry
                key={id}
                isLarge
                to={articleId === undefined ? undefined : `/article/${articleId}`}
                state={{ focusNoteId: id }}
                title={noteTitle({ title })}
                text={notePreviewText(content)}
                place={tags.map((tag) => `#${tag}`).join(' ')}
                actions={drawRemove('note', id)}
              />
            ))}
          </ul>
        </Panel>
      </Columns>
      <FolderFilesList {...props} />
    </>
  )
}
