import { Unlink } from 'lucide-react'
import type { FolderDir } from '../../../shared/folders/folders'
import { Hint } from '../../ui/arrangement'
import { Button, IconButton } from '../../ui/Button'
import { confirmDialog } from '../../ui/ConfirmDialog'
import { Panel, PanelHeading } from '../../ui/Panel'
import { Row, Rows } from '../../ui/Rows'
import { toast } from '../../ui/toast'
import { type FolderActions, heading, type TabProps } from './folderActions'
import styles from './detail.module.css'

export function bindDir(folderId: string, actions: FolderActions): Promise<void> {
  return actions.run(async () => {
    if (await kestrane.bindFolderDir(folderId)) toast('已绑定，文件名可以检索了', { tone: 'success' })
  })
}

export function FolderDirsCard({ detail: { folder, dirs }, actions }: TabProps) {
  const rescan = () =>
    actions.run(async () => {
      const { added, missingPaths } = await kestrane.rescanFolderDirs(folder.id)
      const found = added > 0 ? `发现 ${added} 个新文件` : '没有新文件'
      const missing = missingPaths.map((path) => `「${path}」`).join('、')
      if (missing) toast(`${found}；找不到${missing}，已移动或磁盘未连接`, { tone: 'danger' })
      else toast(found)
    })
  async function unbind({ path }: FolderDir) {
    if (!(await confirmDialog(`解绑「${path}」？文件本身不会被删除，但文件名索引会清掉。`))) return
    await actions.run(() => kestrane.unbindFolderDir(folder.id, path))
  }
  return (
    <Panel>
      <PanelHeading title={heading('卷宗文件夹', dirs.length)}>
        {dirs.length > 0 && (
          <Button variant="quiet" isSmall onClick={() => void rescan()}>
            重新扫描
          </Button>
        )}
        <Button variant="quiet" isSmall onClick={() => void bindDir(folder.id, actions)}>
          绑定文件夹
        </Button>
      </PanelHeading>
      <Hint>
        绑定后可以按文件名检索、一键跳到文件夹。<b>只读文件名，不读文件内容</b>——卷宗正文不进Kestrane的库。
      </Hint>
      <Rows isWhole>
        {dirs.map((dir) => (
          <Row
            key={dir.path}
            name={dir.path}
            place={
              dir.exists ? (
                `${dir.fileCount} 个文件`
              ) : (
                <span className={styles.missing}>
                  {dir.watch ? '找不到了（已移动或磁盘未连接）' : '在别的电脑上，点「重新扫描」再连接'}
                </span>
              )
            }
            onSelect={dir.exists ? () => void actions.run(() => kestrane.revealFolderPath(dir.path)) : undefined}
            actions={
              <IconButton
                icon={<Unlink />}
                isSmall
                label="解绑"
                aria-label={`解绑 ${dir.path}`}
                onClick={() => void unbind(dir)}
              />
            }
          />
        ))}
      </Rows>
    </Panel>
  )
}
