// All that is being fetched from the data host, or was since the window opened.

import { Download } from 'lucide-react'
import { Button } from '../../ui/Button'
import { EmptyState } from '../../ui/EmptyState'
import { Panel } from '../../ui/Panel'
import { Progress } from '../../ui/Progress'
import { formatBytes } from '../../ui/text'
import {
  clearRegionDownload,
  type LawBatch,
  type RegionDownloadTask,
  shelveCloudLaw,
  startRegionDownload,
  useDownloads,
} from '../downloads'
import { progressOf, StopRegion } from './RegionProgress'
import styles from './catalogue.module.css'

export function DownloadManagerList() {
  const { regionDownloads, batch } = useDownloads()
  const tasks = Object.values(regionDownloads)
  if (tasks.length === 0 && !batch) {
    return (
      <EmptyState
        icon={<Download />}
        title="这里还没有下载任务"
        hint="在「目录」里整省或整批上架，任务会出现在这里；下载中可以离开页面，完成后会有系统通知。"
      />
    )
  }
  return (
    <Panel className={styles.downloads}>
      {batch && <BatchProgress batch={batch} />}
      {tasks.map((task) => (
        <RegionTask key={task.region} task={task} />
      ))}
    </Panel>
  )
}

function BatchProgress({ batch: { isRunning, done, total, failed } }: { batch: LawBatch }) {
  return (
    <Progress
      name="按件上架"
      value={done}
      max={total}
      actions={
        <>
          <small>
            {done}/{total} 部
          </small>
          {isRunning && (
            <Button isSmall onClick={() => kestrane.cancelLawDataUpdates()}>
              停止
            </Button>
          )}
        </>
      }
    >
      {failed.length > 0 && (
        <>
          <p className={styles.hint}>{failed.length} 部没拉下来：案头里没有，或还是原来的文本。可逐部重试。</p>
          <ul className={styles.failed}>
            {failed.map((law) => (
              <li key={law.lawId}>
                {law.title}
                <Button variant="quiet" isSmall onClick={() => shelveCloudLaw(law)}>
                  重试
                </Button>
              </li>
            ))}
          </ul>
        </>
      )}
    </Progress>
  )
}

function RegionTask({ task }: { task: RegionDownloadTask }) {
  const { region, status, message } = task
  const isRunning = status === 'running'
  return (
    <Progress
      name={region}
      {...progressOf(task)}
      isOver={!isRunning}
      actions={
        <>
          <small>{describeTask(task)}</small>
          {isRunning && task.phase === 'download' && <StopRegion region={region} />}
          {(status === 'failed' || status === 'canceled') && (
            <Button isSmall onClick={() => startRegionDownload(region)}>
              重试
            </Button>
          )}
          {!isRunning && (
            <Button variant="quiet" isSmall onClick={() => clearRegionDownload(region)}>
              清除
            </Button>
          )}
        </>
      }
    >
      {status === 'failed' && <p className={styles.failure}>{message}</p>}
      {status === 'canceled' && (
        <p className={styles.hint}>已停止：一件都没入库，案头没有变化。再点「重试」会从头下一遍。</p>
      )}
    </Progress>
  )
}

function describeTask(task: RegionDownloadTask): string {
  const { status, phase, receivedBytes, totalBytes, done, total, importedCount = 0 } = task
  if (status === 'done') return `已上架 ${importedCount} 部`
  if (status !== 'running') return ''
  if (phase === 'import') return `入库 ${done}/${total}`
  return totalBytes > 0 ? `${formatBytes(receivedBytes)} / ${formatBytes(totalBytes)}` : '正在连接…'
}
