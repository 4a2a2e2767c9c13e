import { DraftText } from './DraftText'

/** A title, a heading, or text: a section that a template keeps may have many lines. */
export function DraftFixedLine({ text }: { text: string }) {
  if (text.startsWith('# ')) return <h2>{text.slice(2)}</h2>
  if (text.startsWith('## ')) return <h3>{text.slice(3)}</h3>
  return <DraftText text={text} />
}
