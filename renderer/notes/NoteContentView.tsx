// A note as it is read: every mark of the editor shows, and citations lead to their articles.

import type { ReactNode } from 'react'
import { ATTACHMENT_PROTOCOL, type MarkdownSpan, type NoteBlock, parseMarkdown } from '../../shared/base/markdown'
import { LawRefText } from '../library/LawRefText'
import { classNames } from '../ui/classNames'
import prose from '../ui/prose.module.css'
import styles from './NoteContentView.module.css'

export function NoteContentView({ content, className }: { content: string; className?: string }) {
  return (
    <div className={classNames(prose.prose, styles.content, className)}>
      {parseMarkdown(content).map((block, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the blocks of a text keep their places.
        <Block key={index} block={block} />
      ))}
    </div>
  )
}

function Block({ block }: { block: NoteBlock }) {
  switch (block.kind) {
    case 'bullet':
      return (
        <ul style={indent(block)}>
          <Items items={block.items} />
        </ul>
      )
    case 'ordered':
      return (
        <ol start={block.start} style={indent(block)}>
          <Items items={block.items} />
        </ol>
      )
    case 'quote':
      return (
        <blockquote>
          <InlineSpans spans={block.spans} />
        </blockquote>
      )
    case 'image':
      return <img src={ATTACHMENT_PROTOCOL + block.attachmentId} alt={block.alt} width={block.width} />
    case 'paragraph':
      return (
        <p>
          <InlineSpans spans={block.spans} />
        </p>
      )
  }
}

function indent({ level = 0 }: { level?: number }) {
  return { marginInlineStart: `${level * 1.5}em` }
}

function Items({ items }: { items: MarkdownSpan[][] }) {
  return items.map((spans, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: items keep their places.
    <li key={index}>
      <InlineSpans spans={spans} />
    </li>
  ))
}

export function InlineSpans({ spans }: { spans: MarkdownSpan[] }) {
  return spans.map((span, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a line keep their places.
    <Marked key={index} span={span}>
      <LawRefText text={span.text} />
    </Marked>
  ))
}

function Marked({ span, children }: { span: MarkdownSpan; children: ReactNode }) {
  let marked = children
  if (span.bold) marked = <strong>{marked}</strong>
  if (span.italic) marked = <em>{marked}</em>
  if (span.strike) marked = <s>{marked}</s>
  if (span.underline) marked = <u>{marked}</u>
  return span.color ? <span className={prose[span.color]}>{marked}</span> : marked
}
