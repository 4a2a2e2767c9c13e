import { TriangleAlert } from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import type { CatalogLaw } from '../../../shared/corpus/lawData'
import type { Law } from '../../../shared/library/laws'
import { Button } from '../../ui/Button'
import { classNames } from '../../ui/classNames'
import { shelveCloudLaw, useDownloads } from '../downloads'
import { lawStatusLabel, lawStatusTone } from '../lawStatus'
import { shortLawTitle } from '../shortLawTitle'
import styles from './desk.module.css'

const SHOWN_COUNT = 3

type DeskHealthNoticeProps = {
  laws: readonly Law[]
  catalog: readonly CatalogLaw[]
  /** The laws of the catalogue that are on the desk. */
  localLaws: ReadonlyMap<string, Law>
}

/** The laws on the desk that are no longer in force. Nothing takes them off. */
export function DeskHealthNotice({ laws, catalog, localLaws }: DeskHealthNoticeProps) {
  const [isExpanded, setExpanded] = useState(false)
  if (laws.length === 0) return null
  return (
    <section className={classNames(styles.health, styles.columns)}>
      <div>
        <h2>
          <TriangleAlert aria-hidden="true" />
          案头里有 {laws.length} 部已经不是现行的法规
        </h2>
        <p>不会自动撤下：旧法的条文和你写在上面的笔记，办老案子还用得着。</p>
        {laws.length > SHOWN_COUNT && (
          <Button variant="quiet" isSmall onClick={() => setExpanded(!isExpanded)}>
            {isExpanded ? '收起' : `展开全部 ${laws.length} 部`}
          </Button>
        )}
      </div>
      <ul>
        {laws.slice(0, isExpanded ? undefined : SHOWN_COUNT).map(({ id, title, status }) => (
          <li key={id}>
            <span className={classNames(styles.validity, styles[lawStatusTone(status)])}>{lawStatusLabel(status)}</span>
            <Link to={`/law/${id}`}>{title}</Link>
            <Successor law={catalog.find(({ lawId }) => lawId === id)} catalog={catalog} localLaws={localLaws} />
          </li>
        ))}
      </ul>
    </section>
  )
}

type SuccessorProps = { law?: CatalogLaw } & Pick<DeskHealthNoticeProps, 'catalog' | 'localLaws'>

/** The law that has taken its place, when the data host knows it. */
function Successor({ law, catalog, localLaws }: SuccessorProps) {
  const shelving = useDownloads((state) => state.shelving)
  if (!law?.supersededByTitle) return null
  const successor = catalog.find(({ lawId }) => lawId === law.supersededBy)
  return (
    <>
      <small>已由《{shortLawTitle(law.supersededByTitle)}》取代</small>
      {successor && !localLaws.has(successor.lawId) && (
        <Button
          variant="quiet"
          isSmall
          disabled={shelving.includes(successor.lawId)}
          onClick={() => shelveCloudLaw(successor)}
        >
          上架新法
        </Button>
      )}
    </>
  )
}
