import { GAP } from '../../../shared/drafts/draftSlots'
import { LawRefText } from '../../library/LawRefText'
import { MarkdownView } from '../../ui/MarkdownView'
import styles from './document.module.css'

/** Text of a draft, with its citations as links and what is missing marked. */
export function DraftText({ text, isStreaming }: { text: string; isStreaming?: boolean }) {
  return <MarkdownView className={styles.text} text={text} isStreaming={isStreaming} renderText={renderPiece} />
}

const renderPiece = (text: string, key: string) => <Pieces key={key} text={text} />

function Pieces({ text }: { text: string }) {
  return text.split(GAPS).map((piece, index) => {
    const Piece = index % 2 === 1 ? Gap : LawRefText
    // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a text keep their places.
    return <Piece key={index} text={piece} />
  })
}
const GAPS = new RegExp(`(${GAP.source})`)

function Gap({ text }: { text: string }) {
  return (
    <mark className={styles.placeholder} data-gap>
      {text}
    </mark>
  )
}
