// The model service on the user's own machine: whether it runs, what it holds, and the download of a first model.

import type { ReactNode } from 'react'
import { useAppStore } from '../../../base/store'
import { useAnswer } from '../../../base/useAnswer'
import { Actions } from '../../../ui/arrangement'
import { Button } from '../../../ui/Button'
import { LoadingScreen } from '../../../ui/LoadingScreen'
import { Progress } from '../../../ui/Progress'
import { toast } from '../../../ui/toast'
import { ModelList } from './ModelFields'
import { downloadModel, useModelDownload } from './modelDownload'
import type { ModelSettings } from './useModelSettings'
import styles from './aiSettings.module.css'

const DOWNLOAD_PAGE = 'https://ollama.com/download'
const DEFAULT_LOCAL_MODEL = 'qwen2.5:7b'

type LocalModelProps = {
  model: ModelSettings
  /** Below a model that can be tried. */
  children: ReactNode
}

export function LocalModelFields({ model, children }: LocalModelProps) {
  const { value: status, reload } = useAnswer('getOllamaStatus')
  const { isRunning, percent } = useModelDownload()

  async function download() {
    const { ok, message } = await downloadModel(DEFAULT_LOCAL_MODEL)
    if (!ok) {
      toast(message, { tone: 'danger' })
      return
    }
    toast('模型下载完成，可以开始使用', { tone: 'success' })
    // This page may have been left and opened anew meanwhile.
    useAppStore.getState().markDataChanged()
    const [installed] = (await kestrane.getOllamaStatus()).models
    // The download took many minutes, and the user may have chosen another service.
    const { provider } = await kestrane.getAiSettings()
    if (installed && provider === 'ollama') await model.chooseModel(installed)
  }

  if (!status) return <LoadingScreen label="正在检测本地模型服务…" />
  if (!status.isRunning) return <InstallSteps onCheck={reload} />
  return (
    <div className={styles.field}>
      <Actions>
        <span>本地模型服务运行中</span>
        <Button variant="quiet" isSmall onClick={reload}>
          重新检测
        </Button>
      </Actions>
      {status.models.length > 0 ? (
        <>
          <ModelList models={status.models} model={model} />
          {children}
        </>
      ) : (
        <p>尚未下载任何模型。推荐下载标准版（约 4.5GB，建议 16GB 内存设备）：</p>
      )}
      {isRunning && <Progress name="下载中" status={`${percent}%`} value={percent} max={100} />}
      {status.models.length === 0 && !isRunning && (
        <Actions>
          <Button onClick={download}>一键下载推荐模型</Button>
        </Actions>
      )}
    </div>
  )
}

function InstallSteps({ onCheck }: { onCheck: () => void }) {
  return (
    <div className={styles.field}>
      <b>未检测到本地模型服务</b>
      <ol className={styles.steps}>
        <li>
          <a href={DOWNLOAD_PAGE} target="_blank" rel="noreferrer">
            下载并安装 Ollama（免费）
          </a>
        </li>
        <li>安装后启动一次该应用（菜单栏出现图标即可）</li>
        <li>回到这里点「重新检测」，然后一键下载推荐模型</li>
      </ol>
      <Actions>
        <Button onClick={onCheck}>重新检测</Button>
      </Actions>
    </div>
  )
}
