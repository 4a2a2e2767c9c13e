// The case folders, the last one touched first.

import { Briefcase, Ellipsis } from 'lucide-react'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import type { Folder } from '../../shared/folders/folders'
import { useAnswer } from '../base/useAnswer'
import { ActionMenu } from '../ui/ActionMenu'
import { Button, smallIconButtonClass } from '../ui/Button'
import { EmptyState } from '../ui/EmptyState'
import { Entry } from '../ui/Entry'
import { LoadingScreen } from '../ui/LoadingScreen'
import { LongList } from '../ui/LongList'
import { formatLocalDate } from '../ui/localTime'
import { PageHeader } from '../ui/PageHeader'
import { PageScroll } from '../ui/PageScroll'
import { Panel } from '../ui/Panel'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { confirmFolderDeletion } from './confirmFolderDeletion'
import { describeFolder } from './describeFolder'
import { FolderEditDialog } from './FolderEditDialog'
import { QuickCreateFolderInput } from './QuickCreateFolderInput'
import styles from './FoldersPage.module.css'

/** The folder whose dialog is open, or a new one. */
type Edited = { folder?: Folder }

export function FoldersPage() {
  const navigate = useNavigate()
  const { value: folders, error, reload } = useAnswer('listFolders')
  const [edited, setEdited] = useState<Edited | null>(null)
  const open = ({ id }: Folder) => void navigate(`/folder/${id}`)
  const [remove] = useAction(async (folder: Folder) => {
    if (!(await confirmFolderDeletion(folder))) return
    await kestrane.deleteFolder(folder.id)
    reload()
    toast('案件夹已删除')
  }, '案件夹没有删除，请再试一次')
  return (
    <PageScroll>
      <PageHeader title="案件夹" subtitle="按案件收纳法条与笔记，可一键导出备忘录。">
        {folders && folders.length > 0 && <QuickCreateFolderInput folders={folders} onCreated={open} />}
        <Button title="填写名称与说明后新建" onClick={() => setEdited({})}>
          更多选项
        </Button>
      </PageHeader>
      {Boolean(error) && (
        <EmptyState
          title="案件夹功能加载失败"
          hint="如果刚更新过应用，请完全退出后重新启动（新功能需要重新加载主进程）；仍然失败可点击下方重试。"
          actions={<Button onClick={reload}>重试</Button>}
        />
      )}
      {!error && !folders && <LoadingScreen />}
      {folders?.length === 0 && (
        <EmptyState
          icon={<Briefcase />}
          title="还没有案件夹"
          hint="起一个案件名就能建，之后把微信记录整段粘进去，当事人信息会自己认出来；连接模型后，关键日期也会。"
          actions={<QuickCreateFolderInput folders={folders} onCreated={open} />}
        />
      )}
      {folders && folders.length > 0 && (
        <Panel>
          <LongList items={folders} className={styles.grid}>
            {(folder) => (
              <Entry
                isTopLevel
                isWhole
                to={`/folder/${folder.id}`}
                title={folder.name}
                text={folder.description}
                place={`${describeFolder(folder)} · 更新于 ${formatLocalDate(folder.updatedAt)}`}
                actions={
                  <ActionMenu
                    label="案件夹操作"
                    icon={<Ellipsis />}
                    buttonClassName={smallIconButtonClass}
                    items={[
                      { label: '编辑', onSelect: () => setEdited({ folder }) },
                      { label: '删除', isDanger: true, onSelect: () => void remove(folder) },
                    ]}
                  />
                }
              />
            )}
          </LongList>
        </Panel>
      )}
      {edited && (
        <FolderEditDialog
          folder={edited.folder}
          onClose={() => setEdited(null)}
          onSaved={(created) => {
            setEdited(null)
            reload()
            if (created) open(created)
          }}
        />
      )}
    </PageScroll>
  )
}
