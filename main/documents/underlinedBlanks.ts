// Underlined blanks in a Word file are places to fill in: 租期自____年.

/** Some characters of a text. */
export type Span = { start: number; end: number }

/** The text, as long as it was. `underlined` are stretches of its lines, in their order. */
export function showBlanks(text: string, underlined: Span[]): string {
  let shown = ''
  let done = 0
  for (const { start, end } of joinSpans(underlined)) {
    const blank = text.slice(start, end)
    if (!BLANK.test(blank) || isFilled(text, { start, end })) continue
    shown += text.slice(done, start) + '_'.repeat(blank.length)
    done = end
  }
  return shown + text.slice(done)
}

/** A single one may just have kept the format of its neighbour, unless it is a tab. */
const BLANK = /^(?:\s{2,}|[\t\v])$/

/** Around words they only fill the line. */
function joinSpans(spans: Span[]): Span[] {
  const joined: Span[] = []
  for (const { start, end } of spans) {
    const last = joined.at(-1)
    if (last?.end === start) last.end = end
    else joined.push({ start, end })
  }
  return joined
}

/** Whoever types right before a blank leaves it behind his words: 甲方：张三____, 2025____年. But 20____年 is open. */
function isFilled(text: string, { start, end }: Span): boolean {
  const before = text.slice(Math.max(0, start - 3), start)
  if (/[0-9]$/.test(before)) return !/(?:^|[^0-9])20$/.test(before)
  return /[^\s：:（）()]$/.test(before) && !GOES_ON.test(text.slice(end, end + 2))
}

const GOES_ON = /^ ?[^\s\p{Cc}]/u
