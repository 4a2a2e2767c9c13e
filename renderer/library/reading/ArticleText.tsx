// The lines of an article with the user's marks and with citations that lead to their articles.

import { type CSSProperties, type MouseEvent, type ReactNode, useMemo } from 'react'
import { classNames } from '../../ui/classNames'
import { isSelecting } from '../../ui/isSelecting'
import { LawRefText } from '../LawRefText'
import { type LineMark, splitAtMarks } from './articleMarks'
import styles from './ArticleText.module.css'

export type MarkHandlers = {
  onAnchorClick: (noteId: string) => void
  onAnchorHover: (noteId: string | null) => void
  onRelationClick: (relationId: string) => void
  onHighlightClick: (highlightId: string, event: MouseEvent) => void
}

type ArticleTextProps = MarkHandlers & {
  text: string
  marks: readonly LineMark[]
  /** The note that is shown or pointed at beside the text. */
  activeNoteId?: string
  previewNoteId?: string
}

export function ArticleText({ text, ...line }: ArticleTextProps) {
  const lines = useMemo(() => splitLines(text), [text])
  return lines.map(({ start, text: words }) => (
    // Selections are turned into places in the text by this attribute.
    <p key={start} data-article-line-start={start}>
      <Line {...line} text={words} start={start} />
    </p>
  ))
}

function splitLines(text: string): { start: number; text: string }[] {
  let start = 0
  return text.split('\n').map((line) => {
    const place = start
    start += line.length + 1
    return { start: place, text: line }
  })
}

function Line({ text, start: lineStart, marks, ...handlers }: ArticleTextProps & { start: number }) {
  return splitAtMarks(marks, lineStart, lineStart + text.length).map(({ start, end, marks: covering }) => {
    const words = text.slice(start - lineStart, end - lineStart)
    if (covering.length === 0) return <LawRefText key={start} text={words} />
    return covering.reduceRight<ReactNode>(
      (inner, mark) => (
        <Mark key={start} mark={mark} {...handlers}>
          {inner}
        </Mark>
      ),
      words,
    )
  })
}

type MarkProps = Omit<ArticleTextProps, 'text' | 'marks'> & { mark: LineMark; children: ReactNode }

/** A `button` could hold no selection and would not run on over the end of a line. */
function Mark({ mark, children, activeNoteId, previewNoteId, ...handlers }: MarkProps) {
  const { onAnchorClick, onAnchorHover, onRelationClick, onHighlightClick } = handlers
  const press = (open: (event: MouseEvent) => void) => (event: MouseEvent) => {
    event.stopPropagation()
    if (!isSelecting()) open(event)
  }
  switch (mark.kind) {
    case 'highlight':
      return (
        // biome-ignore lint/a11y: the keyboard deletes highlights in the notes library.
        <mark
          className={styles.highlight}
          style={{ '--mark': mark.color } as CSSProperties}
          title="点击可删除高亮"
          onClick={press((event) => onHighlightClick(mark.id, event))}
        >
          {children}
        </mark>
      )
    case 'note':
      return (
        // biome-ignore lint/a11y: the keyboard reaches the note by the button below the text.
        <mark
          className={classNames(styles.note, [activeNoteId, previewNoteId].includes(mark.id) && styles.active)}
          title="查看对应笔记"
          data-note-anchor={mark.id}
          onPointerEnter={() => onAnchorHover(mark.id)}
          onPointerLeave={() => onAnchorHover(null)}
          onClick={press(() => onAnchorClick(mark.id))}
        >
          {children}
        </mark>
      )
    case 'relation':
      return (
        // biome-ignore lint/a11y: the keyboard reaches the relation by the button below the text.
        <mark
          className={styles.relation}
          title={`查看关联法条：${mark.targetTitle} ${mark.targetDisplayNumber}`}
          onClick={press(() => onRelationClick(mark.id))}
        >
          {children}
        </mark>
      )
  }
}
