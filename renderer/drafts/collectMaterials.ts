import type { DraftMaterials } from '../../shared/drafts/draftPrompts'
import { isMaterial } from '../../shared/folders/folderPrompts'
import { labelArticle } from '../../shared/library/lawStatus'
import { noteTitle } from '../../shared/notes/notes'

/** Of the notes that are looked through for cases. */
const MAX_NOTES_WITH_CASES = 20

/** What the model gets of a case folder. */
export async function collectFolderMaterials(
  folder: { id: string; name: string },
  { facts, demand }: Pick<DraftMaterials, 'facts' | 'demand'>,
): Promise<DraftMaterials> {
  const { articles, notes: allNotes } = await kestrane.getFolderDetail(folder.id)
  // When there is too much, summaries go before what they sum up.
  const notes = [...allNotes.filter(isMaterial), ...allNotes.filter((note) => !isMaterial(note))]
  const cases = await Promise.all(
    notes.slice(0, MAX_NOTES_WITH_CASES).map(({ id }) => kestrane.caseReferencesForNote(id)),
  )
  return {
    folderName: folder.name,
    articles: articles.map((article) => ({ label: labelArticle(article), text: article.text })),
    notes: notes.map((note) => ({ title: noteTitle(note), content: note.content })),
    cases: cases.flat().map(({ title, summary, quote, relevance }) => ({
      label: title,
      gist: [summary, quote, relevance].filter(Boolean).join('\n'),
    })),
    facts,
    demand,
  }
}
