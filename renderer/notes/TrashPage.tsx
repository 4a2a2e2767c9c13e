// Deleted notes and laws: restored, or deleted for good. What another window has restored meanwhile is never deleted.

import type { Law } from '../../shared/library/laws'
import type { Note } from '../../shared/notes/notes'
import { useAnswer } from '../base/useAnswer'
import { describeAttached } from '../library/describeAttached'
import { lawStatusLabel } from '../library/lawStatus'
import { Panels } from '../ui/arrangement'
import { Button } from '../ui/Button'
import { confirmDialog } from '../ui/ConfirmDialog'
import { EmptyState } from '../ui/EmptyState'
import { errorMessage } from '../ui/errorMessage'
import { LoadingScreen } from '../ui/LoadingScreen'
import { LongList } from '../ui/LongList'
import { formatLocalTime } from '../ui/localTime'
import { PageHeader } from '../ui/PageHeader'
import { PageScroll } from '../ui/PageScroll'
import { Panel, PanelHeading } from '../ui/Panel'
import { Row, rowsClass } from '../ui/Rows'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { notePreviewText } from './noteText'

export function TrashPage() {
  const notes = useAnswer('listDeletedNotes')
  const laws = useAnswer('listDeletedLaws')
  return (
    <PageScroll>
      <PageHeader title="回收站" subtitle="已删除的笔记和法规会保留在这里，可恢复或永久删除。" />
      <Panels>
        {laws.value && laws.value.length > 0 && <DeletedLaws laws={laws.value} reload={laws.reload} />}
        {notes.value && notes.value.length > 0 && <DeletedNotes notes={notes.value} reload={notes.reload} />}
        {(!notes.value || !laws.value) && <LoadingScreen error={notes.error ?? laws.error} />}
        {notes.value?.length === 0 && laws.value?.length === 0 && (
          <EmptyState title="回收站为空" hint="删除的笔记和法规会保存在这里，直到你永久删除。" />
        )}
      </Panels>
    </PageScroll>
  )
}

function DeletedLaws({ laws, reload }: { laws: Law[]; reload: () => void }) {
  async function restore({ id, title }: Law) {
    try {
      await kestrane.restoreLaw(id)
      reload()
      toast(`《${title}》已恢复`)
    } catch (error) {
      toast(errorMessage(error, `《${title}》恢复失败，请稍后重试`), { tone: 'danger' })
    }
  }
  const [remove] = useAction(async ({ id, title }: Law) => {
    const question = `永久删除《${title}》？全部条文将被删除且无法恢复；关联笔记会保留，并记下原法条信息。`
    if (!(await confirmDialog(question + (await describeAttached({ lawId: id }))))) return
    const isStillDeleted = (await kestrane.listDeletedLaws()).some((law) => law.id === id)
    if (isStillDeleted) await kestrane.permanentlyDeleteLaw(id)
    reload()
    toast(isStillDeleted ? '法规已永久删除' : `《${title}》已经不在回收站里，没有删除`)
  }, '法规没有删除，请再试一次')
  return (
    <Panel>
      <PanelHeading title={`${laws.length} 部已删除法规`} />
      <LongList items={laws} className={rowsClass}>
        {(law) => (
          <Row
            key={law.id}
            name={law.title}
            place={`${law.articleCount} 条 · ${lawStatusLabel(law.status)}`}
            facts={formatLocalTime(law.updatedAt)}
            actions={<TrashActions onRestore={() => void restore(law)} onDelete={() => void remove(law)} />}
          />
        )}
      </LongList>
    </Panel>
  )
}

function DeletedNotes({ notes, reload }: { notes: Note[]; reload: () => void }) {
  const [restore] = useAction(async (id: string) => {
    await kestrane.restoreNote(id)
    reload()
    toast('笔记已恢复')
  }, '笔记没有恢复，请再试一次')
  const [remove] = useAction(async (id: string) => {
    if (!(await confirmDialog(`永久删除该笔记？此操作无法撤销。${await describeOtherCopies()}`))) return
    const count = await kestrane.permanentlyDeleteNotes([id])
    reload()
    toast(count > 0 ? '笔记已永久删除' : '这条笔记已经不在回收站里，没有删除')
  }, '笔记没有删除，请再试一次')
  const [empty] = useAction(async () => {
    const question = `清空回收站里的笔记？${notes.length} 条笔记将被永久删除，无法撤销。${await describeOtherCopies()}`
    if (!(await confirmDialog(question))) return
    const count = await kestrane.permanentlyDeleteNotes(notes.map(({ id }) => id))
    reload()
    toast(`已永久删除 ${count} 条笔记`)
  }, '回收站没有清空，请再试一次')
  return (
    <Panel>
      <PanelHeading title={`${notes.length} 条已删除笔记`}>
        <Button variant="danger" isSmall onClick={() => empty()}>
          清空回收站
        </Button>
      </PanelHeading>
      <LongList items={notes} className={rowsClass}>
        {({ id, title, content, updatedAt }) => (
          <Row
            key={id}
            name={title.trim() || notePreviewText(content)}
            place={title.trim() && notePreviewText(content)}
            facts={`删除时间：${formatLocalTime(updatedAt)}`}
            actions={<TrashActions onRestore={() => void restore(id)} onDelete={() => void remove(id)} />}
          />
        )}
      </LongList>
    </Panel>
  )
}

/** A deletion stays on this computer, and reaches no backup. */
async function describeOtherCopies(): Promise<string> {
  const { syncEnabled } = await kestrane.getAccountStatus()
  const inBackups = '此前的备份里可能还有。'
  if (!syncEnabled) return inBackups
  return `${inBackups}只删这台电脑上的：已经同步过的，在云端和别的电脑上还在，那边再改动它，或者你退出账号再登录，它会回到这里。`
}

function TrashActions({ onRestore, onDelete }: { onRestore: () => void; onDelete: () => void }) {
  return (
    <>
      <Button variant="quiet" isSmall onClick={onRestore}>
        恢复
      </Button>
      <Button variant="danger" isSmall onClick={onDelete}>
        永久删除
      </Button>
    </>
  )
}
