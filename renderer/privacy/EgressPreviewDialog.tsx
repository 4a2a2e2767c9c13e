// Shows a request that waits for the user's word: what will be sent, what was replaced, and what still looks like a name.

import { type MouseEvent, useEffect, useRef, useState } from 'react'
import type { EgressDecision, HeldPreview } from '../../shared/privacy/egress'
import { Hint } from '../ui/arrangement'
import { Button } from '../ui/Button'
import { Disclosure } from '../ui/Disclosure'
import { Modal } from '../ui/Modal'
import { maskCountsText, NOTHING_REPLACED } from './maskCounts'
import { MaskRiskList } from './parts/MaskRiskList'
import { OutgoingText } from './parts/OutgoingText'
import { RisksNotice } from './parts/RisksNotice'
import { SensitiveCategoryHits } from './parts/SensitiveCategoryHits'
import { remedyFor } from './parts/TermActions'
import { usePrivacyQuestion } from './usePrivacyQuestion'
import styles from './EgressPreviewDialog.module.css'

/** Mounted once a window. */
export function EgressPreviewDialog() {
  const { question, close } = usePrivacyQuestion('onEgressPreview')
  if (!question) return null
  function answer(decision: EgressDecision) {
    if (question) void kestrane.respondEgressPreview(question.id, decision)
    close()
  }
  // What was done for one request says nothing of the next.
  return <HeldRequest key={question.id} preview={question} onAnswer={answer} />
}

type HeldRequestProps = { preview: HeldPreview; onAnswer: (decision: EgressDecision) => void }

function HeldRequest({ preview, onAnswer }: HeldRequestProps) {
  const { feature, askedBy, heldFor, host, risks, categories, isReworked } = preview
  const [name = '', step] = feature.split('·')
  const head = askedBy === 'assistant' ? '办案助手' : name
  const [isReworkOffered, setReworkOffered] = useState(false)
  // A copy for others goes into a file.
  const act = host ? '发送' : '导出'
  /** The second click of a double click was meant for the request that stood here before. */
  const answerBy = (decision: EgressDecision) => (event: MouseEvent) => event.detail < 2 && onAnswer(decision)

  return (
    <Modal
      title={`${heldFor === 'risks' ? '已暂停' : `${act}前确认`} · ${head}`}
      width={680}
      onClose={() => onAnswer('cancel')}
      footer={
        <>
          <Hint>{approvalHint(heldFor, head)}</Hint>
          <Button onClick={answerBy('cancel')}>取消{act}</Button>
          {isReworkOffered ? (
            <>
              <Button onClick={answerBy('send')}>仍按原样{act}</Button>
              <Button variant="primary" onClick={answerBy('rework')}>
                重新脱敏并再看一遍
              </Button>
            </>
          ) : (
            <Button variant="primary" onClick={answerBy('send')}>
              确认{act}
            </Button>
          )}
        </>
      }
    >
      <FocusedText>
        {heldFor === 'first' && (
          <p>
            这一次停下来，是请你亲眼核对实际发出的内容——替换是否到位，
            <strong>下面就是模型将要收到的那份文本</strong>。 确认一次之后不再主动打断。
          </p>
        )}
        <p>
          {step && (
            <>
              <strong>{step}</strong>，
            </>
          )}
          {host && (
            <>
              即将发往 <strong className={styles.host}>{host}</strong>；
            </>
          )}
          {describeMasking(preview)}
        </p>
      </FocusedText>
      {risks.length > 0 && (
        <section>
          <RisksNotice count={risks.length}>
            ——这些词看着像当事人却没被换掉，所以在{act}前停了一下。
            {remedyFor({ isPlain: !risks.some(({ canAddTerm }) => canAddTerm) })}后点「重新脱敏」，
            <strong>本次就生效</strong>。
          </RisksNotice>
          <MaskRiskList risks={risks} onAdded={() => setReworkOffered(true)} />
        </section>
      )}
      <SensitiveCategoryHits hits={categories} />
      <Disclosure
        label={`查看将要${host ? '发出' : act}的全文`}
        openLabel="收起正文"
        isOpenAtFirst={heldFor === 'first' || isReworked}
      >
        <div className={styles.fullText}>
          <OutgoingText
            audit={preview}
            shownMaterial={preview.shownPayload}
            className={styles.payload}
            onAdded={() => setReworkOffered(true)}
          />
        </div>
      </Disclosure>
    </Modal>
  )
}

function describeMasking({ counters, isPlain, host }: HeldPreview): string {
  const counts = maskCountsText(counters)
  if (isPlain) {
    const hidden = counts === NOTHING_REPLACED ? '' : `，只隐去了${counts}`
    return `「发送前脱敏」已关闭，以下内容未脱敏${hidden}。`
  }
  if (counts === NOTHING_REPLACED) return '本次没有需要替换的内容。'
  return `本机已替换 ${counts}，${host ? '模型' : '对方'}看到的是化名。`
}

function approvalHint(heldFor: HeldPreview['heldFor'], head: string): string {
  switch (heldFor) {
    case 'risks':
      return '确认后同一批词不再打断'
    case 'first':
      return '确认后不再主动打断；发现疑似遗漏时仍会暂停（设置 → 隐私与安全 可调）'
    case 'always':
      return `确认后「${head}」本次不再询问`
  }
}

/** The dialog opens while the user may be typing: what is typed then must neither answer it nor go on behind it. */
function FocusedText({ children }: { children: React.ReactNode }) {
  const text = useRef<HTMLDivElement>(null)
  useEffect(() => text.current?.focus({ preventScroll: true }), [])
  return (
    <div ref={text} tabIndex={-1} className={styles.text}>
      {children}
    </div>
  )
}
