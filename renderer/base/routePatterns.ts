// What the frame reads from a route: whether its page takes the sidebar's room or sends material away, and its pattern
// without any id.

/** Pages that take the sidebar's width for themselves. */
const FOCUS_ROUTE_PREFIXES = ['/article/', '/qa', '/forms/']

/** Pages that send material to a model service. */
const AI_ROUTE_PREFIXES = ['/review', '/qa', '/digest', '/drafts', '/folder', '/compare']

/** First segments whose next one is an identifier. */
const ID_ROUTE_SEGMENTS = new Set(['law', 'article', 'case', 'gazette-case', 'folder', 'note', 'compare', 'forms'])

export function isFocusRoute(pathname: string): boolean {
  return FOCUS_ROUTE_PREFIXES.some((prefix) => pathname.startsWith(prefix))
}

export function isAiRoute(pathname: string): boolean {
  return AI_ROUTE_PREFIXES.some((prefix) => pathname === prefix || pathname.startsWith(`${prefix}/`))
}

/** The path without ids: neither these nor a query may reach the usage statistics. */
export function normalizeRoutePattern(pathname: string): string {
  const [, segment = '', ...rest] = pathname.split('/')
  if (ID_ROUTE_SEGMENTS.has(segment) && rest.length > 0) return `/${segment}/:id`
  return pathname || '/'
}
