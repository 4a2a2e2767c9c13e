// The program's features as usage statistics and the pages' hints name them.

export const FEATURE_KEYS = [
  'laws',
  'cases',
  'notes',
  'qa',
  'folders',
  'review',
  'drafts',
  'digest',
  'skills',
  'assistant',
  'deadlines',
] as const

export type FeatureKey = (typeof FEATURE_KEYS)[number]

/** Null for a route that is no feature's, such as the home page. */
export function featureFromRoute(route: string): FeatureKey | null {
  const [path = ''] = route.split('?')
  const segment = path.split('/')[1] ?? ''
  return FEATURE_BY_SEGMENT.get(segment) ?? null
}

const FEATURE_BY_SEGMENT = new Map<string, FeatureKey>([
  ['laws', 'laws'],
  ['law', 'laws'],
  ['article', 'laws'],
  ['compare', 'laws'],
  ['cases', 'cases'],
  ['case', 'cases'],
  ['gazette-case', 'cases'],
  ['notes', 'notes'],
  ['note', 'notes'],
  ['qa', 'qa'],
  ['folders', 'folders'],
  ['folder', 'folders'],
  ['review', 'review'],
  ['drafts', 'drafts'],
  ['digest', 'digest'],
  ['skills', 'skills'],
])
