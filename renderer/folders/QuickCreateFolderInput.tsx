import { type FormEvent, useState } from 'react'
import type { Folder } from '../../shared/folders/folders'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import styles from './QuickCreateFolderInput.module.css'

/** A name and Enter make a folder. The Enter that ends a composed word submits no form. */
export function QuickCreateFolderInput({ onCreated }: { onCreated: (folder: Folder) => void }) {
  const [name, setName] = useState('')
  const [create, isBusy] = useAction(async () => {
    const folder = await kestrane.createFolder({ name: name.trim(), description: '' })
    setName('')
    toast('案件夹已创建')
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
