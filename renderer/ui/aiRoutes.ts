/** The pages that send material to a model service. */
const AI_ROUTE_PREFIXES = ['/review', '/qa', '/digest', '/drafts', '/folder', '/compare']

export function isAiRoute(path: string): boolean {
  return AI_ROUTE_PREFIXES.some((prefix) => path === prefix || path.startsWith(`${prefix}/`))
}
