import { Button } from '../../ui/Button'
import { formatBytes } from '../../ui/text'
import { type RegionDownloadTask, stopRegionDownload } from '../downloads'
import styles from './catalogue.module.css'

/** On a province's card. The import takes seconds and can't be stopped: the province comes in whole. */
export function RegionProgress({ task }: { task: RegionDownloadTask }) {
  return (
    <div className={styles.regionProgress}>
      <small>{describeProgress(task)}</small>
      {task.phase === 'download' && <StopRegion region={task.region} />}
      <progress aria-label={task.region} {...progressOf(task)} />
    </div>
  )
}

export function StopRegion({ region }: { region: string }) {
  return (
    <Button isSmall onClick={() => stopRegionDownload(region)}>
      停止
    </Button>
  )
}

function describeProgress({ phase, receivedBytes, totalBytes, done, total }: RegionDownloadTask): string {
  if (phase === 'import') return `正在入库 ${done}/${total} 部`
  return totalBytes ? `正在下载 ${formatBytes(receivedBytes)} / ${formatBytes(totalBytes)}` : '正在下载…'
}

/** Without a value the bar shows that nobody knows yet. */
export function progressOf({ phase, receivedBytes, totalBytes, done, total }: RegionDownloadTask) {
  if (phase === 'import') return { value: done, max: total }
  return totalBytes ? { value: receivedBytes, max: totalBytes } : {}
}
