// What both kinds of case page have in common: the sheet with the head of the case, and its parts.

import { ArrowLeft } from 'lucide-react'
import { type ReactNode, useRef } from 'react'
import { useNavigate } from 'react-router'
import { historyIndex } from '../../base/navigationHistory'
import { Hint } from '../../ui/arrangement'
import { Badge } from '../../ui/Badge'
import { Button } from '../../ui/Button'
import { EmptyState } from '../../ui/EmptyState'
import { LoadingScreen } from '../../ui/LoadingScreen'
import { Panes } from '../../ui/Panes'
import { ReadingColumn } from '../../ui/ReadingColumn'
import { Sheet } from '../../ui/Sheet'
import { useScrollPlace } from '../../ui/useScrollPlace'
import { Words } from '../../ui/Words'
import { LawRefsProvider, LawRefText } from '../LawRefText'
import styles from './cases.module.css'

type CaseSheetProps = {
  /** What it is, above the title. */
  kind: string
  title: string
  meta: string
  source: { label: string; url: string }
  keywords?: readonly string[]
  /** Closes the page: where the text comes from, if its source is known. */
  origin: string
  /** The day of the laws that the case cites. */
  writtenOn: string
  children: ReactNode
}

export function CaseSheet({ kind, title, meta, source, keywords = [], origin, writtenOn, children }: CaseSheetProps) {
  const sheet = useRef<HTMLElement>(null)
  useScrollPlace(sheet)
  return (
    <Panes>
      <Sheet ref={sheet} hasText>
        <ReadingColumn className={styles.text}>
          <header>
            <BackButton />
            <p>{kind}</p>
            <h1>
              <Words>{title}</Words>
            </h1>
            <p>
              {meta}
              {source.url && (
                <a href={source.url} target="_blank" rel="noreferrer">
                  {source.label}
                </a>
              )}
            </p>
            {keywords.length > 0 && (
              <ul>
                {keywords.map((keyword) => (
                  <li key={keyword}>
                    <Badge>{keyword}</Badge>
                  </li>
                ))}
              </ul>
            )}
          </header>
          <LawRefsProvider writtenOn={writtenOn}>{children}</LawRefsProvider>
          <Hint className={styles.origin}>{`${source.url && origin}仅供参考，以官方公布文本为准。`}</Hint>
        </ReadingColumn>
      </Sheet>
    </Panes>
  )
}

/** A window that was opened on the case has nothing to go back to. */
function BackButton() {
  const navigate = useNavigate()
  const goBack = () => (historyIndex() > 0 ? navigate(-1) : navigate('/cases'))
  return (
    <Button variant="quiet" onClick={() => void goBack()}>
      <ArrowLeft />
      返回
    </Button>
  )
}

/** In place of a case: it is on its way, couldn't be read, or isn't there. */
export function NoCase({ isWaiting, error }: { isWaiting: boolean; error: unknown }) {
  if (isWaiting || error) return <LoadingScreen error={error} />
  return <EmptyState title="案例不存在或已被移除。" actions={<BackButton />} />
}

/** The part of a case that is quoted most. */
export function CaseGist({ title, lines }: { title: string; lines: readonly string[] }) {
  return (
    <section className={styles.gist}>
      <h2>{title}</h2>
      <CaseLines lines={lines} />
    </section>
  )
}

/** Nothing for a blank text. */
export function CaseTextSection({ title, text }: { title: string; text: string }) {
  if (!text.trim()) return null
  return (
    <section>
      <h2>{title}</h2>
      <CaseLines lines={splitCaseText(text)} />
    </section>
  )
}

export function CaseLines({ lines }: { lines: readonly string[] }) {
  return lines.map((line, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the lines of a text keep their places.
    <p key={index}>
      <LawRefText text={line} />
    </p>
  ))
}

export function splitCaseText(text: string): string[] {
  return text.split('\n').filter((line) => line.trim())
}
