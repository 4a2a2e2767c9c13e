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

/** Whoever takes on a client sees here whether the other side is known. The case library is asked only where the search has
 *  found nothing that has the query as it stands. A query of null asks for none of both. */
export function useFoundBeside(query: string | null, isNothingFound: boolean) {
  const wanted = query ?? ''
  const folders = useAnswer(query === null ? null : 'findFolders', wanted)
  const guiding = useAnswer(query !== null && isNothingFound ? 'listGuidingCases' : null, wanted)
  const gazette = useAnswer(query !== null && isNothingFound ? 'listGazetteCases' : null, wanted)
  const ownCases = folders.value?.map(({ id, name, description, matches }) => {
    return { route: `/folder/${id}`, name, place: matches.join('、') || description }
  })
  const guidingCases = guiding.value?.map(({ id, title, number }) => {
    return { route: `/case/${id}`, name: title, place: `指导性案例第${number}号` }
  })
  const gazetteCases = gazette.value?.map(({ id, title, court }) => {
    return { route: `/gazette-case/${id}`, name: title, place: court }
  })
  const lists = [
    { title: '案件夹', places: ownCases ?? [] },
    { title: '案例库', places: [...(guidingCases ?? []), ...(gazetteCases ?? [])] },
  ]
  const answers = [folders, guiding, gazette]
  return {
    lists: lists.filter(({ places }) => places.length > 0),
    isWaiting: answers.some(({ isWaiting }) => isWaiting),
    error: answers.find(({ error }) => error)?.error,
  }
}

type FoundPlacesProps = {
  title: string
  places: readonly FoundPlace[]
  query: string
  onOpen: SearchState['open']
}

export function FoundPlaces({ title, places, query, onOpen }: FoundPlacesProps) {
  const [isWhole, setWhole] = useState(false)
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
