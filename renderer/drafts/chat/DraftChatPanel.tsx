// The talk about the draft beside it. What a reply proposes for a section can be put into the text.

import { useRef } from 'react'
import { DRAFT_CHAT_SUGGESTIONS, readDraftReply } from '../../../shared/drafts/draftChatPrompts'
import { comparableText } from '../../../shared/drafts/draftRewrite'
import type { DraftEdits } from '../../../shared/drafts/draftSlots'
import type { DraftTemplate } from '../../../shared/drafts/draftTemplate'
import { useStreamAutoScroll } from '../../ai/useStreamAutoScroll'
import { useTyped } from '../../base/typedTexts'
import { MarkdownWithLawRefs } from '../../library/LawRefText'
import { Hint, toneClass } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Composer } from '../../ui/Composer'
import { Answer, Question } from '../../ui/Conversation'
import { MarkdownView } from '../../ui/MarkdownView'
import { SidePanel } from '../../ui/Panes'
import { Proposal } from '../../ui/Proposal'
import { askAboutDraft, type DraftChatTurn, stopDraftChat, useDraftChat } from '../draftChat'
import { useDrafts } from '../draftStore'
import { adoptText } from '../editDraft'
import styles from './chat.module.css'

type DraftChatPanelProps = { template: DraftTemplate; edits: DraftEdits }

export function DraftChatPanel({ template, edits }: DraftChatPanelProps) {
  const { turns, answer } = useDraftChat()
  const draftId = useDrafts(({ draft }) => draft?.id)
  const question = useTyped(`draft-question ${draftId}`, '')
  const pane = useRef<HTMLDivElement>(null)
  const isBusy = answer !== null
  function send() {
    question.forget()
    askAboutDraft(template, question.value)
  }
  const { handleScroll } = useStreamAutoScroll(pane, answer, isBusy)
  return (
    <SidePanel
      title="与草稿对话"
      bodyRef={pane}
      onBodyScroll={handleScroll}
      footer={
        <Composer
          label="与草稿对话"
          placeholder="问它这份文书…（回车发送）"
          value={question.value}
          onChange={question.type}
          onSend={send}
          onStop={stopDraftChat}
          isBusy={isBusy}
        />
      }
    >
      {turns.length === 0 && !isBusy && (
        <>
          <Hint>问它这份文书还缺什么、某一段怎么改。它提出改写时，下面会出现对照和「应用到正文」。</Hint>
          <div className={styles.suggestions}>
            {DRAFT_CHAT_SUGGESTIONS.map((suggestion) => (
              <Button key={suggestion} isSmall onClick={() => askAboutDraft(template, suggestion)}>
                {suggestion}
              </Button>
            ))}
          </div>
        </>
      )}
      {turns.map((turn) =>
        turn.role === 'user' ? (
          <Question key={turn.id}>{turn.content}</Question>
        ) : (
          <Reply key={turn.id} template={template} edits={edits} turn={turn} />
        ),
      )}
      {isBusy && (
        <Answer>
          {answer ? <MarkdownView text={answer} isStreaming /> : <Hint>正在通读这份《{template.title}》…</Hint>}
        </Answer>
      )}
    </SidePanel>
  )
}

function Reply({ template, edits, turn: { content, notice, doubts } }: DraftChatPanelProps & { turn: DraftChatTurn }) {
  const { prose, proposals } = readDraftReply(template, content)
  return (
    <Answer>
      {prose && <MarkdownWithLawRefs text={prose} isBlue />}
      {proposals.map(({ id, title, text }) => (
        <SuggestedSectionRewrite
          key={id}
          title={title}
          before={edits.sections[id] ?? ''}
          after={text}
          onApply={() => adoptText(id, () => text, { doubts })}
        />
      ))}
      {notice && <p className={toneClass('warning')}>{notice}</p>}
    </Answer>
  )
}

type SuggestedSectionRewriteProps = { title: string; before: string; after: string; onApply: () => void }

function SuggestedSectionRewrite({ title, before, after, onApply }: SuggestedSectionRewriteProps) {
  return (
    <Proposal
      title={`建议改写「${title}」`}
      before={comparableText(before)}
      after={comparableText(after)}
      actions={
        <Button isSmall disabled={before.trim() === after.trim()} onClick={onApply}>
          应用到正文
        </Button>
      }
    />
  )
}
