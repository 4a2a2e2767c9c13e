import { type KeyboardEvent, useDeferredValue, useRef } from 'react'
import { useNavigate } from 'react-router'
import type { Article } from '../../../shared/library/laws'
import { useAppStore } from '../../base/store'
import { NOTE_DRAFTS } from '../../notes/useNoteDraft'
import { focusPlace } from '../../ui/keptFocus'
import { LoadingScreen } from '../../ui/LoadingScreen'
import { Panes } from '../../ui/Panes'
import { ReadingColumn } from '../../ui/ReadingColumn'
import { Sheet } from '../../ui/Sheet'
import { ArticleRevisionDialog } from '../ArticleRevisionDialog'
import { ArticleReadingCard } from '../reading/ArticleReadingCard'
import { CorpusGapNotice } from '../reading/CorpusGapNotice'
import { ReaderDirectory } from './ReaderDirectory'
import { ReaderSidePanel } from './ReaderSidePanel'
import { SelectionTools } from './SelectionTools'
import { useArticleFolders } from './useArticleFolders'
import { type ReaderInput, type ReaderState, useReader } from './useReader'
import { NO_RELATIONS, NONE } from './useReaderMarks'
import styles from './Reader.module.css'

export function Reader(input: ReaderInput) {
  const { law, article } = input
  const column = useRef<HTMLElement>(null)
  const reader = useReader(input, column)
  const { marks } = reader
  const { folders, reloadFolders } = useArticleFolders(article.id)
  return (
    <Panes>
      <ReaderDirectory articles={law.articles} activeArticleId={article.id} onSelect={reader.actions.onOpenArticle} />
      <Sheet ref={column} hasText className={styles.sheet} onKeyDown={(event) => beginAt(article, event)}>
        <CorpusGapNotice lawId={article.lawId} isSticky />
        <ReadingColumn>
          {law.isWaiting ? <LoadingScreen /> : <Cards {...input} reader={reader} folderCount={folders?.length ?? 0} />}
        </ReadingColumn>
      </Sheet>
      {reader.panel.tab && <ReaderSidePanel tab={reader.panel.tab} {...{ article, reader, folders, reloadFolders }} />}
      <SelectionTools
        tools={reader.selection}
        onNoteSaved={(note) => marks.changeNote(note.id, note)}
        onComposeNote={reader.composeNote}
      />
      {reader.revised && (
        <Revision article={reader.revised} {...{ law, reader }} isAtHand={reader.revised.id === article.id} />
      )}
    </Panes>
  )
}

/** From the text Tab leads to the tools of the article at hand, not back to the first link of the law. */
function beginAt({ id }: Article, { key, shiftKey, target, currentTarget: sheet }: KeyboardEvent) {
  const card = document.getElementById(id)
  const isOnText = target instanceof HTMLElement && target.tabIndex < 0 && sheet.contains(target)
  if (key === 'Tab' && !shiftKey && isOnText && card) focusPlace(card)
}

/** On either side of the article at hand. */
const FIRST_CARDS = 8

type CardsProps = ReaderInput & { reader: ReaderState; folderCount: number }

function Cards({ law: { articles, selfLaw }, article, reader, folderCount }: CardsProps) {
  const { marks, panel, noteIds, selection, actions } = reader
  const areNotesVisible = useAppStore((state) => state.areInlineNotesVisible)
  // A code has more than a thousand articles: the text that one came for doesn't wait for all of them.
  const areAllDrawn = useDeferredValue(true, false)
  const placeAtHand = articles.indexOf(article)
  return articles.map((item, index) => {
    const isAtHand = item.id === article.id
    const notes = marks.notesByArticle[item.id] ?? NONE
    const own = (noteId?: string) => (notes.some(({ id }) => id === noteId) ? noteId : undefined)
    return (
      <ArticleReadingCard
        key={item.id}
        item={item}
        selfLaw={selfLaw}
        isActive={isAtHand}
        isDrawn={areAllDrawn || Math.abs(index - placeAtHand) <= FIRST_CARDS}
        isPathVisible={isOtherSection(item, articles[index - 1])}
        highlights={selection.highlightsOf(item.id)}
        relations={marks.relationsByArticle[item.id] ?? NO_RELATIONS}
        guidingCases={marks.guidingCasesByArticle[item.id] ?? NONE}
        gazetteCases={marks.gazetteCasesByArticle[item.id] ?? NONE}
        notes={notes}
        activeNoteId={own(noteIds.active)}
        previewNoteId={own(noteIds.preview)}
        areNotesVisible={areNotesVisible}
        hasDraft={panel.composed?.articleId !== item.id && marks.draftPlaces.includes(NOTE_DRAFTS + item.id)}
        openPanel={isAtHand ? (panel.tab ?? undefined) : undefined}
        folderCount={isAtHand ? folderCount : 0}
        actions={actions}
      />
    )
  })
}

function isOtherSection({ path }: Article, before?: Article): boolean {
  return path.join('/') !== (before?.path ?? []).join('/')
}

type RevisionProps = { article: Article; isAtHand: boolean; law: ReaderInput['law']; reader: ReaderState }

function Revision({ article, isAtHand, law, reader }: RevisionProps) {
  const navigate = useNavigate()
  const close = () => reader.setRevised(null)
  function finish() {
    close()
    law.reloadArticles()
  }
  function leaveDeleted() {
    if (!isAtHand) return finish()
    close()
    void navigate(`/law/${article.lawId}`)
  }
  return <ArticleRevisionDialog article={article} onClose={close} onChanged={finish} onDeleted={leaveDeleted} />
}
