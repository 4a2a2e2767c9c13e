import { Cloud } from 'lucide-react'
import { useMemo } from 'react'
import type { Law } from '../../../shared/library/laws'
import { Chip, Chips } from '../../ui/Chips'
import { ALL, countCategories, PINNED, shortCategory } from './deskFilter'

type CategoryChipsProps = {
  laws: readonly Law[]
  /** Those of which the desk has no law. */
  cloudCategories: readonly [category: string, count: number][]
  chosen: string
  onChoose: (chip: string) => void
}

/** Nothing where all laws are of one category. */
export function CategoryChips({ laws, cloudCategories, chosen, onChoose }: CategoryChipsProps) {
  const categories = useMemo(() => countCategories(laws), [laws])
  const pinnedCount = laws.filter(({ isFavorite }) => isFavorite).length
  if (categories.length + cloudCategories.length < 2) return null
  const chips: [string, number][] = [
    [ALL, laws.length],
    ...(pinnedCount > 0 ? [[PINNED, pinnedCount] as [string, number]] : []),
    ...categories,
  ]
  return (
    <Chips label="效力级别">
      {chips.map(([name, count]) => (
        <Chip
          key={name}
          label={shortCategory(name)}
          title={name}
          count={count}
          isPressed={name === chosen}
          onToggle={() => onChoose(name)}
        />
      ))}
      {cloudCategories.map(([name, count]) => (
        <Chip
          key={name}
          label={shortCategory(name)}
          icon={<Cloud aria-hidden="true" />}
          title={`${name}：云端 ${count} 部，本地暂无`}
          count={count}
          isPressed={name === chosen}
          onToggle={() => onChoose(name)}
        />
      ))}
    </Chips>
  )
}
