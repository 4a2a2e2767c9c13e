const MAX_OVERDUE = 2

/** The first `count` by date. Forgotten deadlines don't push today's off: while others wait, two at most are overdue. */
export function pickShownDeadlines<Deadline extends { daysLeft: number }>(
  byDate: readonly Deadline[],
  count: number,
): Deadline[] {
  const overdue = byDate.filter(({ daysLeft }) => daysLeft < 0)
  const waiting = byDate.filter(({ daysLeft }) => daysLeft >= 0)
  const overdueCount = Math.max(MAX_OVERDUE, count - waiting.length)
  return [...overdue.slice(-overdueCount), ...waiting].slice(0, count)
}
