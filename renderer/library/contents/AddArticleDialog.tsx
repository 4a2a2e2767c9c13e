import { useTyped } from '../../base/typedTexts'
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
  const typed = useTyped(`new-article ${lawId}`, { number: '', text: '' })
  const { number, text } = typed.value
  const close = () => void typed.giveUp(onClose)
  const [save, isSaving] = useAction(async () => {
    const articleNumber = Number(number)
    if (!Number.isInteger(articleNumber) || articleNumber < 1 || articleNumber > MAX_NUMBER) {
      return toast('请输入正确的条号数字', { tone: 'danger' })
    }
    if (!text.trim()) return toast('请输入法条内容', { tone: 'danger' })
    await kestrane.createArticle({ lawId, articleNumber, text })
    typed.forget()
    toast('法条已添加')
    onSaved()
  }, '添加没有完成，请再试一次')
  return (
    <Modal
      title="添加法条"
      onClose={close}
      footer={<DialogButtons onCancel={close} onConfirm={save} isBusy={isSaving} />}
    >
      <div className={styles.fields}>
        <TextField
          type="number"
          min={1}
          label="条号（数字，例如 577 表示第五百七十七条）"
          placeholder="577"
          value={number}
          onChange={(written) => typed.type((old) => ({ ...old, number: written }))}
        />
        <Field label="法条内容">
          <textarea
            rows={8}
            placeholder="当事人一方不履行合同义务或者履行合同义务不符合约定的……"
            value={text}
            onChange={({ target }) => typed.type((old) => ({ ...old, text: target.value }))}
          />
        </Field>
      </div>
    </Modal>
  )
}
