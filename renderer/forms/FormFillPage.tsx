// A court form, filled field by field: on the left the document it is taken from, in the middle the fields, on the right the
// text as it will be exported.

import { useEffect, useEffectEvent, useRef } from 'react'
import { useNavigate, useParams, useSearchParams } from 'react-router'
import { useAppStore } from '../base/store'
import { errorMessage } from '../ui/errorMessage'
import { LoadingScreen } from '../ui/LoadingScreen'
import { PageFill, Panes } from '../ui/Panes'
import { usePageHeading } from '../ui/pageTitle'
import { toast } from '../ui/toast'
import { FormHeader } from './filling/FormHeader'
import { FormPreview } from './filling/FormPreview'
import { FormSheet } from './filling/FormSheet'
import { FormSourcePane } from './filling/FormSourcePane'
import { draftIdOf, hasDraft, hasOwnValues, openForm, readForm, useDraft } from './formDrafts'
import styles from './FormFillPage.module.css'

export function FormFillPage() {
  const { formId = '' } = useParams()
  const [query] = useSearchParams()
  const folderId = query.get('folder') ?? undefined
  const backRoute = folderId ? `/folder/${folderId}?tab=documents` : '/folders'
  const draftId = draftIdOf(formId, folderId)
  const name = useDraft(draftId, ({ session }) => session.schema.name)
  usePageHeading(name ?? '要素式文书')
  useOpenForm(formId, folderId, backRoute)
  if (name === undefined) return <LoadingScreen />
  return (
    <PageFill isWide>
      <FormHeader draftId={draftId} backRoute={backRoute} />
      <Panes className={styles.panes}>
        <FormSourcePane draftId={draftId} />
        <FormSheet key={draftId} draftId={draftId} />
        <FormPreview draftId={draftId} />
      </Panes>
    </PageFill>
  )
}

function useOpenForm(formId: string, folderId: string | undefined, backRoute: string): void {
  const navigate = useNavigate()
  const leave = useEffectEvent((error: unknown) => {
    toast(errorMessage(error, '这类文书打不开'), { tone: 'danger' })
    void navigate(backRoute)
  })
  // A lock ends the effect, and the visit goes on afterwards.
  const visited = useRef('')
  useEffect(() => {
    let isShown = true
    const draftId = draftIdOf(formId, folderId)
    const isNewVisit = visited.current !== draftId
    visited.current = draftId
    openForm(formId, folderId).then(
      (session) => {
        if (isShown && isNewVisit && !folderId && hasOwnValues(draftId)) {
          toast('这里还是上次填的内容。换一个案子，先点「清空」。')
        }
        if (!isShown || !session) return
        const { carried, fixed } = session
        if (carried.length > 0) toast(`已从案件夹带入 ${carried.length} 项要素`, { tone: 'success' })
        if (fixed.length > 0) toast(`代理人那 ${fixed.length} 项按设置里的固定信息填好了`, { tone: 'success' })
      },
      (error) => {
        if (isShown) leave(error)
      },
    )
    return () => {
      isShown = false
    }
  }, [formId, folderId])
  const dataVersion = useAppStore((state) => state.dataVersion)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another version of the data may hold what another window typed.
  useEffect(() => {
    if (hasDraft(draftIdOf(formId, folderId))) void readForm(formId, folderId)
  }, [dataVersion])
}
