import { useState } from 'react'
import { DialogButtons } from '../../ui/DialogButtons'
import { Field, TextField } from '../../ui/fields'
import { Modal } from '../../ui/Modal'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import styles from './AddArticleDialog.module.css'

type AddArticleDialogProps = { lawId: string; onClose: () => void; onSaved: () => void }

/** Beyond it no number has Chinese numerals here. */
const MAX_NUMBER = 99_999

export function AddArticleDialog({ lawId, onClose, onSaved }: AddArticleDialogProps) {
  const [number, setNumber] = useState('')
  const [text, setText] = useState('')
  const [save, isSaving] = useAction(async () => {
    const articleNumber = Number(number)
    if (!Number.isInteger(articleNumber) || articleNumber < 1 || articleNumber > MAX_NUMBER) {
      return toast('请输入正确的条号数字', { tone: 'danger' })
    }
    if (!text.trim()) return toast('请输入法条内容', { tone: 'danger' })
    await kestrane.createArticle({ lawId, articleNumber, text })
    toast('法条已添加')
    onSaved()
  }, '添加没有完成，请再试一次')
  return (
    <Modal
      title="添加法条"
      onClose={onClose}
      footer={<DialogButtons onCancel={onClose} onConfirm={save} isBusy={isSaving} />}
    >
      <div className={styles.fields}>
        <TextField
          type="number"
          min={1}
          label="条号（数字，例如 577 表示第五百七十七条）"
          placeholder="577"
          value={number}
          onChange={setNumber}
        />
        <Field label="法条内容">
          <textarea
            rows={8}
            placeholder="当事人一方不履行合同义务或者履行合同义务不符合约定的……"
            value={text}
            onChange={(event) => setText(event.target.value)}
          />
        </Field>
      </div>
    </Modal>
  )
}
