// Laws, notes and folders as exports receive them, for tests.

import type { FolderExportData, LawExportData, NotesExportItem } from '../../shared/documents/exportData'
import type { Law } from '../../shared/library/laws'
import type { CaseReference, Note } from '../../shared/notes/notes'

export const exportedLaw: LawExportData = {
  law: makeLaw({ title: '租赁条例', category: '地方性法规', effectiveDate: '2024-03-01' }),
  items: [
    { kind: 'section', title: '第一章　总则', level: 1 },
    { kind: 'article', displayNumber: '第一条', text: '第一款。\n\n  （一）<甲> & "乙"；' },
    { kind: 'section', title: '附件', level: 0 },
    { kind: 'article', displayNumber: '第二条', text: '' },
  ],
}

export function makeLaw(fields: Partial<Law>): Law {
  return {
    id: 'law-a',
    officialId: '',
    title: '',
    category: '',
    issuingAuthority: '',
    promulgationDate: '',
    effectiveDate: '',
    status: 'effective',
    articleCount: 0,
    sectionCount: 0,
    updatedAt: '',
    dataDate: '',
    isFavorite: false,
    isDeleted: false,
    origin: 'import',
    region: '',
    ...fields,
  }
}

/** Changed at noon of 5 March 2024, which is that day in every time zone but the last. */
export function makeNoteItem(note: Partial<Note>, others: Partial<NotesExportItem> = {}): NotesExportItem {
  return {
    note: {
      id: 'note-a',
      title: '',
      content: '',
      anchorText: null,
      anchorStartOffset: null,
      tags: [],
      linkedArticleIds: [],
      archivedLinks: [],
      isStarred: false,
      isDeleted: false,
      createdAt: '2024-03-05T12:00:00.000Z',
      updatedAt: '2024-03-05T12:00:00.000Z',
      ...note,
    },
    linkedArticles: [],
    caseReferences: [],
    ...others,
  }
}

export const caseReference: CaseReference = {
  id: 'case-a',
  noteId: 'note-a',
  title: '租金案',
  caseNumber: '（2023）京02民终1号',
  court: '北京二中院',
  judgmentDate: '2023-08-15',
  source: '',
  url: 'https://example.com/1',
  summary: '先催告。',
  relevance: '催告期限',
  quote: '',
  tags: [],
  createdAt: '',
  updatedAt: '',
}

const linkedArticle = { lawTitle: '民法典', displayNumber: '第七百二十二条', path: [], status: 'effective' }

export const exportedFolder: FolderExportData = {
  folder: {
    id: 'folder-a',
    name: '租赁案',
    description: '二审',
    articleCount: 1,
    noteCount: 1,
    factCount: 0,
    dateCount: 0,
    fileCount: 0,
    createdAt: '',
    updatedAt: '',
  },
  articles: [{ ...linkedArticle, text: '第一款。\n第二款。' }],
  notes: [
    makeNoteItem(
      { title: '租金', tags: ['租赁'], anchorText: '甲', content: '一' },
      { linkedArticles: [linkedArticle], caseReferences: [caseReference] },
    ),
  ],
}

/** One pixel. */
export const png = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)
