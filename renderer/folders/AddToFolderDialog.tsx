// Puts an article or a note into case folders, or takes it out.

import { type FormEvent, useRef, useState } from 'react'
import type { Folder, FolderTargetType } from '../../shared/folders/folders'
import { useAnswer } from '../base/useAnswer'
import { FieldRow, Hint } from '../ui/arrangement'
import { Button } from '../ui/Button'
import { LoadingScreen } from '../ui/LoadingScreen'
import { Modal } from '../ui/Modal'
import { CheckField } from '../ui/SettingLine'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { describeFolder, findFolderByName } from './describeFolder'
import styles from './AddToFolderDialog.module.css'

type AddToFolderDialogProps = { targetType: FolderTargetType; targetId: string; onClose: () => void }

export function AddToFolderDialog({ targetType, targetId, onClose }: AddToFolderDialogProps) {
  const folders = useAnswer('listFolders')
  const holders = useAnswer('foldersForTarget', targetType, targetId)
  const [name, setName] = useState('')
  function reload() {
    folders.reload()
    holders.reload()
  }

  const [toggle] = useAction(async ({ id, name: folderName }: Folder, isIn: boolean) => {
    if (isIn) await kestrane.addFolderItem(id, targetType, targetId)
    else await kestrane.removeFolderItem(id, targetType, targetId)
    toast(isIn ? `已加入「${folderName}」` : `已从「${folderName}」移除`)
    reload()
  }, '操作没有完成，请再试一次')

  const [create] = useAction(async () => {
    const known = findFolderByName(await kestrane.listFolders(), name)
    const folder = known ?? (await kestrane.createFolder({ name: name.trim(), description: '' }))
    await kestrane.addFolderItem(folder.id, targetType, targetId)
    setName('')
    toast(known ? `已加入「${folder.name}」` : `已创建并加入「${folder.name}」`)
    reload()
  }, '创建没有完成，请再试一次')
  function submit(event: FormEvent) {
    event.preventDefault()
    if (name.trim()) void create()
  }

  const rows = useKeptOrder(folders.value ?? [])
  const hasFailed = Boolean(folders.error || holders.error)
  return (
    <Modal title="加入案件夹" width={440} onClose={onClose} footer={<Button onClick={onClose}>完成</Button>}>
      {hasFailed && (
        <p role="alert" className={styles.failure}>
          案件夹功能加载失败。如果刚更新过应用，请完全退出后重新启动；
          <Button variant="quiet" isSmall onClick={reload}>
            点此重试
          </Button>
        </p>
      )}
      {!hasFailed && !(folders.value && holders.value) && <LoadingScreen label="正在载入案件夹…" />}
      {folders.value?.length === 0 && <Hint>还没有案件夹，先创建一个：</Hint>}
      {folders.value && holders.value && folders.value.length > 0 && (
        <ul className={styles.folders}>
          {rows.map((folder) => (
            <li key={folder.id}>
              <CheckField
                label={folder.name}
                hint={<small>{describeFolder(folder)}</small>}
                isChecked={holders.value?.includes(folder.id) ?? false}
                onChange={(isIn) => void toggle(folder, isIn)}
              />
            </li>
          ))}
        </ul>
      )}
      <form onSubmit={submit}>
        <FieldRow>
          <input
            type="text"
            aria-label="新建案件夹"
            placeholder="新建并加入，如：张某合同案"
            value={name}
            onChange={(event) => setName(event.target.value)}
          />
          <Button type="submit" disabled={!name.trim()}>
            创建
          </Button>
        </FieldRow>
      </form>
    </Modal>
  )
}

/** A tick moves its case to the top of all lists. Here the rows stay under the pointer, and new ones come behind them. */
function useKeptOrder(folders: Folder[]): Folder[] {
  const order = useRef(new Map<string, number>()).current
  for (const { id } of folders) if (!order.has(id)) order.set(id, order.size)
  return folders.toSorted((one, other) => (order.get(one.id) ?? 0) - (order.get(other.id) ?? 0))
}
