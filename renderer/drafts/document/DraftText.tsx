import { GAP } from '../../../shared/drafts/draftSlots'
import { LawRefText } from '../../library/LawRefText'
import { MarkdownView } from '../../ui/MarkdownView'
import styles from './document.module.css'

type DraftTextProps = {
  text: string
  isStreaming?: boolean
  /** Its gaps can be pressed. The section around them listens. */
  canFillGaps?: boolean
}

/** Text of a draft, with its citations as links and what is missing marked. */
export function DraftText({ text, isStreaming, canFillGaps = false }: DraftTextProps) {
  const renderText = canFillGaps ? renderFillable : renderPlain
  return <MarkdownView className={styles.text} {...{ text, isStreaming, renderText }} />
}

const renderPlain = (text: string, key: string) => <Pieces key={key} text={text} gap={Gap} />
const renderFillable = (text: string, key: string) => <Pieces key={key} text={text} gap={FillableGap} />

/** A typed text, which is no Markdown, with its gaps marked. As a whole it can be pressed, so it holds no links. */
export function TypedText({ text }: { text: string }) {
  // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a text keep their places.
  return text.split(GAPS).map((piece, index) => (index % 2 === 1 ? <Gap key={index} text={piece} /> : piece))
}

function Pieces({ text, gap }: { text: string; gap: typeof Gap }) {
  return text.split(GAPS).map((piece, index) => {
    const Piece = index % 2 === 1 ? gap : LawRefText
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

function FillableGap({ text }: { text: string }) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a `button` can't run on over the end of a line.
    <span role="button" tabIndex={0} title="点击填写" className={styles.placeholder} data-gap>
      {text}
    </span>
  )
}
