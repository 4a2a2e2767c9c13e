// Pasted notes become facts and key dates of a case. Nothing is stored before the lawyer has looked at each of them.

import { type ReactNode, useState } from 'react'
import { draftItemCount, type ShorthandDraft } from '../../shared/questions/shorthandPipeline'
import { SHORTHAND_TEMPLATES, type ShorthandTemplateKey } from '../../shared/questions/shorthandPrompts'
import { Hint, toneClass } from '../ui/arrangement'
import { Button } from '../ui/Button'
import { Chip, Chips } from '../ui/Chips'
import { Modal } from '../ui/Modal'
import { CheckField } from '../ui/SettingLine'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import styles from './ShorthandDialog.module.css'

type ShorthandDialogProps = {
  folderId: string
  onClose: () => void
  /** The case has more than before. */
  onApplied: () => void
}

export function ShorthandDialog({ folderId, onClose, onApplied }: ShorthandDialogProps) {
  const [template, setTemplate] = useState<ShorthandTemplateKey>('intake')
  const [text, setText] = useState('')
  const [draft, setDraft] = useState<ShorthandDraft | null>(null)
  const [extract, isExtracting] = useAction(async () => {
    if (text.trim()) setDraft(await kestrane.extractShorthand(folderId, template, text))
    else toast('先把记录粘进来', { tone: 'danger' })
  }, '这段记录没整理出来，重试一次或换一段再试')

  if (draft) {
    return <Review {...{ folderId, draft, onClose, onApplied }} onBack={() => setDraft(null)} />
  }
  return (
    <Modal
      title="速记整理"
      onClose={onClose}
      footer={
        <>
          <Hint className={styles.note}>证件号、电话、案号、金额、日期在本机识别，不经过模型。</Hint>
          <Button variant="primary" disabled={isExtracting} onClick={() => void extract()}>
            {isExtracting ? '正在读这段记录…' : '整理'}
          </Button>
        </>
      }
    >
      <div className={styles.input}>
        <Chips label="记录的种类">
          {Object.entries(SHORTHAND_TEMPLATES).map(([key, { label }]) => (
            <Chip
              key={key}
              label={label}
              isPressed={key === template}
              onToggle={() => setTemplate(key as ShorthandTemplateKey)}
            />
          ))}
        </Chips>
        <Hint>{SHORTHAND_TEMPLATES[template].hint}</Hint>
        <textarea
          aria-label="速记内容"
          placeholder="把微信记录、会谈笔记或庭审速记整段粘进来"
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
      </div>
    </Modal>
  )
}

type ReviewProps = ShorthandDialogProps & { draft: ShorthandDraft; onBack: () => void }

function Review({ folderId, draft, onClose, onApplied, onBack }: ReviewProps) {
  const { ruleFacts, narrativeFacts, anchors, rejected, notice } = draft
  const [unticked, setUnticked] = useState<ReadonlySet<object>>(new Set())
  const isTicked = (item: object) => !unticked.has(item)
  const count = draftItemCount(draft) - unticked.size
  const [save, isSaving] = useAction(async () => {
    const facts = [...ruleFacts, ...narrativeFacts].filter(isTicked)
    const keyDates = anchors.filter(isTicked)
    if (facts.length + keyDates.length === 0) return toast('一条都没勾，没有东西需要保存', { tone: 'danger' })
    await kestrane.applyShorthandDraft(folderId, { facts, anchors: keyDates })
    onApplied()
    const stored = `已存入 ${facts.length + keyDates.length} 条`
    toast(keyDates.length > 0 ? `${stored}，期限已按法条算好` : stored, { tone: 'success' })
    onClose()
  }, '没有保存成功，请再试一次')

  function toggle(item: object) {
    setUnticked((old) => {
      const next = new Set(old)
      if (!next.delete(item)) next.add(item)
      return next
    })
  }
  const line = (item: object, label: string, value: string, source: string) => (
    <CheckField
      key={`${label} ${value} ${source}`}
      label={`${label}：${value}`}
      hint={source && <span className={styles.source}>出处：{source}</span>}
      isChecked={isTicked(item)}
      onChange={() => toggle(item)}
    />
  )
  return (
    <Modal
      title="速记整理"
      onClose={onClose}
      footer={
        <>
          <Button onClick={onBack}>重新整理</Button>
          <Button variant="primary" disabled={isSaving || draftItemCount(draft) === 0} onClick={() => void save()}>
            {isSaving ? '保存中…' : `存入案件夹（${count}）`}
          </Button>
        </>
      }
    >
      <div className={styles.review}>
        {notice && <p className={toneClass('warning')}>{notice}</p>}
        <Group title="本机识别">{ruleFacts.map((fact) => line(fact, fact.field, fact.value, fact.source))}</Group>
        <Group title="模型整理">{narrativeFacts.map((fact) => line(fact, fact.field, fact.value, fact.source))}</Group>
        <Group title="关键日期" note="（确认后按法条算期限）">
          {anchors.map((anchor) => line(anchor, anchor.title, anchor.date, anchor.basis))}
        </Group>
        {draftItemCount(draft) === 0 && (
          <p>
            这段记录里没有认出可以结构化的信息。可以换一段更具体的记录（带日期、金额、联系方式的那种），或者直接手工加关键日期。
          </p>
        )}
        <Group title={`没有收进来的（${rejected.length}）`}>
          {rejected.map(({ what, reason }) => (
            <div key={`${what} ${reason}`}>
              {what}
              <Hint>{reason}</Hint>
            </div>
          ))}
        </Group>
      </div>
    </Modal>
  )
}

/** Nothing at all without items. */
function Group({ title, note, children }: { title: string; note?: string; children: ReactNode[] }) {
  if (children.length === 0) return null
  return (
    <section>
      <h3>
        {title}
        {note && <small>{note}</small>}
      </h3>
      {children}
    </section>
  )
}
