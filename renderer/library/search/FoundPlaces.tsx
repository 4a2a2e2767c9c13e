// What a search finds by name beside its hits: the user's cases, and those of the case library.

import { useState } from 'react'
import { useAnswer } from '../../base/useAnswer'
import { Button } from '../../ui/Button'
import { HighlightMatch } from '../../ui/HighlightMatch'
import { Panel, PanelHeading } from '../../ui/Panel'
import { Row, Rows } from '../../ui/Rows'
import type { SearchState } from './useSearchView'
import styles from './search.module.css'

export const SHORT_LIST = 3

type FoundPlace = { route: string; name: string; place: string }

/** Whoever takes on a client sees here whether the other side is known. Null until the answer is here; a query of null
 *  asks nothing. */
export function useFoundFolders(query: string | null) {
  const { value, error } = useAnswer(query === null ? null : 'findFolders', query ?? '')
  const places = value?.map(({ id, name, description, matches }) => {
    return { route: `/folder/${id}`, name, place: matches.join('、') || description }
  })
  return { places: places ?? null, error }
}

/** The same of the case library. */
export function useFoundCases(query: string | null) {
  const guiding = useAnswer(query === null ? null : 'listGuidingCases', query ?? '')
  const gazette = useAnswer(query === null ? null : 'listGazetteCases', query ?? '')
  const places = guiding.value &&
    gazette.value && [
      ...guiding.value.map(({ id, title, number }) => {
        return { route: `/case/${id}`, name: title, place: `指导性案例第${number}号` }
      }),
      ...gazette.value.map(({ id, title, court }) => ({ route: `/gazette-case/${id}`, name: title, place: court })),
    ]
  return { places, error: guiding.error ?? gazette.error }
}

type FoundPlacesProps = {
  title: string
  places: readonly FoundPlace[] | null
  query: string
  onOpen: SearchState['open']
}

/** Nothing where there are none. */
export function FoundPlaces({ title, places, query, onOpen }: FoundPlacesProps) {
  const [isWhole, setWhole] = useState(false)
  if (!places?.length) return null
  const isFolded = !isWhole && places.length > SHORT_LIST + 1
  return (
    <Panel>
      <PanelHeading title={`${title} ${places.length}`} />
      <Rows>
        {places.slice(0, isFolded ? SHORT_LIST : undefined).map(({ route, name, place }) => (
          <Row
            key={route}
            name={<HighlightMatch text={name} query={query} />}
            place={place && <HighlightMatch text={place} query={query} />}
            onSelect={() => onOpen({ route })}
          />
        ))}
      </Rows>
      {isFolded && (
        <Button variant="quiet" className={styles.more} onClick={() => setWhole(true)}>
          显示其余 {places.length - SHORT_LIST} 件
        </Button>
      )}
    </Panel>
  )
}
