// The quick notes that were pasted into each case, with what was made of them and what the lawyer has left out. They stay
// until they are stored: a click beside the dialog takes nothing away.

import { create } from 'zustand'
import type { ShorthandDraft } from '../../shared/questions/shorthandPipeline'
import type { ShorthandTemplateKey } from '../../shared/questions/shorthandPrompts'
import { keepOverReload } from '../ui/pageStorage'

export type ShorthandWork = {
  template: ShorthandTemplateKey
  text: string
  draft: ShorthandDraft | null
  /** Of the draft's items, counted through all groups. */
  unticked: readonly number[]
}

const EMPTY: ShorthandWork = { template: 'intake', text: '', draft: null, unticked: [] }

const useWorks = create<Record<string, ShorthandWork | undefined>>(() => ({}))
keepOverReload('kestrane-shorthand', useWorks)

export function useShorthandWork(folderId: string) {
  const work = useWorks((works) => works[folderId]) ?? EMPTY
  return {
    ...work,
    change: (news: Partial<ShorthandWork>) =>
      useWorks.setState((works) => ({ [folderId]: { ...(works[folderId] ?? EMPTY), ...news } })),
    /** Comes to nothing when the notes were stored meanwhile. */
    takeDraft: (draft: ShorthandDraft) =>
      useWorks.setState((works) => {
        const work = works[folderId]
        return work?.text ? { [folderId]: { ...work, draft, unticked: [] } } : works
      }),
    clear: () => useWorks.setState({ [folderId]: undefined }),
  }
}
