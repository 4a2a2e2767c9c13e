import type { FolderDetail } from './folders'

/** Who the parties are, what was noted of the case and its key dates, a line each, for a document that tells its facts. `owners`: whose a fact
 *  is, by its id. */
export function describeRecords(
  { subjects, facts, events }: Pick<FolderDetail, 'subjects' | 'facts' | 'events'>,
  owners: Record<string, string>,
): string {
  const names = new Set(subjects.map(({ value }) => value))
  return [
    ...subjects.map(({ role, value }) => `${role || '当事人'}：${value}`),
    ...facts
      .filter(({ value }) => !names.has(value))
      .map(({ id, field, value }) => `${labelFact(field, owners[id])}：${value}`),
    // Deadlines are the lawyer's own reckoning, and no part of the story.
    ...events.filter(({ kind }) => kind === 'anchor').map(({ title, date }) => `${title}：${date}`),
  ].join('\n')
}

/** 张三的联系电话 */
export function labelFact(field: string, owner?: string): string {
  return owner ? `${owner}的${field}` : field
}
