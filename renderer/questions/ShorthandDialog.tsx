// Pasted notes become facts and key dates of a case. Nothing is stored before the lawyer has looked at each of them.

import type { ReactNode } from 'react'
import { ANCHOR_LABELS } from '../../shared/folders/deadlineTypes'
import { warnOfOverdue } from '../../shared/folders/dueState'
import type { FolderDetail, FolderEvent } from '../../shared/folders/folders'
import { tellOtherDays } from '../../shared/folders/keyDates'
import { tellMovedDeadlines } from '../../shared/folders/movedDeadlines'
import type { ShorthandDraft, ShorthandRejection } from '../../shared/questions/shorthandPipeline'
import { SHORTHAND_TEMPLATES, type ShorthandTemplateKey } from '../../shared/questions/shorthandPrompts'
import { Hint, toneClass } from '../ui/arrangement'
import { Button } from '../ui/Button'
import { Chip, Chips } from '../ui/Chips'
import { today } from '../ui/localTime'
import { Modal } from '../ui/Modal'
import { CheckField } from '../ui/SettingLine'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { type ReadShorthand, readShorthand, useShorthandWork } from './shorthandWork'
import styles from './ShorthandDialog.module.css'

type ShorthandDialogProps = {
  folderId: string
  onClose: () => void
  /** The case has more than before. */
  onApplied: () => void
  /** Those that were refused, for the lawyer to enter. */
  onAddKeyDates: (refused: ShorthandRejection[]) => void
}

export function ShorthandDialog(props: ShorthandDialogProps) {
  const { folderId, onClose } = props
  const { template, text, read, isReading, change } = useShorthandWork(folderId)
  const [extract] = useAction(async () => {
    if (text.trim()) await readShorthand(folderId, { template, text, read })
    else toast('先把记录粘进来', { tone: 'danger' })
  }, '这段记录没整理出来，重试一次或换一段再试')

  if (read) return <Review {...props} read={read} />
  return (
    <Modal
      title="速记整理"
      onClose={onClose}
      footer={
        <>
          <Hint className={styles.note}>
            证件号、电话、案号、金额、日期由本机识别；争议焦点等由模型整理，记录会发给它。
          </Hint>
          <Button variant="primary" disabled={isReading} onClick={() => void extract()}>
            {isReading ? '正在读这段记录…' : '整理'}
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
              onToggle={() => change({ template: key as ShorthandTemplateKey })}
            />
          ))}
        </Chips>
        <Hint>{SHORTHAND_TEMPLATES[template].hint}</Hint>
        <textarea
          aria-label="速记内容"
          placeholder="把微信记录、会谈笔记或庭审速记整段粘进来"
          value={text}
          onChange={(event) => change({ text: event.target.value })}
        />
      </div>
    </Modal>
  )
}

function Review(props: ShorthandDialogProps & { read: ReadShorthand }) {
  const { folderId, read, onClose, onApplied, onAddKeyDates } = props
  const { draft, unticked } = read
  const { ruleFacts, narrativeFacts, anchors, rejected, notice } = draft
  const { text: waiting, change } = useShorthandWork(folderId)
  const items: readonly object[] = [...ruleFacts, ...narrativeFacts, ...anchors]
  const isTicked = (item: object) => !unticked.includes(items.indexOf(item))
  const [save, isSaving] = useAction(async () => {
    const facts = [...ruleFacts, ...narrativeFacts].filter(isTicked)
    const keyDates = anchors.filter(isTicked)
    const before = await kestrane.getFolderDetail(folderId)
    const record = { title: `${SHORTHAND_TEMPLATES[draft.template].label} ${today()}`, text: read.text }
    const after = await kestrane.applyShorthandDraft(folderId, { facts, anchors: keyDates, record })
    onApplied()
    tellStored(before, after, facts.length + keyDates.length, listMissingDates(draft, after), onAddKeyDates)
    change({ read: null })
    // The next one that was pasted meanwhile is in sight then.
    if (!waiting) onClose()
  }, '没有保存成功，请再试一次')

  function toggle(item: object) {
    const index = items.indexOf(item)
    const others = unticked.filter((one) => one !== index)
    change({ read: { ...read, unticked: isTicked(item) ? [...unticked, index] : others } })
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
  const refused = (title: string, group: ShorthandRejection[]) => (
    <Group title={`${title}（${group.length}）`}>
      {group.map(({ what, reason }) => (
        <div key={`${what} ${reason}`}>
          {what}
          <Hint>{reason}</Hint>
        </div>
      ))}
    </Group>
  )
  return (
    <Modal
      title="速记整理"
      onClose={onClose}
      footer={
        <>
          <Hint className={styles.note}>原文会一起存成案件夹里的一条笔记。</Hint>
          <Button onClick={() => change({ read: null, text: [read.text, waiting].filter(Boolean).join('\n\n') })}>
            重新整理
          </Button>
          <Button variant="primary" disabled={isSaving} onClick={() => void save()}>
            {isSaving ? '保存中…' : `存入案件夹（${items.length - unticked.length}）`}
          </Button>
        </>
      }
    >
      <div className={styles.review}>
        {notice && <p className={toneClass('warning')}>{notice}</p>}
        {refused('没有收进来的关键日期', rejected.filter(isKeyDate))}
        <Group title="本机识别">{ruleFacts.map((fact) => line(fact, fact.field, fact.value, fact.source))}</Group>
        <Group title="模型整理">{narrativeFacts.map((fact) => line(fact, fact.field, fact.value, fact.source))}</Group>
        <Group title="关键日期" note="（确认后按法条算期限）">
          {anchors.map((anchor) => line(anchor, anchor.title, anchor.date, anchor.basis))}
        </Group>
        {items.length === 0 && (
          <p>
            这段记录里没有认出可以结构化的信息。可以换一段更具体的记录（带日期、金额、联系方式的那种），或者直接手工加关键日期。
          </p>
        )}
        {refused(
          '没有收进来的',
          rejected.filter((one) => !isKeyDate(one)),
        )}
      </div>
    </Modal>
  )
}

function isKeyDate({ anchorType }: ShorthandRejection): boolean {
  return anchorType !== undefined
}

/** Those that were refused and that the case still lacks. A case may have a second hearing. */
function listMissingDates({ rejected }: ShorthandDraft, { events }: FolderDetail): ShorthandRejection[] {
  const isKnown = ({ anchorType, date }: ShorthandRejection) =>
    events.some((event) => event.anchorType === anchorType && event.date === date)
  return rejected.filter((refused) => isKeyDate(refused) && !isKnown(refused))
}

const LONG_TOAST_MS = 12_000

/** What the case had already isn't counted. */
function tellStored(
  before: FolderDetail,
  after: FolderDetail,
  chosenCount: number,
  missing: ShorthandRejection[],
  onAddKeyDates: ShorthandDialogProps['onAddKeyDates'],
): void {
  const count = ({ facts, events }: FolderDetail, kind: FolderEvent['kind']) =>
    events.filter((event) => event.kind === kind).length + (kind === 'anchor' ? facts.length : 0)
  const added = count(after, 'anchor') - count(before, 'anchor')
  const hasRecord = after.notes.length > before.notes.length
  const known = chosenCount > 0 ? '要素案件夹里都已经有了，' : ''
  const nothing = hasRecord ? `${known}存入了原文` : '案件夹里都已经有了，没有新增'
  const stored = added > 0 ? `已存入 ${added} 条${hasRecord ? '和原文' : ''}` : nothing
  const knownEvents = new Set(before.events.map(({ id }) => id))
  const started = after.events.filter(({ id, kind }) => kind === 'deadline' && !knownEvents.has(id))
  const warning = warnOfOverdue(started)
  const keyDates = after.events.filter(({ id, kind }) => kind === 'anchor' && !knownEvents.has(id))
  const others = [
    tellOtherDays(before.events, keyDates, today()).replace(/。$/, ''),
    tellMovedDeadlines(before.events, after.events),
  ]
    .filter(Boolean)
    .join('。')
  const message = [stored, warning, others].filter(Boolean).join('。')
  if (missing.length > 0) {
    const action = { label: '加关键日期', onAction: () => onAddKeyDates(missing) }
    const names = new Set(missing.map(({ anchorType }) => anchorType && ANCHOR_LABELS[anchorType]))
    toast(`${message}。${[...names].join('、')}的日期没有收进来，请手工填`, { action, duration: LONG_TOAST_MS })
  } else if (warning) toast(message, { tone: 'danger' })
  else if (others) toast(message, { duration: LONG_TOAST_MS })
  else toast(started.length > 0 ? `${stored}，期限已按法条算好` : stored, { tone: 'success' })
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
