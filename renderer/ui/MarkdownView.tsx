// Markdown text on a page: answers, digests, drafts, summaries and release notes, also while they still arrive.

import { createContext, memo, type ReactNode, useContext, useId, useMemo } from 'react'
import {
  ATTACHMENT_PROTOCOL,
  completeStreamingMarkdown,
  type MarkdownBlock,
  type MarkdownSpan,
  parseDisplayMarkdown,
} from '../../shared/base/markdown'
import { keepEqual } from '../base/keepEqual'
import { classNames } from './classNames'
import styles from './MarkdownView.module.css'
import prose from './prose.module.css'

/** Draws something in place of a piece of text, such as its law citations as links. No other piece has the same key. */
export type RenderText = (text: string, key: string) => ReactNode

type MarkdownViewProps = {
  text: string
  renderText?: RenderText
  className?: string
  /** On a sheet, where it is read like a text. */
  isLarge?: boolean
  /** The text still grows: what is unfinished at its end is completed or held back. */
  isStreaming?: boolean
}

export function MarkdownView(props: MarkdownViewProps) {
  const { text, renderText = plainText, className, isLarge = false, isStreaming = false } = props
  const blocks = useMemo(
    () => parseDisplayMarkdown(isStreaming ? completeStreamingMarkdown(text) : text),
    [text, isStreaming],
  )
  return (
    <RenderTextContext value={renderText}>
      <div
        className={classNames(
          prose.prose,
          styles.markdown,
          isLarge && styles.large,
          isStreaming && styles.streaming,
          className,
        )}
      >
        {blocks.map((block, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a text grows at its end, so its blocks keep their places.
          <Block key={index} block={block} />
        ))}
      </div>
    </RenderTextContext>
  )
}

const plainText: RenderText = (text) => text
const RenderTextContext = createContext(plainText)

/** While an answer arrives, only its last block is drawn anew. */
const Block = memo(DrawnBlock, (before, now) => keepEqual(before.block, now.block) === before.block)

function DrawnBlock({ block }: { block: MarkdownBlock }) {
  switch (block.kind) {
    case 'paragraph':
      return block.spans.every((span) => span.text.trim() === '') ? (
        <div className={styles.gap} />
      ) : (
        <p>
          <Spans spans={block.spans} />
        </p>
      )
    case 'quote':
      return (
        <blockquote>
          <Spans spans={block.spans} />
        </blockquote>
      )
    case 'bullet':
      return (
        <ul style={indent(block)}>
          <Cells cells={block.items} element="li" />
        </ul>
      )
    case 'ordered':
      return (
        <ol start={block.start} style={indent(block)}>
          <Cells cells={block.items} element="li" />
        </ol>
      )
    case 'table':
      return <Table header={block.header} rows={block.rows} />
    case 'code':
      return <pre>{block.text}</pre>
    case 'image':
      return <img src={ATTACHMENT_PROTOCOL + block.attachmentId} alt={block.alt} width={block.width} />
  }
}

/** Points below a point, whose numbers begin anew. */
function indent({ level }: { level?: number }) {
  return level ? { marginInlineStart: `${1.8 * level}em` } : undefined
}

function Table({ header, rows }: { header: MarkdownSpan[][]; rows: MarkdownSpan[][][] }) {
  return (
    <div className={styles.tableScroll}>
      <table>
        <thead>
          <tr>
            <Cells cells={header} element="th" />
          </tr>
        </thead>
        <tbody>
          {rows.map((row, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: rows keep their places.
            <tr key={index}>
              <Cells cells={row} element="td" />
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}

function Cells({ cells, element: Element }: { cells: MarkdownSpan[][]; element: 'li' | 'th' | 'td' }) {
  return cells.map((spans, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: cells and items keep their places.
    <Element key={index}>
      <Spans spans={spans} />
    </Element>
  ))
}

function Spans({ spans }: { spans: MarkdownSpan[] }) {
  const renderText = useContext(RenderTextContext)
  const id = useId()
  return spans.map((span, index) => {
    const key = `${id}${index}`
    return (
      <Marked key={key} span={span}>
        {renderText(span.text, key)}
      </Marked>
    )
  })
}

/** One mark at most: the strongest. */
function Marked({ span, children }: { span: MarkdownSpan; children: ReactNode }) {
  if (span.bold) return <strong>{children}</strong>
  if (span.italic) return <em>{children}</em>
  if (span.strike) return <s>{children}</s>
  if (span.underline) return <u>{children}</u>
  if (span.color) return <span className={prose[span.color]}>{children}</span>
  return children
}
