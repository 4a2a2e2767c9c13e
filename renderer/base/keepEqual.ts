type Fields = Record<string, unknown>

/**
 * `now`, but whatever in it is as before stays the same object, so that what shows it isn't drawn again. Rows of a list are
 * known by their id, others by their place.
 */
export function keepEqual<Now>(before: unknown, now: Now): Now {
  if (before === now) return now
  if (!isObject(before) || !isObject(now) || Array.isArray(before) !== Array.isArray(now)) return now
  const findBefore = Array.isArray(before) ? findRowIn(before) : (name: string) => before[name]
  const entries = Object.entries(now).map(([name, value]) => [name, keepEqual(findBefore(name, value), value)] as const)
  const isSame =
    entries.length === Object.keys(before).length && entries.every(([name, value]) => before[name] === value)
  if (isSame) return before as Now
  return (Array.isArray(now) ? entries.map(([, value]) => value) : Object.fromEntries(entries)) as Now
}

function findRowIn(before: unknown[]) {
  const rows = new Map(before.map((row) => [idOf(row), row]))
  return (place: string, row: unknown) => (idOf(row) === undefined ? before[Number(place)] : rows.get(idOf(row)))
}

function idOf(row: unknown): unknown {
  return isObject(row) ? row.id : undefined
}

function isObject(value: unknown): value is Fields {
  return typeof value === 'object' && value !== null
}
