// The case folders that hold the current article.

import { FolderPlus } from 'lucide-react'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import type { Folder } from '../../../shared/folders/folders'
import type { Article } from '../../../shared/library/laws'
import { AddToFolderDialog } from '../../folders/AddToFolderDialog'
import { describeFolder } from '../../folders/describeFolder'
import { Actions, Hint } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Entry } from '../../ui/Entry'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'

type ArticleFoldersPanelProps = { article: Article; folders: readonly Folder[] | null; onChanged: () => void }

export function ArticleFoldersPanel({ article, folders, onChanged }: ArticleFoldersPanelProps) {
  const navigate = useNavigate()
  const [isDialogOpen, setDialogOpen] = useState(false)
  const [remove] = useAction(async (folder: Folder) => {
    await kestrane.removeFolderItem(folder.id, 'article', article.id)
    onChanged()
    toast('已移出案件夹')
  }, '没有移出，请再试一次')

  function closeDialog() {
    setDialogOpen(false)
    onChanged()
  }
  return (
    <>
      <Actions>
        <Button isSmall onClick={() => setDialogOpen(true)}>
          <FolderPlus />
          加入案件夹
        </Button>
      </Actions>
      {folders?.length === 0 && <Hint>当前法条尚未加入任何案件夹。</Hint>}
      <ul>
        {folders?.map((folder) => (
          <Entry
            key={folder.id}
            isWhole
            title={folder.name}
            text={folder.description}
            place={describeFolder(folder)}
            onSelect={() => void navigate(`/folder/${folder.id}`)}
            actions={
              <Button variant="quiet" isSmall onClick={() => void remove(folder)}>
                移出
              </Button>
            }
          />
        ))}
      </ul>
      {isDialogOpen && <AddToFolderDialog targetType="article" targetId={article.id} onClose={closeDialog} />}
    </>
  )
}
