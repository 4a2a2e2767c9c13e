import { FileText, Paperclip, Plus } from 'lucide-react'
import { type ChangeEvent, type ComponentProps, type RefObject, useRef } from 'react'
import { MAX_ATTACHMENT_CHARS } from '../../../shared/questions/lawQuestion'
import { TierSelector } from '../../ai/TierSelector'
import { pathOf } from '../../base/fileDrops'
import { Hint } from '../../ui/arrangement'
import { IconButton } from '../../ui/Button'
import { Chip } from '../../ui/Chips'
import { Composer } from '../../ui/Composer'
import { Spinner } from '../../ui/LoadingScreen'
import { stopQuestion, useQuestionInput, useQuestions } from '../questionStore'
import { ATTACHABLE_EXTENSIONS, attachFile, stopFileReading, useFileReading } from './attachFile'
import styles from './talk.module.css'

type QaComposerProps = {
  ref: RefObject<HTMLTextAreaElement | null>
  isFollowUp: boolean
  tier: ComponentProps<typeof TierSelector>
  onSend: (question: string) => void
  onNewTalk?: () => void
}

export function QaComposer({ ref, isFollowUp, tier, onSend, onNewTalk }: QaComposerProps) {
  const input = useQuestionInput('talk')
  const attachment = useQuestions((state) => state.attachment)
  const isBusy = useQuestions((state) => state.running.talk !== undefined)
  const picker = useRef<HTMLInputElement>(null)
  const isAttaching = useFileReading(({ path }) => path !== null)
  function takeFile({ target }: ChangeEvent<HTMLInputElement>) {
    const [chosen] = target.files ?? []
    if (chosen) void attachFile(pathOf(chosen))
    // The same file can be chosen again.
    target.value = ''
  }
  function send() {
    input.forget()
    onSend(input.value)
  }
  return (
    <div>
      {isAttaching && (
        <div className={styles.attachment}>
          <Chip
            icon={<Spinner />}
            label="正在读附件，读完就能提问"
            removeLabel="不附这个文件"
            onRemove={stopFileReading}
          />
        </div>
      )}
      {attachment && !isAttaching && (
        <div className={styles.attachment}>
          <Chip
            icon={<FileText />}
            label={attachment.name}
            removeLabel="移除附件"
            onRemove={() => useQuestions.setState({ attachment: null })}
          />
          {attachment.text.trim().length > MAX_ATTACHMENT_CHARS && (
            <Hint>文件较长，只会读前 {MAX_ATTACHMENT_CHARS.toLocaleString('en-US')} 字。</Hint>
          )}
        </div>
      )}
      <Composer
        ref={ref}
        label="输入法律问题"
        placeholder={isFollowUp ? '继续追问…' : '用自然语言提问，例如：试用期最长可以约定多久？'}
        value={input.value}
        onChange={input.type}
        sendLabel="提问"
        onSend={send}
        onStop={() => stopQuestion('talk')}
        isBusy={isBusy}
        canSend={input.value.trim() !== '' && !isAttaching}
        hint={isFollowUp ? '追问会带上上一轮回答 · Enter 发送' : 'Enter 发送'}
        tools={
          <>
            {onNewTalk && (
              <IconButton icon={<Plus />} label="新建对话" isSmall className={styles.newTalk} onClick={onNewTalk} />
            )}
            <IconButton
              icon={<Paperclip />}
              label="附上文件或截图"
              isSmall
              isDisabled={isBusy || isAttaching}
              onClick={() => picker.current?.click()}
            />
            <input
              ref={picker}
              type="file"
              hidden
              accept={ATTACHABLE_EXTENSIONS.join()}
              aria-label="附件"
              onChange={takeFile}
            />
            <TierSelector {...tier} />
          </>
        }
      />
    </div>
  )
}
