// The draft as one document, slot by slot: fixed lines, the lawyer's blanks, and the sections of the model.

import { ChevronDown } from 'lucide-react'
import { useRef } from 'react'
import { countGaps, draftProgress, resolveSlots } from '../../../shared/drafts/draftSlots'
import type { AiSlot } from '../../../shared/drafts/draftTemplate'
import type { Folder } from '../../../shared/folders/folders'
import { LawRefsProvider } from '../../library/LawRefText'
import { collectFolderMaterials } from '../collectMaterials'
import { type DraftContent, findDraft, type OpenDraft } from '../draftStore'
import { findFolder } from '../openDraft'
import { startRegeneration } from '../rewriteJobs'
import { DraftAiSection } from './DraftAiSection'
import { DraftBlankField } from './DraftBlankField'
import { DraftFixedLine } from './DraftFixedLine'
import { TemplateLawRef } from './TemplateLawRef'
import styles from './document.module.css'

type DraftDocumentViewProps = {
  draft: OpenDraft
  content: Extract<DraftContent, { kind: 'slots' }>
  folders: Folder[]
}

export function DraftDocumentView({ draft, content: { template, edits }, folders }: DraftDocumentViewProps) {
  const box = useRef<HTMLDivElement>(null)
  const { isWriting, writtenSection } = draft
  const slots = resolveSlots(template, edits, { isStreaming: isWriting })
  const { edited } = draftProgress(slots)
  const gaps = countGaps(slots)
  const folder = findFolder(folders, draft)

  async function regenerate(slot: AiSlot) {
    // With the facts of this draft, whatever stands in the setup.
    const materials = folder && (await collectFolderMaterials(folder, draft))
    // Another draft may be open by now.
    if (materials && findDraft(draft.id)) startRegeneration(template, slot, materials)
  }
  function showFirstGap() {
    box.current?.querySelector('[data-gap]')?.scrollIntoView({ behavior: 'smooth', block: 'center' })
  }

  return (
    <LawRefsProvider isBlue>
      <div ref={box} className={styles.draft}>
        <p className={styles.state}>
          {gaps > 0 ? (
            <button type="button" onClick={showFirstGap}>
              还差 {gaps} 处待补充
              <ChevronDown />
            </button>
          ) : (
            <span>待补充已填完</span>
          )}
          {edited > 0 && <span>已改 {edited} 处</span>}
          {template.lawRef && (
            <span>
              结构依据 <TemplateLawRef lawRef={template.lawRef} />
            </span>
          )}
        </p>
        {slots.map((item, index) => {
          const { slot } = item
          // biome-ignore lint/suspicious/noArrayIndexKey: the slots of a template keep their places.
          if (slot.kind === 'fixed') return <DraftFixedLine key={index} text={slot.text} />
          if (slot.kind === 'blank') return <DraftBlankField key={slot.id} slot={slot} item={item} />
          return (
            <DraftAiSection
              key={slot.id}
              slot={slot}
              item={item}
              docTitle={template.title}
              isLocked={isWriting}
              isBeingWritten={isWriting && slot.id === writtenSection}
              onRegenerate={folder && (() => regenerate(slot))}
            />
          )
        })}
      </div>
    </LawRefsProvider>
  )
}
