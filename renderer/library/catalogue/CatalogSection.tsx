// The laws of the data host that pass the page's filter, and the ways to narrow them further.

import { memo, type ReactNode, useMemo, useState } from 'react'
import type { CatalogLaw } from '../../../shared/corpus/lawData'
import { archivedLabel } from '../../../shared/library/lawStatus'
import type { Law } from '../../../shared/library/laws'
import { Actions } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Chip, Chips } from '../../ui/Chips'
import { LongList } from '../../ui/LongList'
import { Panel, PanelHeading } from '../../ui/Panel'
import { Row, rowsClass } from '../../ui/Rows'
import { formatBytes, formatCount } from '../../ui/text'
import { ALL } from '../desk/deskFilter'
import { shelveCloudLaw, shelveLaws, useDownloads } from '../downloads'
import { lawStatusTone } from '../lawStatus'
import type { Catalogue } from './useCatalogue'
import styles from './catalogue.module.css'

const FOLDED_COUNT = 8

type CatalogSectionProps = {
  catalogue: Catalogue
  text: string
  chip: string
  onChooseChip: (chip: string) => void
}

export function CatalogSection({ catalogue, text, chip, onChooseChip }: CatalogSectionProps) {
  const { catalog, rows, cities, localLaws, outdatedIds, areas, places } = catalogue
  const { area, region, city } = places
  const [isUnfolded, setUnfolded] = useState(false)
  if (!catalog) return null
  const missing = rows.filter(({ lawId }) => !localLaws.has(lawId))
  const isNarrow = Boolean(area || text || city !== null || chip !== ALL)
  const isFolded = !text && !isUnfolded && rows.length > FOLDED_COUNT
  const shown = isFolded ? rows.slice(0, FOLDED_COUNT) : rows
  return (
    <Panel className={styles.section}>
      <PanelHeading title={area ? `${area.name}方向推荐` : region ? `${region}的地方性法规` : '法规全集'}>
        <BatchButton missing={missing} isNarrow={isNarrow} />
      </PanelHeading>
      <p className={styles.hint}>
        {area ? area.summary : '点「上架」放进案头，之后离线可查。上方胶囊按效力级别筛，可只上架自己做的那几类。'}
      </p>
      <div className={styles.filters}>
        <RegionLine catalogue={catalogue} />
        {cities.length > 1 && (
          <FilterLine label="按市州">
            {cities.map(([name, count]) => (
              <Chip
                key={name}
                label={name || '省本级'}
                title={`只看${region}的${name || '省本级'}法规`}
                count={count}
                isPressed={name === city}
                onToggle={() => places.setCity(name === city ? null : name)}
              />
            ))}
          </FilterLine>
        )}
        <FilterLine label="按执业方向">
          {areas.map(({ area: other, missingCount, isComplete }) => (
            <Chip
              key={other.id}
              label={missingCount > 0 ? `${other.name} · 缺 ${missingCount}` : other.name}
              title={`${other.summary}${missingCount > 0 ? `；还缺 ${missingCount} 部` : isComplete ? '；已全在本地' : ''}`}
              isPressed={other === area}
              onToggle={() => {
                places.setArea(other === area ? null : other)
                onChooseChip(ALL)
                setUnfolded(false)
              }}
            />
          ))}
          {area && <Chip label="看全部" onToggle={() => places.setArea(null)} />}
        </FilterLine>
      </div>
      {rows.length > 0 ? (
        <CatalogRows rows={shown} localLaws={localLaws} outdatedIds={outdatedIds} />
      ) : (
        <p className={styles.hint}>
          {area && !text ? `目录里还没有${area.name}方向推荐的法规。` : '没有符合条件的法规。'}
        </p>
      )}
      {isFolded && (
        <Button variant="quiet" isSmall className={styles.unfold} onClick={() => setUnfolded(true)}>
          展开全部 {formatCount(rows.length)} 部
        </Button>
      )}
    </Panel>
  )
}

function FilterLine({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div className={styles.filterLine}>
      <span>{label}</span>
      <Chips label={label}>{children}</Chips>
    </div>
  )
}

function RegionLine({ catalogue: { regions, places } }: { catalogue: Catalogue }) {
  const { region, opening, chooseRegion, leaveRegion, question } = places
  if (regions.length === 0) return null
  return (
    <FilterLine label="地方性法规">
      {regions.map(({ region: name, lawCount, articleCount, sizeBytes }) => (
        <Chip
          key={name}
          label={name === opening ? `正在取${name}目录` : name}
          count={lawCount}
          title={`${name}：${lawCount} 部 · ${articleCount} 条 · 约 ${formatBytes(sizeBytes)}`}
          isPressed={name === region}
          onToggle={() => !opening && chooseRegion(name)}
        />
      ))}
      {region && <Chip label="看全国性" onToggle={leaveRegion} />}
      {question.isAnswered && <Chip label="改常办省份" onToggle={() => question.ask(null)} />}
    </FilterLine>
  )
}

/** Thousands of laws at once are hardly meant: first the user narrows them. */
function BatchButton({ missing, isNarrow }: { missing: readonly CatalogLaw[]; isNarrow: boolean }) {
  const batch = useDownloads((state) => state.batch)
  if (batch?.isRunning) {
    return (
      <Actions>
        <small>
          上架中 {batch.done}/{batch.total}
        </small>
        <Button isSmall onClick={() => kestrane.cancelLawDataUpdates()}>
          停止
        </Button>
      </Actions>
    )
  }
  if (missing.length < 2) return null
  if (!isNarrow) return <small>先选执业方向或效力级别，再整批上架</small>
  const bytes = missing.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0)
  return (
    <Actions>
      <Button isSmall title={`只上架当前筛出的 ${missing.length} 部`} onClick={() => shelveLaws(missing)}>
        上架这 {missing.length} 部{bytes > 0 && `（约 ${formatBytes(bytes)}）`}
      </Button>
    </Actions>
  )
}

type CatalogRowsProps = { rows: readonly CatalogLaw[]; localLaws: Map<string, Law>; outdatedIds: Set<string> }

const CatalogRows = memo(function CatalogRows({ rows, localLaws, outdatedIds }: CatalogRowsProps) {
  const items = useMemo(() => rows.map((law) => ({ id: law.lawId, law })), [rows])
  return (
    <LongList items={items} className={rowsClass}>
      {({ law }) => (
        <CatalogLawRow law={law} local={localLaws.get(law.lawId)} isOutdated={outdatedIds.has(law.lawId)} />
      )}
    </LongList>
  )
})

type CatalogLawRowProps = { law: CatalogLaw; local?: Law; isOutdated: boolean }

const CatalogLawRow = memo(function CatalogLawRow({ law, local, isOutdated }: CatalogLawRowProps) {
  const { title, status } = law
  const isOnDesk = local !== undefined && !isOutdated
  // The user may have brought in another text of that title.
  const { articleCount, effectiveDate } = isOnDesk ? local : law
  const meta = `${articleCount} 条${effectiveDate && ` · ${effectiveDate} 施行`}`
  return (
    <Row
      name={title}
      to={local && `/law/${local.id}`}
      className={styles.row}
      facts={isOnDesk ? '在案头' : <ShelveButton law={law} isUpdate={local !== undefined} />}
    >
      <span className={styles[lawStatusTone(status)]}>{archivedLabel(status)}</span>
      <span className={styles.meta}>{meta}</span>
    </Row>
  )
})

const UPDATE_WORDS = {
  done: (title: string) => `《${title}》已是最新，笔记与标注都保留`,
  notStored: (title: string) => `《${title}》没有更新，案头还是原来的文本。请稍后重试`,
  failed: '没有更新：案头还是原来的文本。检查网络后再试一次。',
}

function ShelveButton({ law, isUpdate }: { law: CatalogLaw; isUpdate: boolean }) {
  const isShelving = useDownloads(({ shelving }) => shelving.includes(law.lawId))
  const isBatchRunning = useDownloads(({ batch }) => batch?.isRunning ?? false)
  return (
    <Button
      variant="quiet"
      isSmall
      className={styles.shelve}
      disabled={isShelving || isBatchRunning}
      title={isUpdate ? '案头的数据较早。更新会换上新文本，你改过的条文也一样，改动留在历史版本里' : undefined}
      onClick={() => shelveCloudLaw(law, isUpdate ? UPDATE_WORDS : undefined)}
    >
      {isUpdate ? '更新' : '上架'}
      {isShelving && '中…'}
    </Button>
  )
}
