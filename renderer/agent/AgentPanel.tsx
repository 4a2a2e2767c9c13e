// The assistant beside every page. Closed it shows nothing, while its run goes on.

import { Sparkles, X } from 'lucide-react'
import { useEffect, useLayoutEffect, useRef } from 'react'
import { type AgentBot, MAX_MATERIAL_CHARS } from '../../shared/agent/runs'
import type { AssistantState } from '../base/store'
import { useTyped } from '../base/typedTexts'
import { useAnswer } from '../base/useAnswer'
import { Hint } from '../ui/arrangement'
import { Button, IconButton } from '../ui/Button'
import { Composer } from '../ui/Composer'
import { useLayer } from '../ui/layers'
import { SidePanel } from '../ui/Panes'
import { shortcutLabel } from '../ui/platform'
import {
  type AssistantSubject,
  isBusy,
  isSameSubject,
  retryTask,
  sendTask,
  stopTask,
  useAssistantRun,
} from './assistantRun'
import { ApprovalCard } from './parts/ApprovalCard'
import { RunResult, RunSteps } from './parts/RunView'
import { FolderName, readFileName, SubjectName } from './parts/SubjectName'
import { useApprovalKeys } from './parts/useApprovalKeys'
import styles from './parts/panel.module.css'

type AgentPanelProps = AssistantState & { onClose: () => void }

export function AgentPanel({ isOpen, onClose, bot, folderId, sourceContext }: AgentPanelProps) {
  const { value: bots } = useAnswer('listAgentBots')
  useEffect(() => void kestrane.setAgentVisibility(isOpen), [isOpen])
  if (!isOpen) return null
  const entry = bots?.find(({ id }) => id === bot)?.entry ?? 'assistant'
  const subject = { bot, entry, folderId, sourceContext }
  return <OpenPanel {...{ bots, subject, onClose }} />
}

type OpenPanelProps = Pick<AgentPanelProps, 'onClose'> & {
  bots: AgentBot[] | null
  /** Of the next task. */
  subject: AssistantSubject
}

function OpenPanel({ bots, subject, onClose }: OpenPanelProps) {
  const { value: text, type, forget } = useTyped('task', '')
  const { status, task, approval } = useAssistantRun()
  const isRunning = status === 'running'
  const answer = useApprovalKeys(approval)
  const panel = useRef<HTMLElement>(null)
  useLayer('panel', panel, () => (approval ? answer('deny') : onClose()))
  const field = useRef<HTMLTextAreaElement>(null)
  const { body, noteScroll } = useFollowing()
  useEffect(() => field.current?.focus(), [])

  // While it runs, the panel tells of the run and not of the next task.
  const shown = isRunning && task ? task : subject
  const profile = bots?.find(({ id }) => id === shown.bot)
  function send(prompt: string) {
    if (isBusy()) return
    if (prompt === text) forget()
    void sendTask(prompt, subject)
  }
  return (
    <SidePanel
      ref={panel}
      label="办案助手"
      title={profile?.label ?? '助手'}
      icon={<Sparkles aria-hidden="true" />}
      context={<SubjectName {...shown} />}
      className={styles.dock}
      bodyRef={body}
      onBodyScroll={noteScroll}
      actions={
        <>
          {isRunning && (
            <Button isSmall onClick={() => void stopTask()}>
              停止
            </Button>
          )}
          <IconButton icon={<X />} label="收起助手 (Esc)" isSmall onClick={onClose} />
        </>
      }
      footer={
        <Composer
          ref={field}
          label="交代任务"
          placeholder={`要它做什么？${shortcutLabel('Enter')} 发送`}
          lines={3}
          sendsWithModifier
          sendLabel="交给助手"
          showsSendLabel
          value={text}
          onChange={type}
          isBusy={isRunning}
          onSend={() => send(text)}
        />
      }
    >
      <div aria-live="polite" className={styles.run}>
        <RunSteps isElsewhere={task !== null && !isSameSubject(task, shown)} />
        {status === 'idle' && (
          <>
            <Hint>
              {shown.bot === 'assistant' && '它能查法条、算法定费用、排期限、整理案件材料。'}要改你的数据时会先问你。
            </Hint>
            <Examples examples={profile?.examples ?? []} onSelect={send} />
          </>
        )}
        {!isRunning && <NewMaterial text={subject.sourceContext} sent={task?.sourceContext} />}
        {approval && <ApprovalCard key={approval.seq} approval={approval} onAnswer={answer} />}
        <RunResult />
        {task && !isRunning && (
          <Button isSmall className={styles.retry} onClick={() => void retryTask()}>
            重试任务
          </Button>
        )}
        {task && !isRunning && subject.folderId && subject.folderId !== task.folderId && (
          <Hint>
            下一个任务用于案件「
            <FolderName folderId={subject.folderId} />
            」，重试仍用于原来的。
          </Hint>
        )}
      </div>
    </SidePanel>
  )
}

function Examples({ examples, onSelect }: { examples: readonly string[]; onSelect: (task: string) => void }) {
  return (
    <ul className={styles.examples}>
      {examples.map((example) => (
        <li key={example}>
          <button type="button" onClick={() => onSelect(example)}>
            {example}
          </button>
        </li>
      ))}
    </ul>
  )
}

/** What the next task takes along. */
function NewMaterial({ text, sent }: { text?: string; sent?: string }) {
  if (text === undefined || text === sent) return null
  const fileName = readFileName(text)
  const cut = text.length > MAX_MATERIAL_CHARS ? '（太长，只有前一部分）' : ''
  return (
    <Hint>
      已带入当前页面材料{fileName && `「${fileName}」`}
      {cut}；发送任务后交给模型核对。
    </Hint>
  )
}

const NEAR_END_PX = 200

/** Keeps the end in view: always for a question, else as long as the user stays near it. */
function useFollowing() {
  const run = useAssistantRun()
  const body = useRef<HTMLDivElement>(null)
  const isNearEnd = useRef(true)
  useLayoutEffect(() => {
    if (body.current && (run.approval || isNearEnd.current)) body.current.scrollTop = body.current.scrollHeight
  }, [run])
  function noteScroll() {
    const box = body.current
    if (box) isNearEnd.current = box.scrollHeight - box.scrollTop - box.clientHeight < NEAR_END_PX
  }
  return { body, noteScroll }
}
