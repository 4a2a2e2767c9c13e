import type { CaseReference } from '../../../shared/notes/notes'
import { useTyped } from '../../base/typedTexts'
import { Actions } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { editCaseCitation, formatCaseCitation, parseCaseCitationText } from '../caseCitation'
import { citationPlace } from './useCaseReferenceForm'
import styles from './cases.module.css'

type CaseReferenceFormProps = {
  noteId: string
  /** Absent for a new one. */
  caseReference?: CaseReference
  takesFocus: boolean
  onCancel: () => void
  onSaved: () => void
}

/** One field for a whole citation: lawyers paste it. */
export function CaseReferenceForm(props: CaseReferenceFormProps) {
  const { noteId, caseReference, takesFocus, onCancel, onSaved } = props
  const typed = useTyped(citationPlace(caseReference?.id ?? noteId), formatCaseCitation(caseReference ?? null))
  const text = typed.value
  const [save] = useAction(async () => {
    const citation = caseReference ? editCaseCitation(caseReference, text) : parseCaseCitationText(text)
    // Nothing was changed.
    if (!citation) return typed.giveUp(onCancel)
    if (!citation.title) return toast('请在第一行填写案例标题', { tone: 'danger' })
    const input = { ...citation, noteId }
    if (caseReference) await kestrane.updateCaseReference(caseReference.id, input)
    else await kestrane.createCaseReference(input)
    typed.forget()
    toast('案例已保存')
    onSaved()
  }, '案例没有保存，请再试一次')
  const title = caseReference ? '编辑关联案例' : '添加关联案例'
  return (
    <div className={styles.form}>
      <textarea
        // biome-ignore lint/a11y/noAutofocus: the form is opened to type.
        autoFocus={takesFocus}
        rows={6}
        aria-label={title}
        placeholder="粘贴案例标题、案号、法院、日期、裁判观点…"
        value={text}
        onChange={(event) => typed.type(event.target.value)}
      />
      <Actions>
        <Button isSmall onClick={() => save()}>
          保存
        </Button>
        <Button isSmall variant="quiet" onClick={() => void typed.giveUp(onCancel)}>
          取消
        </Button>
      </Actions>
    </div>
  )
}
