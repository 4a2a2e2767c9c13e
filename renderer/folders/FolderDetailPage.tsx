// One case: what is due, what belongs to it, what is known of it. Each change is followed by a fresh look at the whole.

import { Download, Ellipsis } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { useNavigate, useParams, useSearchParams } from 'react-router'
import { clipExcerpt } from '../../shared/base/clipText'
import { findException } from '../../shared/folders/deadlineExceptions'
import { findRecomputed } from '../../shared/folders/deadlines'
import { OWN_PERIOD } from '../../shared/folders/deadlineTypes'
import { dueLabel, pickUrgent, warnOfOverdue } from '../../shared/folders/dueState'
import type { AnchorInput, FolderDetail } from '../../shared/folders/folders'
import { addInterruptions } from '../../shared/folders/interruptions'
import { tellMovedDeadlines } from '../../shared/folders/movedDeadlines'
import { useAppStore } from '../base/store'
import { useAnswer } from '../base/useAnswer'
import { ShorthandDialog } from '../questions/ShorthandDialog'
import { ActionMenu } from '../ui/ActionMenu'
import { Panels } from '../ui/arrangement'
import { Button, buttonClass } from '../ui/Button'
import { EmptyState } from '../ui/EmptyState'
import { errorMessage } from '../ui/errorMessage'
import { LoadingScreen } from '../ui/LoadingScreen'
import { PageHeader } from '../ui/PageHeader'
import { PageScroll } from '../ui/PageScroll'
import { TabBar } from '../ui/Tabs'
import { toast, toastExportResult } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { confirmFolderDeletion } from './confirmFolderDeletion'
import { FolderDeadlinesTab } from './detail/FolderDeadlinesTab'
import { FolderFormsTab } from './detail/FolderFormsTab'
import { FolderMaterialTab } from './detail/FolderMaterialTab'
import { FolderOverviewTab } from './detail/FolderOverviewTab'
import { FolderRecordsTab } from './detail/FolderRecordsTab'
import { type FolderActions, openDates } from './detail/folderActions'
import { stopFolderSummary, summarizeFolder, useFolderSummary } from './detail/folderSummary'
import { KeyDateDialog, type KeyDateStart } from './detail/KeyDateDialog'
import { FolderEditDialog } from './FolderEditDialog'

const FOLDER_TABS = [
  { id: 'overview', label: '概览', count: () => 0 },
  { id: 'material', label: '材料', count: ({ articles, notes }: FolderDetail) => articles.length + notes.length },
  { id: 'deadlines', label: '期限与日程', count: (detail: FolderDetail) => openDates(detail).length },
  { id: 'records', label: '记录', count: ({ facts }: FolderDetail) => facts.length },
  { id: 'documents', label: '文书', count: () => 0 },
] as const
export type FolderTab = (typeof FOLDER_TABS)[number]['id']

export function FolderDetailPage() {
  const { folderId = '' } = useParams()
  const navigate = useNavigate()
  const { value: detail, error, reload } = useAnswer('getFolderDetail', folderId)
  // A case that can't be read may well be there.
  const { value: folders, isWaiting } = useAnswer(error ? 'listFolders' : null)
  const isGone = folders !== null && !folders.some(({ id }) => id === folderId)
  const leave = useEffectEvent(() => {
    toast('案件夹不存在或已删除', { tone: 'danger' })
    void navigate('/folders')
  })
  useEffect(() => {
    if (isGone) leave()
  }, [isGone])
  if (detail) return <Detail detail={detail} reload={reload} />
  if (!error || isWaiting || isGone) return <LoadingScreen />
  return (
    <PageScroll>
      <EmptyState
        title="这个案件夹没有读出来"
        hint={errorMessage(error, '请再试一次；还是不行的话，完全退出后重新启动。')}
        actions={<Button onClick={reload}>重试</Button>}
      />
    </PageScroll>
  )
}

function Detail({ detail, reload }: { detail: FolderDetail; reload: () => void }) {
  const { folder } = detail
  const { tab, selectTab } = useFolderTab()
  const [newKeyDates, setNewKeyDates] = useState<KeyDateStart[]>([])
  const [isPasting, setPasting] = useState(false)
  const [nextKeyDate] = newKeyDates
  useEffect(() => {
    const { showFolder } = useAppStore.getState()
    showFolder(folder.id)
    return () => showFolder(null)
  }, [folder.id])
  const actions: FolderActions = {
    run: async (action, message) => {
      try {
        await action()
      } finally {
        reload()
      }
      if (message) toast(message, { tone: 'success' })
    },
    openTab: selectTab,
    addKeyDate: () => setNewKeyDates([{}]),
    pasteShorthand: () => setPasting(true),
  }
  const contents = {
    overview: <FolderOverviewTab detail={detail} actions={actions} />,
    material: <FolderMaterialTab detail={detail} actions={actions} />,
    deadlines: <FolderDeadlinesTab detail={detail} actions={actions} />,
    records: <FolderRecordsTab detail={detail} actions={actions} />,
    documents: <FolderFormsTab detail={detail} />,
  }
  const tabs = FOLDER_TABS.map(({ id, label, count }) => ({ id, label: `${label} ${count(detail) || ''}`.trim() }))
  return (
    <PageScroll>
      <PageHeader title={folder.name} subtitle={<span title={folder.description}>{folderSubtitle(detail)}</span>}>
        <SummaryToggle detail={detail} onStart={() => selectTab('overview')} />
        <ActionMenu
          label="导出案件夹"
          buttonClassName={buttonClass()}
          icon={
            <>
              <Download />
              导出备忘录
            </>
          }
          items={[
            { label: '导出 Word (.docx)', onSelect: () => void exportFolder(folder.id, 'docx') },
            { label: '导出 PDF', onSelect: () => void exportFolder(folder.id, 'pdf') },
            { label: '导出化名版 Word', onSelect: () => void exportAnonymized(folder.id, 'docx') },
            { label: '导出化名版 PDF', onSelect: () => void exportAnonymized(folder.id, 'pdf') },
          ]}
        />
        <FolderMenu detail={detail} reload={reload} />
      </PageHeader>
      <TabBar
        label="案件夹视图"
        tabIdPrefix="folder-tab-"
        panelId="folder-tabpanel"
        tabs={tabs}
        selected={tab}
        onSelect={selectTab}
      />
      <Panels role="tabpanel" id="folder-tabpanel" aria-labelledby={`folder-tab-${tab}`}>
        {contents[tab]}
      </Panels>
      {isPasting && (
        <ShorthandDialog
          folderId={folder.id}
          onClose={() => setPasting(false)}
          onApplied={reload}
          onAddKeyDates={setNewKeyDates}
        />
      )}
      {nextKeyDate && (
        <KeyDateDialog
          key={newKeyDates.length}
          folderId={folder.id}
          start={nextKeyDate}
          matter={detail.matter}
          onClose={() => setNewKeyDates((waiting) => waiting.slice(1))}
          onSubmit={async (input) => {
            await actions.run(() => addKeyDate(detail, input))
            selectTab('deadlines')
          }}
        />
      )}
    </PageScroll>
  )
}

/** Stores it and tells what it has led to. */
async function addKeyDate(before: FolderDetail, input: AnchorInput): Promise<void> {
  const { anchorType, date, basis, kind, title } = input
  const stored = before.events.find(
    (event) =>
      event.anchorType === anchorType &&
      event.date === date &&
      event.basis === basis &&
      event.rule === kind &&
      (!title || event.title === title),
  )
  // Its deadlines may have been deleted: whoever enters it again wants them back. Or he tells what interrupted a limitation.
  const interruptions = stored && addInterruptions(stored.interruptions, input.interruptions)
  const events = stored
    ? await kestrane.updateFolderAnchor(before.folder.id, stored.id, { date, basis, kind, interruptions })
    : await kestrane.addFolderAnchor(before.folder.id, input)
  const known = new Set(before.events.map(({ id }) => id))
  const started = events.filter((event) => event.kind === 'deadline' && !known.has(event.id))
  if (stored && started.length === 0) {
    return toast(tellMovedDeadlines(before.events, events) || '这个关键日期已经记过了，没有重复添加')
  }
  const { exception } = findException({ type: anchorType, basis, kind, matter: before.matter })
  const warning = warnOfOverdue(started)
  if (anchorType === 'hearing') toast('已记下开庭日期', { tone: 'success' })
  else if (started.length === 0) toast(`已记下。${exception?.name ?? '这种日期'}没有期限要算`)
  else if (warning) toast(warning, { tone: 'danger' })
  else toast(anchorType === OWN_PERIOD ? '已记下这条期限' : '期限已按法条算好', { tone: 'success' })
}

/** `onStart` shows the place where the summary appears. */
function SummaryToggle({ detail, onStart }: { detail: FolderDetail; onStart: () => void }) {
  const { isRunning } = useFolderSummary(detail.folder.id)
  function start() {
    onStart()
    summarizeFolder(detail)
  }
  return isRunning ? (
    <Button variant="danger" onClick={() => stopFolderSummary(detail.folder.id)}>
      停止归纳
    </Button>
  ) : (
    <Button onClick={start}>AI 归纳</Button>
  )
}

/** The choice stands in the address and adds no step to the history. */
function useFolderTab() {
  const [query, setQuery] = useSearchParams()
  const tab: FolderTab = FOLDER_TABS.find(({ id }) => id === query.get('tab'))?.id ?? 'overview'
  function selectTab(id: FolderTab) {
    const next = new URLSearchParams(query)
    if (id === 'overview') next.delete('tab')
    else next.set('tab', id)
    setQuery(next, { replace: true })
  }
  return { tab, selectTab }
}

async function exportFolder(folderId: string, format: 'docx' | 'pdf'): Promise<void> {
  toastExportResult(await kestrane.exportFolder(folderId, format))
}

async function exportAnonymized(folderId: string, format: 'docx' | 'pdf'): Promise<void> {
  toastExportResult(await kestrane.exportFolderAnonymized(folderId, format))
}

function FolderMenu({ detail: { folder }, reload }: { detail: FolderDetail; reload: () => void }) {
  const navigate = useNavigate()
  const [isEditing, setEditing] = useState(false)
  const [remove] = useAction(async () => {
    if (!(await confirmFolderDeletion(folder))) return
    await kestrane.deleteFolder(folder.id)
    toast('案件夹已删除')
    void navigate('/folders')
  }, '案件夹没有删除，请再试一次')
  return (
    <>
      <ActionMenu
        label="案件夹操作"
        icon={<Ellipsis />}
        items={[
          { label: '编辑', onSelect: () => setEditing(true) },
          { label: '删除', isDanger: true, onSelect: () => void remove() },
        ]}
      />
      {isEditing && (
        <FolderEditDialog
          folder={folder}
          onClose={() => setEditing(false)}
          onSaved={() => {
            setEditing(false)
            reload()
          }}
        />
      )}
    </>
  )
}

/** A description may be the whole story of the case: its deadlines have to be in sight below. */
const MAX_DESCRIPTION_CHARS = 150

function folderSubtitle(detail: FolderDetail): string {
  const { folder, articles, notes } = detail
  const [next] = pickUrgent(openDates(detail), 1)
  const doubt = next && (findRecomputed(next.explain) || next.overtaken) ? '，请核对' : ''
  const name = next?.kind === 'anchor' ? next.title : '最近期限'
  const deadline = next && `${name} ${next.date}（${dueLabel(next)}${doubt}）`
  const state = [deadline, clipExcerpt(folder.description, MAX_DESCRIPTION_CHARS)].filter(Boolean)
  const counts = `${articles.length} 条法条 · ${notes.length} 条笔记`
  return [...(state.length > 0 ? state : ['案件研究材料']), counts].join(' · ')
}
