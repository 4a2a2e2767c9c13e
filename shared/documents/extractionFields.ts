// The facts of a case that can be checked by rule, such as numbers and dates. A model may never supply their values.

export const DETERMINISTIC_FIELDS: readonly string[] = [
  'name',
  'idCard',
  'uscc',
  'phone',
  'address',
  'caseNumber',
  'amount',
  'date',
  'interestRate',
]

export function isDeterministicField(field: string): boolean {
  return DETERMINISTIC_FIELDS.includes(field)
}
