import type { FolderDetail } from './folders'

/** Who the parties are and what was noted of the case, a line each, for a document that tells its facts. `owners`: whose a fact
 *  is, by its id. */
export function describeRecords(
  { subjects, facts }: Pick<FolderDetail, 'subjects' | 'facts'>,
  owners: Record<string, string>,
): string {
  const names = new Set(subjects.map(({ value }) => value))
  return [
    ...subjects.map(({ role, value }) => `${role || '当事人'}：${value}`),
    ...facts
      .filter(({ value }) => !names.has(value))
      .map(({ id, field, value }) => `${labelFact(field, owners[id])}：${value}`),
  ].join('\n')
}

/** 张三的联系电话 */
export function labelFact(field: string, owner?: string): string {
  return owner ? `${owner}的${field}` : field
}
