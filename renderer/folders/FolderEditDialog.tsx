import type { Folder } from '../../shared/folders/folders'
import { useTyped } from '../base/typedTexts'
import { confirmDialog } from '../ui/ConfirmDialog'
import { FormDialog } from '../ui/FormDialog'
import { Field, TextField } from '../ui/fields'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { changeMatter } from './changeMatter'
import { findFolderByName } from './describeFolder'

type FolderEditDialogProps = {
  /** Without one a new folder is made. */
  folder?: Folder
  onClose: () => void
  onSaved: (created?: Folder) => void
}

export function FolderEditDialog({ folder, onClose, onSaved }: FolderEditDialogProps) {
  const from = { name: folder?.name ?? '', description: folder?.description ?? '' }
  const typed = useTyped(`folder ${folder?.id ?? ''}`, { ...from, from })
  const { name, description } = typed.value
  const [save, isSaving] = useAction(async () => {
    if (!name.trim()) return toast('请填写案件夹名称', { tone: 'danger' })
    const input = { name, description }
    if (!folder && !(await confirmTwin(name))) return
    const created = folder ? undefined : await kestrane.createFolder(input)
    if (folder) await changeMatter(folder.id, () => kestrane.updateFolder(folder.id, input, typed.value.from))
    typed.forget()
    toast(folder ? '案件夹已更新' : '案件夹已创建')
    onSaved(created)
  }, '保存没有完成，请再试一次')
  return (
    <FormDialog
      title={folder ? '编辑案件夹' : '新建案件夹'}
      width={440}
      submitLabel={isSaving ? '保存中…' : '保存'}
      canSubmit={!isSaving}
      onSubmit={() => void save()}
      onClose={() => void typed.giveUp(onClose)}
    >
      <TextField
        label="名称"
        placeholder="张某与李某合同纠纷案"
        value={name}
        onChange={(text) => typed.type((old) => ({ ...old, name: text }))}
      />
      <Field label="说明（可选）">
        <textarea
          placeholder="案号、当事人、争议焦点等"
          value={description}
          onChange={({ target }) => typed.type((old) => ({ ...old, description: target.value }))}
        />
      </Field>
    </FormDialog>
  )
}

/** Of two cases with one name the deadlines may stand in the one and the notes in the other. */
async function confirmTwin(name: string): Promise<boolean> {
  const known = findFolderByName(await kestrane.listFolders(), name)
  return !known || confirmDialog(`已有案件夹「${known.name}」。再建一个同名的？`, '再建一个')
}
