import { memo } from 'react'
import { archivedLabel } from '../../../shared/library/lawStatus'
import type { SearchResult } from '../../../shared/library/search'
import { Badge } from '../../ui/Badge'
import { Entry } from '../../ui/Entry'
import { HighlightMatch } from '../../ui/HighlightMatch'
import { lawStatusTone } from '../lawStatus'
import { type Destination, destinationOfHit, SEARCH_KIND_LABELS } from '../searchHits'
import styles from './search.module.css'

type SearchHitsProps = { hits: readonly SearchResult[]; query: string; onOpen: (destination: Destination) => void }

export function SearchHits({ hits, query, onOpen }: SearchHitsProps) {
  return (
    <ul>
      {hits.map((hit) => (
        <HitEntry
          key={`${hit.type} ${hit.id} ${hit.title}`}
          kind={SEARCH_KIND_LABELS[hit.type]}
          place={hit.subtitle}
          title={hit.title.trim() && <HighlightMatch text={hit.title} query={hit.looseQuery ?? query} />}
          status={hit.status}
          text={<HighlightMatch text={hit.snippet} query={hit.looseQuery ?? query} />}
          onOpen={() => onOpen(destinationOfHit(hit))}
        />
      ))}
    </ul>
  )
}

type HitEntryProps = {
  kind: string
  place?: string
  /** Empty for a note without one. */
  title: React.ReactNode
  status?: string
  text: React.ReactNode
  onOpen: () => void
}

/** What it is and where it stands comes first, so that one can tell a law's own words from one's notes. */
export const HitEntry = memo(function HitEntry({ kind, place, title, status, text, onOpen }: HitEntryProps) {
  const archived = archivedLabel(status)
  return (
    <Entry
      isLarge
      isWhole
      className={styles.hit}
      title={title || undefined}
      mark={archived && <Badge tone={lawStatusTone(status)}>{archived}</Badge>}
      text={text}
      place={[kind, place].filter(Boolean).join(' · ')}
      onSelect={onOpen}
    />
  )
})
