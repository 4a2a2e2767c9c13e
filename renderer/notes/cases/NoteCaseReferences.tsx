// The case references on a note's card: the last three, and the way to all.

import { Plus } from 'lucide-react'
import { useAnswer } from '../../base/useAnswer'
import { Button, IconButton } from '../../ui/Button'
import { CaseReferenceCard } from './CaseReferenceCard'
import { CaseReferenceForm } from './CaseReferenceForm'
import { useCaseReferenceForm } from './useCaseReferenceForm'
import styles from './cases.module.css'

const SHOWN_COUNT = 3

export function NoteCaseReferences({ noteId, onViewAll }: { noteId: string; onViewAll?: () => void }) {
  const { value, reload } = useAnswer('caseReferencesForNote', noteId)
  const references = value ?? []
  const form = useCaseReferenceForm(noteId, references, reload)
  return (
    // biome-ignore lint/a11y: it takes no click, it only keeps them from the card.
    <section className={styles.references} onClick={(event) => event.stopPropagation()}>
      <header>
        <h3>
          关联案例
          {references.length > 0 && ` ${references.length}`}
        </h3>
        {!form.isOpen && <IconButton icon={<Plus />} label="添加关联案例" isSmall onClick={form.create} />}
      </header>
      {form.isOpen ? (
        <CaseReferenceForm
          key={form.edited?.id}
          noteId={noteId}
          caseReference={form.edited}
          takesFocus={form.takesFocus}
          onCancel={form.close}
          onSaved={form.finish}
        />
      ) : (
        references
          .slice(0, SHOWN_COUNT)
          .map((reference) => (
            <CaseReferenceCard
              key={reference.id}
              caseReference={reference}
              onEdit={() => form.edit(reference)}
              onDeleted={reload}
            />
          ))
      )}
      {!form.isOpen && onViewAll && references.length > SHOWN_COUNT && (
        <Button variant="quiet" isSmall onClick={onViewAll}>
          查看全部 {references.length} 个案例
        </Button>
      )}
    </section>
  )
}
