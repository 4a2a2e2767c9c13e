// The reader's state and what can be done in it.

import { type RefObject, useEffect, useRef, useState } from 'react'
import { useNavigate } from 'react-router'
import type { Article } from '../../../shared/library/laws'
import type { ResolvedLawRef } from '../../../shared/library/search'
import type { Note } from '../../../shared/notes/notes'
import { interpretPassage } from '../../questions/ArticleQaPanel'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { useStableActions } from '../../ui/useStableActions'
import { lawRefTargetPath } from '../LawRefLink'
import type { CardActions, PanelTab } from '../reading/ArticleReadingCard'
import { useSteadyPlace } from '../reading/useSteadyPlace'
import { articleAnchor } from './ArticleNotesPanel'
import { useComposeSignal, useReaderAddress, useReaderKeys } from './readerAddress'
import { CLOSED_PANEL, showNotes, showReference } from './readerPanel'
import { useSelectionTools } from './SelectionTools'
import type { SelectionCapture } from './selection'
import type { useReaderLaw } from './useReaderLaw'
import { useReaderMarks } from './useReaderMarks'
import { useScrollSpy } from './useScrollSpy'

type ReaderLaw = ReturnType<typeof useReaderLaw>

export type ReaderInput = {
  law: ReaderLaw & NonNullable<ReaderLaw['shown']>
  /** At hand. */
  article: Article
  /** Named by the address. */
  articleId: string
}

export function useReader({ law, article, articleId }: ReaderInput, column: RefObject<HTMLElement | null>) {
  const navigate = useNavigate()
  const marks = useReaderMarks(article.lawId, law.articles)
  const selection = useSelectionTools({ marks, onRelate: relate, onInterpret: interpret })
  const place = useSteadyPlace(column, () => document.getElementById(article.id))
  useScrollSpy(column, law.articles, place.isHeld, activate)
  const [panel, setPanel] = useState(CLOSED_PANEL)
  const [revised, setRevised] = useState<Article | null>(null)
  const noteCards = useRef(new Map<string, HTMLElement>())
  const [noteIds, setNoteIds] = useState<{ active?: string; preview?: string }>({})

  function activate(id: string) {
    if (id !== article.id) selection.dismiss()
    law.setCurrentId(id)
  }
  function activateByHand({ id }: Article) {
    const card = document.getElementById(id)
    if (card) place.keep(card)
    activate(id)
  }
  const { reloadDrafts } = marks
  const composedId = panel.composed?.articleId
  // Whoever leaves a composer sees where its words wait.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another composer is the reason to look again.
  useEffect(() => reloadDrafts(), [composedId])
  const openTab = (tab: PanelTab) => setPanel((old) => ({ ...old, tab }))
  function composeNote(anchor = articleAnchor(article)) {
    selection.dismiss()
    setPanel((old) => showNotes(old, anchor))
  }
  function openArticle(id: string) {
    selection.dismiss()
    if (id !== articleId) void navigate(`/article/${id}`)
    else showArticle(id)
  }
  function showArticle(id: string) {
    law.setCurrentId(id)
    place.show(() => document.getElementById(id))
  }
  function openLawRef(target: ResolvedLawRef) {
    if (target.articleId) setPanel((old) => showReference(old, target))
    else void kestrane.openReferenceWindow(lawRefTargetPath(target))
  }
  function relate({ articleId: source, displayNumber, text: quote, startOffset }: SelectionCapture) {
    setPanel((old) => {
      const searchKey = (old.relation?.searchKey ?? 0) + 1
      const relation = { articleId: source, displayNumber, quote, startOffset, searchKey }
      return { ...old, tab: 'relations', relation }
    })
  }
  function interpret({ articleId: source, text }: SelectionCapture) {
    void interpretPassage(source, text, panel.tab === 'ai')
    openTab('ai')
  }
  function focusNote(noteId: string) {
    setPanel((old) => showNotes(old))
    setNoteIds({ active: noteId })
    // Once the panel is drawn.
    setTimeout(() => noteCards.current.get(noteId)?.scrollIntoView({ block: 'center' }), 100)
  }
  function showAnchor(noteId: string) {
    setNoteIds({ active: noteId })
    place.show(() => document.querySelector(`[data-note-anchor="${noteId}"]`), 'center')
  }
  /** A note on several articles, after a comparison of laws, leaves the reader in the law at hand. */
  function openNoteAnchor({ id, linkedArticleIds }: Note) {
    const [first] = linkedArticleIds
    if (first === undefined) return
    setPanel((old) => ({ ...old, tab: null, casesNoteId: null }))
    if (linkedArticleIds.some((linkedId) => law.byId.has(linkedId))) showAnchor(id)
    else void navigate(`/article/${first}`, { state: { anchorNoteId: id } })
  }
  const [toggleFavorite] = useAction(async (id: string) => {
    const isFavorite = await kestrane.toggleArticleFavorite(id)
    toast(isFavorite ? '已收藏该法条' : '已取消收藏')
    law.replaceArticles((old) => old.map((one) => (one.id === id ? { ...one, isFavorite } : one)))
  }, '收藏没有完成，请再试一次')
  const [toggleNoteStar] = useAction(async (noteId: string) => {
    await kestrane.toggleNoteStar(noteId)
    marks.changeNote(noteId, await kestrane.getNote(noteId))
  }, '星标没有改变，请再试一次')

  useReaderAddress({
    articleId,
    currentId: article.id,
    show: showArticle,
    openTab,
    focusNote: (noteId) => {
      focusNote(noteId)
      showAnchor(noteId)
    },
    showAnchor,
  })
  useReaderKeys({
    isWaiting: law.isWaiting,
    previousId: article.previousId,
    nextId: article.nextId,
    open: openArticle,
    composeNote: () => composeNote(),
    toggleFavorite: () => void toggleFavorite(article.id),
  })
  useComposeSignal(() => composeNote())

  const actions: CardActions = useStableActions({
    onActivate: activateByHand,
    onCapture: (item, part) => selection.capture(item, part, () => activateByHand(item)),
    onOpenPanel(item, tab) {
      activateByHand(item)
      if (tab === 'notes' && !marks.notesByArticle[item.id]) composeNote(articleAnchor(item))
      else openTab(tab)
    },
    onCompose(item) {
      activateByHand(item)
      composeNote(articleAnchor(item))
    },
    onToggleFavorite: (id) => void toggleFavorite(id),
    onEdit: setRevised,
    onOpenLawRef: openLawRef,
    onOpenArticle: ({ id }) => openArticle(id),
    onOpenGuidingCase: (caseId) => void navigate(`/case/${caseId}`),
    onOpenGazetteCase: (caseId) => void navigate(`/gazette-case/${caseId}`),
    onOpenNote: focusNote,
    onToggleNoteStar: (noteId) => void toggleNoteStar(noteId),
    onAnchorClick: focusNote,
    onAnchorHover: (noteId) => setNoteIds(({ active }) => ({ active, preview: noteId ?? undefined })),
    onRelationClick: () => openTab('relations'),
    onHighlightClick: selection.pressHighlight,
  } satisfies CardActions)

  return {
    marks,
    selection,
    panel,
    setPanel,
    closePanel: () => setPanel((old) => ({ ...old, tab: null })),
    noteIds,
    setNoteIds,
    noteCards,
    openNoteAnchor,
    composeNote,
    revised,
    setRevised,
    openArticle,
    actions,
  }
}

export type ReaderState = ReturnType<typeof useReader>
