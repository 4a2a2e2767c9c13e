// From a case folder to a document that a court takes: set up, written, finished by hand.

import { useEffect, useEffectEvent, useState } from 'react'
import { useSearchParams } from 'react-router'
import { AskAssistantCard } from '../ai/AskAssistantCard'
import { ModelRequiredRoute } from '../ai/ModelRequiredRoute'
import { useAppStore } from '../base/store'
import { useAnswer } from '../base/useAnswer'
import { Panels } from '../ui/arrangement'
import { LoadingScreen } from '../ui/LoadingScreen'
import { PageHeader } from '../ui/PageHeader'
import { PageScroll } from '../ui/PageScroll'
import { DraftWorkplace } from './document/DraftWorkplace'
import { type OpenDraft, takeUpWords, useDrafts } from './draftStore'
import { saveFields } from './editDraft'
import { openDraftRecord, refreshDraft } from './openDraft'
import { saveRescuedDrafts } from './saveDraft'
import { DraftSetup } from './setup/DraftSetup'
import { RecentDrafts } from './setup/RecentDrafts'

export function DraftingPage() {
  return (
    <ModelRequiredRoute feature="文书起草" kind="draft">
      <Drafting />
    </ModelRequiredRoute>
  )
}

function Drafting() {
  const { value: folders, replace: replaceFolders } = useAnswer('listFolders')
  const draft = useDrafts((state) => state.draft)
  const isSetupOpen = useDrafts((state) => state.isSetupOpen)
  const isChatOpen = useDrafts((state) => state.isChatOpen)
  const isOpening = useDraftAddress(draft)
  useFreshDraft()
  const isSettingUp = isSetupOpen || !draft
  return (
    <PageScroll width={isSettingUp || isChatOpen ? 'workbench' : 'reading'}>
      <PageHeader
        title="文书起草"
        subtitle="以案件夹为材料起草；生成后逐段可改、【待补充】点开就填，定稿不必离开Kestrane。"
      />
      {isOpening && <LoadingScreen />}
      {!isOpening && isSettingUp && <DraftSetup folders={folders} onFoldersChanged={replaceFolders} />}
      {!isOpening && !isSettingUp && <DraftWorkplace draft={draft} folders={folders ?? []} />}
      <AskAboutDraft />
      <RecentDrafts />
    </PageScroll>
  )
}

function AskAboutDraft() {
  const { setup, draft, isSetupOpen } = useDrafts()
  const isSettingUp = isSetupOpen || !draft
  const { facts, demand } = isSettingUp ? setup : draft
  const folderId = (isSettingUp ? setup.folderId : draft.folder.id) || null
  return (
    <Panels>
      <AskAssistantCard
        bot="draft-bot"
        folderId={folderId}
        hint={`问它这类文书要写哪些要素、某一段该怎么写。${isSettingUp ? '' : '草稿的正文它看不到，改正文用「与草稿对话」。'}`}
        sourceContext={facts || demand ? `事实：${facts}\n诉求：${demand}` : undefined}
      />
    </Panels>
  )
}

/** The address names the open draft, so that a restart finds it again. Answers whether it is still on its way. */
function useDraftAddress(draft: OpenDraft | null): boolean {
  const recordId = draft?.hasRecord ? draft.id : undefined
  const [query, setQuery] = useSearchParams()
  const [isOpening, setOpening] = useState(() => query.has('draft') && draft === null)
  const open = useEffectEvent(async () => {
    if (!isOpening) return
    try {
      await openDraftRecord(query.get('draft') ?? '')
    } finally {
      setOpening(false)
    }
  })
  useEffect(() => void open(), [])
  const name = useEffectEvent((openId: string | undefined) => {
    if (query.get('draft') !== (openId ?? null)) setQuery(openId ? { draft: openId } : {}, { replace: true })
  })
  useEffect(() => {
    if (!isOpening) name(recordId)
  }, [recordId, isOpening])
  return isOpening
}

/** Reads the open draft again when the user comes back to it, and leaves none of its editors behind. */
function useFreshDraft(): void {
  const dataVersion = useAppStore((state) => state.dataVersion)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another version of the data is another reading.
  useEffect(() => void refreshDraft(), [dataVersion])
  useEffect(() => {
    void takeUpWords()
    void saveRescuedDrafts()
    return saveFields
  }, [])
}
