// A note as it is read: every mark of the editor shows, and citations lead to their articles. The editor takes what is copied
// from here as it stood.

import type { ReactNode } from 'react'
import type { NoteColor } from '../../shared/base/markdown'
import {
  isImage,
  markdownToNoteDoc,
  type NoteMark,
  type NoteNode,
  noteImageWidth,
} from '../../shared/notes/noteDocument'
import { LawRefText } from '../library/LawRefText'
import { classNames } from '../ui/classNames'
import prose from '../ui/prose.module.css'
import styles from './NoteContentView.module.css'

export function NoteContentView({ content, className }: { content: string; className?: string }) {
  return (
    <div className={classNames(prose.prose, styles.content, className)}>
      <Nodes nodes={markdownToNoteDoc(content).content} />
    </div>
  )
}

function Nodes({ nodes = [] }: { nodes?: NoteNode[] | undefined }) {
  // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a text keep their places.
  return nodes.map((node, index) => <Node key={index} node={node} />)
}

function Node({ node }: { node: NoteNode }) {
  const { type, content, attrs = {}, text = '', marks = [] } = node
  if (isImage(node))
    return <img src={String(attrs.src)} alt={String(attrs.alt)} width={noteImageWidth(node) ?? undefined} />
  const inner = <Nodes nodes={content} />
  switch (type) {
    case 'bulletList':
      return <ul>{inner}</ul>
    case 'orderedList':
      return <ol start={Number(attrs.start)}>{inner}</ol>
    case 'listItem':
      return <li>{inner}</li>
    case 'blockquote':
      return <blockquote>{inner}</blockquote>
    case 'paragraph':
      return <p>{inner}</p>
    default:
      return marks.reduce<ReactNode>(drawMark, <LawRefText text={text} />)
  }
}

function drawMark(inner: ReactNode, { type, attrs }: NoteMark): ReactNode {
  if (type === 'bold') return <strong>{inner}</strong>
  if (type === 'italic') return <em>{inner}</em>
  if (type === 'strike') return <s>{inner}</s>
  if (type === 'underline') return <u>{inner}</u>
  const color = attrs?.color as NoteColor
  return (
    <span className={prose[color]} data-note-color={color}>
      {inner}
    </span>
  )
}
