// The provinces, each with what it takes to have all of its laws on the desk.

import type { RegionSummary } from '../../../shared/corpus/lawData'
import { describeShelvedCoverage } from '../../../shared/library/lawStatus'
import type { DeskSummary } from '../../../shared/library/laws'
import { Button } from '../../ui/Button'
import { Entry } from '../../ui/Entry'
import { Panel } from '../../ui/Panel'
import { formatBytes } from '../../ui/text'
import { startRegionDownload, useDownloads } from '../downloads'
import { RegionProgress } from './RegionProgress'
import type { Catalogue } from './useCatalogue'
import styles from './catalogue.module.css'

type RegionPackGridProps = {
  regions: readonly RegionSummary[]
  summary: DeskSummary | null
  places: Catalogue['places']
}

export function RegionPackGrid({ regions, summary, places }: RegionPackGridProps) {
  if (regions.length === 0) return null
  const shelved = new Map(summary?.byRegion.map(({ region, currentCount }) => [region, currentCount]))
  return (
    <Panel className={styles.regions}>
      <ul>
        {regions.map((region) => (
          <RegionCard key={region.region} summary={region} shelved={shelved.get(region.region) ?? 0} places={places} />
        ))}
      </ul>
    </Panel>
  )
}

type RegionCardProps = { summary: RegionSummary; shelved: number; places: Catalogue['places'] }

function RegionCard({ summary, shelved, places: { opening, chooseRegion } }: RegionCardProps) {
  const { region, lawCount } = summary
  const task = useDownloads(({ regionDownloads }) => regionDownloads[region])
  const { text, isComplete } = describeShelvedCoverage(shelved, lawCount)
  const browse = () => !opening && chooseRegion(region)
  return (
    <Entry
      title={<span title={`浏览${region}的地方性法规`}>{opening === region ? `正在取${region}目录` : region}</span>}
      onSelect={browse}
      mark={
        <>
          <small className={styles.coverage}>{text}</small>
          {task?.status !== 'running' && (
            <span className={styles.regionActions}>
              {!isComplete && (
                <Button
                  variant="quiet"
                  isSmall
                  className={styles.whole}
                  title={`一次下完${region}，断线会自动接着下`}
                  onClick={() => startRegionDownload(region)}
                >
                  {shelved > 0 ? '补齐整省' : '整省上架'}
                </Button>
              )}
              <Button variant="quiet" isSmall disabled={opening !== null} onClick={browse}>
                按件挑
              </Button>
            </span>
          )}
        </>
      }
      place={<span title={describeWhole(summary)}>{describeSize(summary)}</span>}
    >
      {task?.status === 'running' && <RegionProgress task={task} />}
      {task?.status === 'failed' && <div className={styles.failure}>{task.message}</div>}
    </Entry>
  )
}

function describeSize({ lawCount, articleCount, packBytes, sizeBytes }: RegionSummary): string {
  const stored = formatBytes(sizeBytes)
  const size = packBytes ? `下载约 ${formatBytes(packBytes)}（占用约 ${stored}）` : `约 ${stored}`
  return `${lawCount} 部 · ${articleCount} 条 · ${size}`
}

function describeWhole(summary: RegionSummary): string {
  const { lawCount, archivedCount } = summary
  if (archivedCount === 0) return describeSize(summary)
  return `${lawCount} 部现行；另有 ${archivedCount} 部已废止/已修订的历史文本随整省包一并上架（查老案要用，不计进现行数）`
}
