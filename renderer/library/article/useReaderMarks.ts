// What the user and the case library have attached to the articles of a law, grouped by article. Groups that are as before
// stay the same objects, so that only the cards that changed are drawn again.

import { useEffect, useEffectEvent, useMemo, useRef } from 'react'
import type { Article, ArticleRelationLists } from '../../../shared/library/laws'
import type { Highlight, Note } from '../../../shared/notes/notes'
import { keepEqual } from '../../base/keepEqual'
import { useAppStore } from '../../base/store'
import { useAnswer } from '../../base/useAnswer'
import { changedNotes } from '../../notes/changedNotes'
import { NOTE_DRAFTS, takeUpQuickNotes } from '../../notes/useNoteDraft'
import { sortNotes } from '../reading/sortNotes'

export const NO_RELATIONS: ArticleRelationLists = { outgoing: [], incoming: [] }
export const NONE: never[] = []

type Groups<Item> = Record<string, Item[] | undefined>

export function useReaderMarks(lawId: string | undefined, articles: readonly Article[]) {
  const noteSort = useAppStore((state) => state.noteSort)
  const wanted = lawId ?? ''
  const notes = useAnswer(lawId ? 'listNotes' : null, wanted)
  const highlights = useAnswer(lawId ? 'listHighlights' : null, wanted)
  const relations = useAnswer(lawId ? 'articleRelationsForLaw' : null, wanted)
  const guidingCases = useAnswer(lawId ? 'guidingCaseLinksForLaw' : null, wanted)
  const gazetteCases = useAnswer(lawId ? 'gazetteCaseLinksForLaw' : null, wanted)

  const drafts = useAnswer('listTypedPlaces', NOTE_DRAFTS)
  const showQuickNotes = useEffectEvent(() => void takeUpQuickNotes().then(drafts.reload))
  useEffect(() => showQuickNotes(), [])

  const sorted = useMemo(() => sortNotes(notes.value ?? NONE, articles, noteSort), [notes.value, articles, noteSort])
  return {
    notes: sorted,
    /** Until then nobody may say that there are none. */
    areNotesRead: notes.value !== null,
    areRelationsRead: relations.value !== null,
    notesByArticle: useGroups<Note>(sorted, (note) => note.linkedArticleIds),
    highlightsByArticle: useGroups<Highlight>(highlights.value ?? NONE, ({ articleId }) => [articleId]),
    relationsByArticle: (relations.value ?? {}) as Record<string, ArticleRelationLists | undefined>,
    guidingCasesByArticle: useGroups(guidingCases.value ?? NONE, ({ articleId }) => [articleId]),
    gazetteCasesByArticle: useGroups(gazetteCases.value ?? NONE, ({ articleId }) => [articleId]),
    draftPlaces: drafts.value ?? NONE,
    reloadDrafts: drafts.reload,
    changeNote: (noteId: string, note: Note | null) => notes.replace((old) => changedNotes(old, noteId, note)),
    reloadRelations: relations.reload,
    replaceHighlights: highlights.replace,
  }
}

function useGroups<Item>(items: readonly Item[], articleIdsOf: (item: Item) => string[]): Groups<Item> {
  const last = useRef<Groups<Item>>({})
  // biome-ignore lint/correctness/useExhaustiveDependencies: the same items belong to the same articles.
  return useMemo(() => {
    const groups: Record<string, Item[]> = {}
    for (const item of items) {
      for (const articleId of articleIdsOf(item)) {
        groups[articleId] ??= []
        groups[articleId].push(item)
      }
    }
    last.current = keepEqual(last.current, groups)
    return last.current
  }, [items])
}
