import { useState } from 'react'
import { deriveTemplate, freezableSections, tellsOfCase } from '../../../shared/drafts/deriveTemplate'
import type { DraftEdits } from '../../../shared/drafts/draftSlots'
import type { DraftTemplate } from '../../../shared/drafts/draftTemplate'
import { useAnswer } from '../../base/useAnswer'
import { Hint, toneClass } from '../../ui/arrangement'
import { DialogButtons } from '../../ui/DialogButtons'
import { TextField } from '../../ui/fields'
import { Modal } from '../../ui/Modal'
import { useAction } from '../../ui/useAction'
import styles from './document.module.css'

type SaveDraftTemplateDialogProps = {
  base: DraftTemplate
  edits: DraftEdits
  /** Its parties must not get into the template. */
  folderId?: string
  onSave: (name: string, freezeSectionIds: string[]) => Promise<void>
  onClose: () => void
}

export function SaveDraftTemplateDialog({ base, edits, folderId, onSave, onClose }: SaveDraftTemplateDialogProps) {
  const [name, setName] = useState(`我的${base.title}`)
  const [frozen, setFrozen] = useState<string[]>([])
  const { value: folder } = useAnswer(folderId ? 'getFolderDetail' : null, folderId ?? '')
  const names = [...(folder?.subjects ?? []), ...(folder?.subjectSuggestions ?? [])].map(({ value }) => value)
  const sections = freezableSections(base, edits)
  const { slots } = deriveTemplate({ base, edits, title: name, freezeSectionIds: frozen })
  const count = (kind: string) => slots.filter((slot) => slot.kind === kind).length
  const [save, isBusy] = useAction(() => onSave(name, frozen), '模板没有保存，请再试一次')
  const toggle = (id: string) =>
    setFrozen((ids) => (ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id]))
  return (
    <Modal
      title="另存为模板"
      width={600}
      onClose={onClose}
      footer={
        <DialogButtons onCancel={onClose} onConfirm={save} label="保存模板" isBusy={isBusy} isDisabled={!name.trim()} />
      }
    >
      <div className={styles.dialog}>
        <TextField label="模板名称" autoFocus value={name} onChange={setName} />
        <Hint>
          模板只保留<b>结构</b>：文书标题、各节标题、落款格式， 以及你勾选「每次都一样」的固定文字。
          <b>没有勾选的段落里，本案的当事人、金额、事实、已填写的内容都不会被带走</b>
          ——下一个案子从空白的【待补充】开始。
        </Hint>
        {sections.length === 0 ? (
          <Hint>这份草稿还没有生成好的段落，模板将只保留结构与待补充项。</Hint>
        ) : (
          <>
            <b>哪些段落每次都一样？</b>
            <ul className={styles.choices}>
              {sections.map(({ id, title, text }) => {
                const isFrozen = frozen.includes(id)
                return (
                  <li key={id}>
                    <button type="button" aria-pressed={isFrozen} onClick={() => toggle(id)}>
                      <b>{title}</b>
                      <span className={styles.keeping}>{isFrozen ? '存为固定文字' : '每次重写'}</span>
                      <small>{text}</small>
                    </button>
                    {isFrozen && tellsOfCase(text, edits, names) && (
                      <p className={toneClass('warning')}>
                        这一段里有数字、当事人或本案填写的内容，会原样出现在以后的每份文书里。请确认它确实每次都一样。
                      </p>
                    )}
                  </li>
                )
              })}
            </ul>
            <Hint>
              勾上的段落会把<b>当前这段文字</b>
              存进模板（适合所里固定的声明、 送达条款）；不勾的只保留写作要求，每次由 AI 依据新案件的材料重写。
            </Hint>
          </>
        )}
        <p>
          将保存：{count('fixed')} 段固定文字 · {count('blank')} 处待补充 · {count('ai')} 段每次重写
        </p>
      </div>
    </Modal>
  )
}
