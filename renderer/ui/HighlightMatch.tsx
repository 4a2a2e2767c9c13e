import { Fragment } from 'react'

/** The text with the first place marked where the query stands, in any letter case. Where it stands nowhere as a whole, the
 *  first place of each of its words is marked. */
export function HighlightMatch({ text, query }: { text: string; query: string }) {
  const places = findPlaces(text.toLowerCase(), query.trim().toLowerCase())
  if (places.length === 0) return text
  return (
    <>
      {places.map(({ start, end }, index) => (
        <Fragment key={start}>
          {text.slice(places[index - 1]?.end ?? 0, start)}
          <mark>{text.slice(start, end)}</mark>
        </Fragment>
      ))}
      {text.slice(places.at(-1)?.end)}
    </>
  )
}

/** In the order of the text, none within another. */
function findPlaces(text: string, wanted: string): { start: number; end: number }[] {
  const words = text.includes(wanted) ? [wanted] : wanted.split(/\s+/)
  const found = words
    .map((word) => ({ start: word ? text.indexOf(word) : -1, end: text.indexOf(word) + word.length }))
    .filter(({ start }) => start >= 0)
    .sort((one, other) => one.start - other.start || other.end - one.end)
  let last = 0
  return found.filter(({ start, end }) => {
    const isFree = start >= last
    if (isFree) last = end
    return isFree
  })
}
