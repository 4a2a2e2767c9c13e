import { OWN_FORMS_NOTE } from '../../../shared/forms/formCorpus'
import { isOfficialForm } from '../../../shared/forms/formTypes'
import { Hint } from '../../ui/arrangement'
import { Pane } from '../../ui/Panes'
import { useDraft } from '../formDrafts'
import styles from './filling.module.css'

/** What the exported file will say. */
export function FormPreview({ draftId }: { draftId: string }) {
  const preview = useDraft(draftId, ({ session }) => session.preview) ?? ''
  const schema = useDraft(draftId, ({ session }) => session.schema)
  return (
    <Pane label="预览" kind="fixed" head={<h2>预览</h2>}>
      {preview.split('\n\n').map((block, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the blocks of a form never change their places.
        <div key={index} className={styles.block}>
          {block.split('\n').map((line, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: nor do its lines.
            <p key={place}>{line}</p>
          ))}
        </div>
      ))}
      <Hint>
        预览只读文字。
        {schema && isOfficialForm(schema)
          ? '导出时用的是人民法院的官方示范文本原件，排版与官方一致。'
          : `导出的是${OWN_FORMS_NOTE}`}
      </Hint>
    </Pane>
  )
}
