// The law filter of the global search, as conditions on the laws table.

import type { LawFilter } from '../../shared/library/search'

const CONDITIONS = [
  ['status', 'status ='],
  ['authority', 'issuing_authority ='],
  ['effectiveFrom', 'effective_date >='],
  ['effectiveTo', 'effective_date <='],
] as const

export type LawConditions = { sql: string; values: string[] }

/** Conditions to append to a WHERE clause that has one already, with their bound values. `prefix` is the laws table's
 *  name in the statement with its dot ("l."), or empty. */
export function buildLawFilter(filter: LawFilter, prefix: 'l.' | ''): LawConditions {
  const used = CONDITIONS.filter(([field]) => filter[field])
  return {
    sql: used.map(([, condition]) => ` AND ${prefix}${condition} ?`).join(''),
    values: used.map(([field]) => filter[field] as string),
  }
}
