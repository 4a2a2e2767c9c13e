// The page of each path, loaded when it is first opened. An unknown path leaves the main area empty.

import { memo } from 'react'
import { matchPath, Route, Routes } from 'react-router'
import type { PagePath } from '../base/pagePaths'
import { LoadedPage, loadPage, type PageProps, type PageRow } from './LoadedPage'

const pages: Record<PagePath, PageRow> = {
  '/': { load: async () => (await import('./dashboard/DashboardPage')).DashboardPage },
  '/laws': { load: async () => (await import('../library/LawLibraryPage')).LawLibraryPage },
  '/law/:lawId': { load: async () => (await import('../library/LawContentsPage')).LawContentsPage },
  '/article/:articleId': {
    load: async () => (await import('../library/ArticleDetailPage')).ArticleDetailPage,
    staysForNextRecord: true,
  },
  '/article/:articleId/notes': {
    load: async () => (await import('../library/ArticleNotesWindowPage')).ArticleNotesWindowPage,
  },
  '/cases': { load: async () => (await import('../library/CaseLibraryPage')).CaseLibraryPage },
  '/case/:caseId': { load: async () => (await import('../library/GuidingCasePage')).GuidingCasePage },
  '/gazette-case/:caseId': { load: async () => (await import('../library/GazetteCasePage')).GazetteCasePage },
  '/compare': { load: async () => (await import('../library/LawComparePage')).LawComparePage },
  '/search': { load: async () => (await import('../library/AdvancedSearchPage')).AdvancedSearchPage },
  '/notes': { load: async () => (await import('../notes/NotesLibraryPage')).NotesLibraryPage },
  '/folders': { load: async () => (await import('../folders/FoldersPage')).FoldersPage },
  '/folder/:folderId': { load: async () => (await import('../folders/FolderDetailPage')).FolderDetailPage },
  '/forms/:formId': { load: async () => (await import('../forms/FormFillPage')).FormFillPage },
  '/drafts': { load: async () => (await import('../drafts/DraftingPage')).DraftingPage },
  '/digest': { load: async () => (await import('../digest/DocumentDigestPage')).DocumentDigestPage },
  '/skills': { load: async () => (await import('../skills/SkillsPage')).SkillsPage },
  '/review': { load: async () => (await import('../review/ContractReviewPage')).ContractReviewPage },
  '/qa': { load: async () => (await import('../questions/LawQaPage')).LawQaPage },
  '/trash': { load: async () => (await import('../notes/TrashPage')).TrashPage },
  '/settings': { load: async () => (await import('./settings/SettingsPage')).SettingsPage },
}

/** For a new window, while it still asks about the lock. A failure shows when the page is drawn. */
export function loadFirstPage(): void {
  const [pathname = ''] = location.hash.slice(1).split('?')
  const [, row] = Object.entries(pages).find(([path]) => matchPath(path, pathname || '/')) ?? []
  if (row) loadPage(row).catch(() => {})
}

/** The frame draws itself again for the palette and the sidebar: the page doesn't follow. */
export const PageRoutes = memo(function PageRoutes(props: PageProps) {
  return (
    <Routes>
      {Object.entries(pages).map(([path, row]) => (
        <Route key={path} path={path} element={<LoadedPage key={path} row={row} props={props} />} />
      ))}
      <Route path="*" element={null} />
    </Routes>
  )
})
