import { type FormEvent, useState } from 'react'
import type { Folder } from '../../shared/folders/folders'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { findFolderByName } from './describeFolder'
import styles from './QuickCreateFolderInput.module.css'

type QuickCreateFolderInputProps = {
  folders: readonly Folder[]
  /** Also for the case that has that name already. */
  onCreated: (folder: Folder) => void
}

/** A name and Enter make a folder. The Enter that ends a composed word submits no form. */
export function QuickCreateFolderInput({ folders, onCreated }: QuickCreateFolderInputProps) {
  const [name, setName] = useState('')
  const [create, isBusy] = useAction(async () => {
    const known = findFolderByName(folders, name)
    const folder = known ?? (await kestrane.createFolder({ name: name.trim(), description: '' }))
    setName('')
    toast(known ? `已有「${known.name}」，没有重复新建` : '案件夹已创建')
    onCreated(folder)
  }, '没有建成，请再试一次')
  function submit(event: FormEvent) {
    event.preventDefault()
    if (name.trim()) void create()
  }
  return (
    <form className={styles.form} onSubmit={submit}>
      <input
        type="text"
        aria-label="快速新建案件夹"
        placeholder="输入案件名，回车即建"
        readOnly={isBusy}
        value={name}
        onChange={(event) => setName(event.target.value)}
      />
    </form>
  )
}
