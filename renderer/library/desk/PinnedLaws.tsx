import { Link } from 'react-router'
import type { Law } from '../../../shared/library/laws'
import { PRACTICE_AREAS, type PracticeArea } from '../../../shared/library/practiceAreas'
import { Chip, Chips } from '../../ui/Chips'
import { shortLawTitle } from '../shortLawTitle'
import styles from './desk.module.css'

export function PinnedLawStrip({ laws }: { laws: readonly Law[] }) {
  const pinned = laws.filter(({ isFavorite }) => isFavorite)
  if (pinned.length === 0) return null
  return (
    <nav aria-label="置顶" className={styles.pinned}>
      <h2>置顶</h2>
      {pinned.map(({ id, title, articleCount }) => (
        <Link key={id} to={`/law/${id}`} title={title}>
          {shortLawTitle(title)}
          <small>{articleCount} 条</small>
        </Link>
      ))}
    </nav>
  )
}

const LAWS_BEFORE_HINT = 20

/** For a full desk where nothing stands out yet. */
export function PinningHint({ laws, onPin }: { laws: readonly Law[]; onPin: (area: PracticeArea) => void }) {
  if (laws.length <= LAWS_BEFORE_HINT || laws.some(({ isFavorite }) => isFavorite)) return null
  return (
    <div className={styles.pinned}>
      <p>把常办的法规置顶到手边：</p>
      <Chips label="执业方向">
        {PRACTICE_AREAS.map((area) => (
          <Chip key={area.id} label={area.name} title={area.summary} onToggle={() => onPin(area)} />
        ))}
      </Chips>
      <p>或在法规 ⋯ 菜单里逐部「置顶」</p>
    </div>
  )
}
