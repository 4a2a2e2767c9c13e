// The court forms that can be filled for a case. What the case knows goes with them.

import { FileX } from 'lucide-react'
import type { FolderDetail } from '../../../shared/folders/folders'
import { describeFormLibrary, describeOwnForms } from '../../../shared/forms/formCorpus'
import type { FormSummary } from '../../../shared/forms/formTypes'
import { useAnswer } from '../../base/useAnswer'
import { Hint } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { EmptyState } from '../../ui/EmptyState'
import { errorMessage } from '../../ui/errorMessage'
import { Panel, PanelHeading } from '../../ui/Panel'
import { Row, Rows } from '../../ui/Rows'
import type { TabProps } from './folderActions'
import styles from './detail.module.css'

export function FolderFormsTab({ detail }: Pick<TabProps, 'detail'>) {
  const { value: forms, error, isWaiting, reload } = useAnswer('listFormTypes', detail.folder.id)
  const official = forms?.filter(({ isOfficial }) => isOfficial) ?? []
  const own = forms?.filter(({ isOfficial }) => !isOfficial) ?? []
  return (
    <>
      <Panel>
        <PanelHeading title="要素式文书" />
        <Hint>
          按要素填，填完导出 Word。
          {describeCarried(detail, forms ?? [])}
        </Hint>
      </Panel>
      {isWaiting && (
        <Panel>
          <Hint>正在读文书模板…</Hint>
        </Panel>
      )}
      {error !== null && !forms && (
        <Panel>
          <EmptyState
            title="文书模板列表没有载入"
            hint={errorMessage(error, '请再试一次。')}
            actions={<Button onClick={reload}>重试</Button>}
          />
        </Panel>
      )}
      {official.length > 0 && (
        <FormList {...describeFormLibrary(official.length)} forms={official} folderId={detail.folder.id} />
      )}
      {own.length > 0 && <FormList {...describeOwnForms(own.length)} forms={own} folderId={detail.folder.id} />}
      {forms?.length === 0 && (
        <Panel>
          <EmptyState
            icon={<FileX />}
            title="没有找到文书模板"
            hint="文书模板随Kestrane一起安装，现在一份也没读到。重新安装Kestrane即可装上，案件夹和笔记不受影响。"
          />
        </Panel>
      )}
    </>
  )
}

function describeCarried({ subjects }: FolderDetail, forms: FormSummary[]): string {
  if (forms.some(({ carriedCount }) => carriedCount)) {
    return '这个案子里已有的当事人、案号、证件号、电话会自动带入，每份文书后面写着带入几项。看不出是谁的，在表单里点一下就能选。'
  }
  if (subjects.length > 0) return '在「材料」的名册里给当事人选好角色，就能自动带入。'
  return '在「材料」的名册里加入当事人、选好角色，就能自动带入；案号可以在「记录」里粘一段速记认出来。'
}

type FormListProps = { heading: string; note: string; forms: FormSummary[]; folderId: string }

function FormList({ heading, note, forms, folderId }: FormListProps) {
  return (
    <Panel>
      <PanelHeading title={heading} />
      <Hint>{note}</Hint>
      <Rows className={styles.forms}>
        {forms.map((form) => (
          <Row
            key={form.id}
            name={form.name}
            to={`/forms/${encodeURIComponent(form.id)}?folder=${encodeURIComponent(folderId)}`}
            place={
              <>
                {describeForm(form)}
                {form.convertedFromDoc && (
                  <>
                    <br />
                    这一类官方只发了旧版 Word，模板是转换来的；递交前建议多看一眼版面。
                  </>
                )}
              </>
            }
          />
        ))}
      </Rows>
    </Panel>
  )
}

function describeForm({ fieldCount, requiredCount, category, carriedCount = 0 }: FormSummary): string {
  return [
    `${fieldCount} 个要素`,
    requiredCount > 0 && `${requiredCount} 项必填`,
    category,
    carriedCount > 0 && `带入 ${carriedCount} 项`,
  ]
    .filter(Boolean)
    .join(' · ')
}
