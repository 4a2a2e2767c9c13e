import type { FolderDetail } from './folders'

/** Who the parties are and what was noted of the case, a line each, for a document that tells its facts. */
export function describeRecords({ subjects, facts }: Pick<FolderDetail, 'subjects' | 'facts'>): string {
  const names = new Set(subjects.map(({ value }) => value))
  return [
    ...subjects.map(({ role, value }) => `${role || '当事人'}：${value}`),
    ...facts.filter(({ value }) => !names.has(value)).map(({ field, value }) => `${field}：${value}`),
  ].join('\n')
}
