// The paths of the pages that exist. Whatever leads to a page asks here first, so that nothing in the program leads
// nowhere: with a new path its sidebar entry, links and palette entries appear by themselves.

import { matchPath } from 'react-router'

export const PAGE_PATHS = [
  '/',
  '/laws',
  '/law/:lawId',
  '/article/:articleId',
  '/article/:articleId/notes',
  '/cases',
  '/case/:caseId',
  '/gazette-case/:caseId',
  '/compare',
  '/search',
  '/notes',
  '/folders',
  '/folder/:folderId',
  '/forms/:formId',
  '/drafts',
  '/digest',
  '/skills',
  '/review',
  '/qa',
  '/trash',
  '/settings',
] as const

export type PagePath = (typeof PAGE_PATHS)[number]

/** The route, or undefined while that page doesn't exist: what leads there is plain text then. */
export function existingPage(route: string): string | undefined {
  return hasPage(route) ? route : undefined
}

/** `route` may carry a query. */
export function hasPage(route: string): boolean {
  const [path = ''] = route.split('?')
  return PAGE_PATHS.some((pattern) => matchPath(pattern, path) !== null)
}
