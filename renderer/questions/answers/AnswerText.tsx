// An answer whose citations can be followed: those of its materials by their numbers, those of laws as links.

import { Fragment } from 'react'
import type { QaAnswerSource } from '../../../shared/questions/lawQuestion'
import { MATERIAL_MARKER_RE, readMaterialNumbers } from '../../../shared/questions/materialMarkers'
import { LawRefsProvider, LawRefText } from '../../library/LawRefText'
import { SourceMark } from '../../ui/Conversation'
import { MarkdownView } from '../../ui/MarkdownView'
import { truncateCollapsed } from '../../ui/text'

type AnswerTextProps = {
  text: string
  sources: readonly QaAnswerSource[]
  onOpenSource: (source: QaAnswerSource) => void
  writtenOn: string
  isLarge?: boolean
}

export function AnswerText({ text, sources, onOpenSource, writtenOn, isLarge }: AnswerTextProps) {
  function renderText(piece: string, key: string) {
    // Between two pieces of text stands the marker that parted them.
    const parts = piece.split(MATERIAL_MARKER_RE)
    return (
      <Fragment key={key}>
        {parts.map((part, index) => {
          const numbers = index % 2 === 0 ? [] : readMaterialNumbers(part)
          const cited = numbers.flatMap((number) => sources.find(({ ref }) => ref === number) ?? [])
          return cited.length > 0 ? (
            // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a text keep their places.
            <SourceMarks key={index} sources={cited} onOpen={onOpenSource} />
          ) : (
            // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a text keep their places.
            <LawRefText key={index} text={part} />
          )
        })}
      </Fragment>
    )
  }
  return (
    <LawRefsProvider isBlue writtenOn={writtenOn}>
      <MarkdownView text={text} renderText={renderText} isLarge={isLarge} />
    </LawRefsProvider>
  )
}

type SourceMarksProps = { sources: readonly QaAnswerSource[]; onOpen: (source: QaAnswerSource) => void }

function SourceMarks({ sources, onOpen }: SourceMarksProps) {
  return sources.map((source) => (
    <SourceMark
      key={source.ref}
      number={source.ref}
      hint={`${source.label}\n${truncateCollapsed(source.excerpt, 120)}\n\n点击查看原文`}
      onOpen={() => onOpen(source)}
    />
  ))
}
