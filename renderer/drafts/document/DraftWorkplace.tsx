// The open draft: what can be done with it, its text, and the talk about it.

import { Ellipsis, MessageSquareText, Square, X } from 'lucide-react'
import { useState } from 'react'
import { describeDoubts, listOpenDoubts } from '../../../shared/ai/doubts'
import { tellLawyer } from '../../../shared/ai/leftOut'
import { readEscapes } from '../../../shared/base/markdown'
import { deriveTemplate } from '../../../shared/drafts/deriveTemplate'
import { GAP } from '../../../shared/drafts/draftSlots'
import type { Folder } from '../../../shared/folders/folders'
import { MarkdownWithLawRefs } from '../../library/LawRefText'
import { saveAsNote } from '../../notes/saveAsNote'
import { ActionMenu } from '../../ui/ActionMenu'
import { Hint, toneClass } from '../../ui/arrangement'
import { Beside } from '../../ui/Beside'
import { Button, IconButton, iconButtonClass } from '../../ui/Button'
import { confirmDialog } from '../../ui/ConfirmDialog'
import { classNames } from '../../ui/classNames'
import { copyText } from '../../ui/copyText'
import { Sheet } from '../../ui/Sheet'
import { toast, toastExportResult } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { WorkBar } from '../../ui/WorkBar'
import { DraftChatPanel } from '../chat/DraftChatPanel'
import { closeDraftChat } from '../draftChat'
import { type OpenDraft, useDrafts } from '../draftStore'
import { saveFields } from '../editDraft'
import { closeDraft, deleteOpenDraft, redraft } from '../openDraft'
import { draftMarkdown } from '../saveDraft'
import { stopDraft } from '../writeDraft'
import { DraftDocumentView } from './DraftDocumentView'
import { SaveDraftTemplateDialog } from './SaveDraftTemplateDialog'
import styles from './document.module.css'

type DraftProps = { draft: OpenDraft; folders: Folder[] }

export function DraftWorkplace({ draft, folders }: DraftProps) {
  const { content, isWriting, failure, leftOut } = draft
  const doubt = describeDoubts(listOpenDoubts(draft.doubts, draftMarkdown(draft)))
  const isChatOpen = useDrafts((state) => state.isChatOpen) && content.kind === 'slots' && !isWriting
  const text = (
    <div>
      <Sheet hasText>
        {content.kind === 'slots' ? (
          <>
            {failure && <p className={styles.notice}>{failure}</p>}
            <DraftDocumentView key={draft.id} draft={draft} content={content} folders={folders} />
          </>
        ) : (
          <>
            <p className={styles.notice}>
              {content.isOld
                ? '这份草稿存于旧版本，只保存了成稿文本、没有分段结构，因此不能逐段编辑。重新起草一份即可获得可编辑版本。'
                : '模型这次没有按模板分段，下面是它的原样输出。标题与落款需自行补齐，或重新起草一次。'}
            </p>
            <MarkdownWithLawRefs text={content.text} isLarge isBlue />
          </>
        )}
      </Sheet>
      {doubt && <p className={classNames(styles.footnote, toneClass('warning'))}>{doubt}</p>}
      {!isWriting && (
        <Hint className={styles.footnote}>
          草稿由 AI 依据案件夹材料生成，请逐段核对；蓝色引用在本地法库里有这一条，点开核对；【待补充】处导出 Word
          时标红。
        </Hint>
      )}
      {leftOut.length > 0 && <Hint className={styles.footnote}>{tellLawyer(leftOut)}案情与诉求已全部送出。</Hint>}
    </div>
  )
  return (
    <>
      <DraftBar draft={draft} folders={folders} />
      {isChatOpen ? (
        <Beside>
          {text}
          <DraftChatPanel template={content.template} edits={content.edits} />
        </Beside>
      ) : (
        text
      )}
    </>
  )
}

function DraftBar({ draft, folders }: DraftProps) {
  const { title, content, isWriting, hasRecord } = draft
  const isChatOpen = useDrafts((state) => state.isChatOpen)
  const [isSavingTemplate, setSavingTemplate] = useState(false)
  const [exportDraftToWord] = useAction(async () => {
    const text = takeText({ hasLiterals: true })
    const result = await kestrane.exportDraftDocx(title || '草稿', text)
    toastExportResult(result, text.match(GAP) ? '【待补充】处已标红，请定稿前逐一处理' : undefined)
  }, '没有导出，请再试一次')
  const [saveDraftAsNote] = useAction(async () => {
    await saveAsNote({ title: `[草稿] ${title || '草稿'}`, content: takeText(), tags: ['文书草稿'], articleIds: [] })
  }, '没有存成笔记，请再试一次')
  const [remove] = useAction(async () => {
    if (await confirmDialog(`删除草稿「${title || '未命名草稿'}」？`)) await deleteOpenDraft()
  }, '草稿没有删除，请再试一次')
  async function saveDraftAsTemplate(name: string, freezeSectionIds: string[]) {
    if (content.kind !== 'slots') return
    const template = deriveTemplate({ base: content.template, edits: content.edits, title: name, freezeSectionIds })
    const saved = await kestrane.saveDraftTemplate({ name, baseType: draft.docType, template })
    setSavingTemplate(false)
    toast(`已存为模板「${saved.name}」，下次起草时在「我的模板」里选`, { tone: 'success' })
  }
  function openTemplateDialog() {
    saveFields()
    setSavingTemplate(true)
  }
  const isSlotDraft = content.kind === 'slots'
  return (
    <WorkBar title={title || '未命名草稿'} status={describeState(draft)}>
      <Button
        variant="quiet"
        aria-pressed={isChatOpen}
        title={isChatOpen ? '收起对话栏' : '与草稿对话'}
        disabled={!isSlotDraft || isWriting}
        onClick={() => (isChatOpen ? closeDraftChat() : useDrafts.setState({ isChatOpen: true }))}
      >
        <MessageSquareText />
        与草稿对话
      </Button>
      {isWriting ? (
        <Button onClick={stopDraft}>
          <Square />
          停止
        </Button>
      ) : (
        <Button variant="primary" disabled={!draftMarkdown(draft)} onClick={() => void exportDraftToWord()}>
          导出 Word
        </Button>
      )}
      <ActionMenu
        label="更多"
        icon={<Ellipsis />}
        buttonClassName={iconButtonClass}
        items={[
          { label: '复制全文', onSelect: () => void copyText(readEscapes(takeText()), '已复制') },
          { label: '存为笔记', onSelect: () => void saveDraftAsNote() },
          ...(isSlotDraft ? [{ label: '另存为模板…', onSelect: openTemplateDialog }] : []),
          { label: '重新起草…', onSelect: () => redraft(folders) },
          ...(hasRecord ? [{ label: '删除这份草稿', isDanger: true, onSelect: () => void remove() }] : []),
        ]}
      />
      <IconButton icon={<X />} label="关闭草稿" onClick={closeDraft} />
      {isSavingTemplate && content.kind === 'slots' && (
        <SaveDraftTemplateDialog
          base={content.template}
          edits={content.edits}
          folderId={draft.folder.id}
          onClose={() => setSavingTemplate(false)}
          onSave={saveDraftAsTemplate}
        />
      )}
    </WorkBar>
  )
}

/** The whole draft, with what stands in open editors. */
function takeText(options?: { hasLiterals: boolean }): string {
  saveFields()
  const { draft } = useDrafts.getState()
  return draft ? draftMarkdown(draft, options) : ''
}

function describeState({ content, isWriting, hasRecord }: OpenDraft): string {
  if (content.kind === 'text' && content.isOld) return '历史草稿（旧版存档，只读）'
  if (isWriting) return '正在生成这份文书…'
  return hasRecord ? '改动自动写回存档' : '还没有存档，一有改动就会存下来'
}
