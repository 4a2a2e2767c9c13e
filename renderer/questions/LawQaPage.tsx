// Questions about the law, answered from the library: the talks on the left, the one at hand in the middle.

import { useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef } from 'react'
import type { AiRecord } from '../../shared/ai/records'
import type { QaEvent, StoredQaAnswer } from '../../shared/questions/lawQuestion'
import { deleteAiRecord } from '../ai/deleteAiRecord'
import { ModelRequiredRoute } from '../ai/ModelRequiredRoute'
import { useAiRecords } from '../ai/useAiRecords'
import { useAnswerTier } from '../ai/useAnswerTier'
import { FileDropZone } from '../base/FileDropZone'
import { listFileNames } from '../base/fileDrops'
import { useAnswer } from '../base/useAnswer'
import { confirmDialog } from '../ui/ConfirmDialog'
import { LoadingScreen } from '../ui/LoadingScreen'
import { Panes } from '../ui/Panes'
import { usePageTitle } from '../ui/pageTitle'
import { truncateCollapsed } from '../ui/text'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { askQaQuestion, forgetUnstored, stopQuestion, useQuestions } from './questionStore'
import { ATTACHMENT_HINT, attachFile, isAttachable, useFileReading } from './talk/attachFile'
import { QaComposer } from './talk/QaComposer'
import { QaStart } from './talk/QaStart'
import { QaTalk } from './talk/QaTalk'
import { ThreadList } from './talk/ThreadList'
import { describeContext, groupQaThreads, type QaThread } from './threads'

export function LawQaPage() {
  return (
    <ModelRequiredRoute feature="法库问答" kind="qa">
      <LawQa />
    </ModelRequiredRoute>
  )
}

const RECORDS_AT_ONCE = 200

function LawQa() {
  usePageTitle('法库问答', '依据本机法库与笔记作答，结论可点回原文')
  const { threads, error, showEarlier, deleteAnswer, deleteThread, storeAgain } = useThreads()
  const shownThread = useQuestions((state) => state.shownThread)
  const running = useQuestions((state) => state.running.talk)
  const isAttaching = useFileReading(({ path }) => path !== null)
  const { tier, setTier, gate } = useAnswerTier('qa')
  const field = useRef<HTMLTextAreaElement>(null)
  const isLoaded = Boolean(threads)
  const isStart = threads?.length === 0 && !running
  // Who opens the page has a question. The first one moves the field to another place, and the hand goes on writing.
  useLayoutEffect(() => {
    const isWriting = document.activeElement?.matches('input, textarea, [contenteditable="true"]')
    if (isLoaded && !isWriting) field.current?.focus({ preventScroll: !isStart })
  }, [isLoaded, isStart])
  if (!threads) return <LoadingScreen error={error} />

  const shownId = shownThread === undefined ? threads[0]?.id : shownThread
  const thread = threads.find(({ id }) => id === shownId)

  function ask(question: string) {
    const threadId = thread?.id ?? `qa-${Date.now().toString(36)}`
    if (!useQuestions.getState().running.talk) useQuestions.setState({ shownThread: threadId })
    askQaQuestion({ place: 'talk', question, threadId, context: describeContext(thread?.entries ?? []), tier })
  }
  /** The last question once more; its earlier answer stays above the new one. */
  function retry({ id, entries }: QaThread) {
    const last = entries.at(-1)
    if (!last) return
    const { question, articleId } = last.answer
    // Its earlier answers are no turns of the talk.
    const turnCount = entries.findLastIndex(({ answer }) => answer.question !== question) + 1
    const context = describeContext(entries.slice(0, turnCount))
    askQaQuestion({ place: 'talk', question, threadId: id, articleId, context, tier, isFresh: true })
  }
  function startTalk() {
    useQuestions.setState({ shownThread: null })
    field.current?.focus()
  }
  function drop([path = '', ...others]: string[]) {
    if (others.length) toast(`一次附上一个文件，这 ${others.length} 个没有附上：${listFileNames(others)}`)
    void attachFile(path)
  }
  const composer = (
    <QaComposer
      ref={field}
      isFollowUp={thread !== undefined && !running}
      tier={{ value: tier, onChange: setTier, ...gate }}
      onSend={ask}
      onNewTalk={threads.length > 0 ? startTalk : undefined}
    />
  )
  return (
    <FileDropZone invitation="松开即可附上文件一起提问" accepts={isAttachable} hint={ATTACHMENT_HINT} onDrop={drop}>
      <Panes>
        {isStart ? (
          <QaStart onAsk={ask}>{composer}</QaStart>
        ) : (
          <>
            <ThreadList
              threads={threads}
              shownId={thread?.id}
              onSelect={(id) => useQuestions.setState({ shownThread: id })}
              onNewTalk={startTalk}
              onDelete={deleteThread}
              onShowEarlier={showEarlier}
            />
            <QaTalk
              thread={thread}
              running={running?.threadId === shownId ? running : undefined}
              isBusy={running !== undefined || isAttaching}
              onAsk={ask}
              onRetry={retry}
              onDelete={deleteAnswer}
              onStoreAgain={storeAgain}
            >
              {composer}
            </QaTalk>
          </>
        )}
      </Panes>
    </FileDropZone>
  )
}

function useThreads() {
  const { value: newest, error, replace, reload: reloadNewest, showEarlier } = useAiRecords('qa', RECORDS_AT_ONCE)
  // So that no talk begins in its middle.
  const { value: rest, reload: reloadRest } = useAnswer(showEarlier ? 'listRestOfQaThreads' : null, newest?.length ?? 0)
  const records = useMemo(() => {
    const known = new Set(newest?.map(({ id }) => id))
    return newest && [...newest, ...(rest ?? []).filter(({ id }) => !known.has(id))]
  }, [newest, rest])
  function reload() {
    reloadNewest()
    reloadRest()
  }
  const unstored = useQuestions((state) => state.unstored)
  const threads = useMemo(() => records && groupQaThreads(records, unstored), [records, unstored])
  const addRecord = (record: AiRecord) => replace((old) => [record, ...old.filter(({ id }) => id !== record.id)])
  const takeAnswer = useEffectEvent((event: QaEvent) => {
    if (event.kind !== 'done' || event.recordId === undefined) return
    const { answer, recordId } = event
    addRecord({ id: recordId, kind: 'qa', title: answer.question, payload: answer, createdAt: answer.answeredAt })
  })
  // The list has an answer in the moment in which its question stops running, so that nothing flickers or jumps.
  useEffect(() => kestrane.onQaProgress((event) => takeAnswer(event)), [])

  async function deleteAnswer(recordId: string) {
    const record = records?.find(({ id }) => id === recordId)
    if (record) await deleteAiRecord(record, reload)
  }
  const [deleteThread] = useAction(async ({ id, title, entries }: QaThread) => {
    const lost = entries.filter(({ recordId }) => !recordId).map(({ answer }) => answer)
    const count = (await kestrane.countQaThread(id)) + lost.length
    const question = `删除对话「${truncateCollapsed(title, 20)}」及其 ${count} 条问答？`
    if (!(await confirmDialog(question))) return
    // Its answer would bring the talk back.
    if (useQuestions.getState().running.talk?.threadId === id) stopQuestion('talk')
    await kestrane.deleteQaThread(id)
    const isGone = new Set(entries.map(({ recordId }) => recordId))
    replace((old) => old.filter((record) => !isGone.has(record.id)))
    // There is room for older talks.
    reload()
    forgetUnstored(lost)
    useQuestions.setState(({ shownThread }) => ({ shownThread: shownThread === id ? undefined : shownThread }))
  }, '对话没有删除，请再试一次')
  async function storeAgain(answer: StoredQaAnswer) {
    addRecord(await kestrane.saveAiRecord('qa', answer.question, answer))
    forgetUnstored([answer])
  }
  return { threads, error, showEarlier, deleteAnswer, deleteThread, storeAgain }
}
