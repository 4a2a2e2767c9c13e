import { useNavigate } from 'react-router'
import type { QaSource } from '../../../shared/library/search'
import { toast } from '../../ui/toast'

/** A recorded case stands in its note. */
export function useOpenMaterial(): (source: QaSource) => void {
  const navigate = useNavigate()
  return ({ kind, targetId }) => {
    if (kind === 'article') return void navigate(`/article/${encodeURIComponent(targetId)}`)
    if (kind === 'case') return void navigate(`/case/${encodeURIComponent(targetId)}`)
    if (kind === 'gazetteCase') return void navigate(`/gazette-case/${encodeURIComponent(targetId)}`)
    if (targetId.startsWith('attachment:')) return toast('附件没有存进Kestrane，请打开你电脑上原来的文件')
    void navigate('/notes', { state: { focusNoteId: targetId } })
  }
}
