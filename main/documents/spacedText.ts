// Blanks that belong to a layout and not to the text.

const HAN = '\\u3400-\\u9fff'
const BLANK_BETWEEN = new RegExp(`(?<=[${HAN}]) (?=[${HAN}])`, 'g')
const NOTHING_BETWEEN = new RegExp(`(?<=[${HAN}])(?=[${HAN}])`, 'g')
const CHARACTER = `[${HAN}\\u3001-\\u3011“”‘’（），．：；！？％]`
const BLANK_AT_CHARACTER = new RegExp(`(?<=${CHARACTER}) (?=${CHARACTER}|[0-9])|(?<=[0-9]) (?=${CHARACTER})`, 'g')

/** Between the columns of a page. It becomes a blank, but tells nothing of how the text is spaced. */
export const COLUMN_GAP = '\t'

/**
 * Recognition often sets a blank between characters: 北京 青 禾 科技, where no name and no article would be found. Sound
 * texts have one in at most 6 of 100 places, such texts in about 75: there the blanks go. They also go from a single line
 * that was spread over the whole width.
 */
export function closeSpacedText(lines: string[]): string[] {
  const isSpaced = measureBlanks(lines).share > 0.25
  return lines.map((line) => {
    const spread = line.replaceAll(COLUMN_GAP, ' ')
    if (isSpread(spread)) return spread.replace(BLANK_AT_CHARACTER, '')
    return (isSpaced ? line.replace(BLANK_AT_CHARACTER, '') : line).replaceAll(COLUMN_GAP, ' ')
  })
}

function isSpread(line: string): boolean {
  const { share, places } = measureBlanks([line])
  return places >= 6 && share > 0.75
}

function measureBlanks(lines: string[]): { share: number; places: number } {
  const count = (pattern: RegExp) => lines.reduce((sum, line) => sum + (line.match(pattern)?.length ?? 0), 0)
  const blanks = count(BLANK_BETWEEN)
  const places = blanks + count(NOTHING_BETWEEN)
  return { share: blanks / places, places }
}
