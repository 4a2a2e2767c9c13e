// Texts whose law citations are links. What the library lacks stays plain text, so nothing leads to a wrong law.

import { createContext, type ReactNode, useContext } from 'react'
import { type LawRefSpan, splitLawRefSegments } from '../../shared/library/lawRefSpans'
import type { ResolvedLawRef } from '../../shared/library/search'
import { MarkdownView } from '../ui/MarkdownView'
import { LawRefLink } from './LawRefLink'
import { useLawRef } from './lawRefs'

/** The law that a text belongs to. Its own articles are found among those that the page has. */
export type SelfLaw = {
  title: string
  /** Of its text. */
  date?: string
  findArticle?: (articleNumber: number) => ResolvedLawRef | null
}

type LawRefs = {
  selfLaw?: SelfLaw
  /** The day of a text that belongs to no law: its numbers are those of the laws of that day. */
  writtenOn?: string
  /** In place of going there. */
  onOpenTarget?: (target: ResolvedLawRef) => void
  /** What a model wrote: a blue citation is one that the library holds. */
  isBlue?: boolean
  /** A text that is cut off, within something to press: the Tab key passes its citations by. */
  isExcerpt?: boolean
}
const LawRefsContext = createContext<LawRefs>({})

/** For all texts within. */
export function LawRefsProvider({ children, ...refs }: LawRefs & { children: ReactNode }) {
  return <LawRefsContext value={refs}>{children}</LawRefsContext>
}

export function LawRefText({ text }: { text: string }) {
  const { selfLaw } = useContext(LawRefsContext)
  const segments = splitLawRefSegments(text, selfLaw?.title)
  return segments.map((segment, index) =>
    segment.kind === 'text' ? (
      segment.text
    ) : (
      // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a text keep their places.
      <Citation key={index} span={segment} />
    ),
  )
}

/** A page of a model's answer, a digest or a note. */
export function MarkdownWithLawRefs({ text, isLarge, className, ...refs }: MarkdownProps & LawRefs) {
  return (
    <LawRefsProvider {...refs}>
      <MarkdownView {...{ text, isLarge, className }} renderText={renderCitations} />
    </LawRefsProvider>
  )
}
type MarkdownProps = { text: string; isLarge?: boolean; className?: string }

/** For a `MarkdownView` or whatever else draws a text piece by piece. */
export const renderCitations = (text: string, key: string) => <LawRefText key={key} text={text} />

function Citation({ span }: { span: LawRefSpan }) {
  const { selfLaw } = useContext(LawRefsContext)
  const { isSelf, articleNumber } = span
  if (isSelf && selfLaw?.findArticle) {
    const target = articleNumber === undefined ? null : selfLaw.findArticle(articleNumber)
    return <CitationLink span={span} target={target} />
  }
  return <LookedUpCitation span={span} />
}

function LookedUpCitation({ span }: { span: LawRefSpan }) {
  const { selfLaw, writtenOn = selfLaw?.date } = useContext(LawRefsContext)
  const target = useLawRef(span.lawTitle, span.articleNumber, writtenOn?.slice(0, 10) || undefined)
  return <CitationLink span={span} target={target} />
}

function CitationLink({ span, target }: { span: LawRefSpan; target: ResolvedLawRef | null | undefined }) {
  const { onOpenTarget, isBlue, isExcerpt } = useContext(LawRefsContext)
  if (!target) return span.text
  return (
    <LawRefLink target={target} onOpen={onOpenTarget} isBlue={isBlue} isExcerpt={isExcerpt}>
      {span.text}
    </LawRefLink>
  )
}
