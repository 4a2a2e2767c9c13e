/** The text with the first place marked where the query stands, in any letter case. */
export function HighlightMatch({ text, query }: { text: string; query: string }) {
  const wanted = query.trim().toLowerCase()
  const start = wanted ? text.toLowerCase().indexOf(wanted) : -1
  if (start < 0) return text
  const end = start + wanted.length
  return (
    <>
      {text.slice(0, start)}
      <mark>{text.slice(start, end)}</mark>
      {text.slice(end)}
    </>
  )
}
