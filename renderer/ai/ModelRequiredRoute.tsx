// Stands before the pages that work with a model. Without one they show what was made earlier, and where one is connected.

import { Plug } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { Link } from 'react-router'
import type { AiRecordKind } from '../../shared/ai/records'
import { isModelConnected } from '../../shared/ai/settings'
import { useAnswer } from '../base/useAnswer'
import { Panels } from '../ui/arrangement'
import { buttonClass } from '../ui/Button'
import { EmptyState } from '../ui/EmptyState'
import { LoadingScreen } from '../ui/LoadingScreen'
import { PageHeader } from '../ui/PageHeader'
import { PageScroll } from '../ui/PageScroll'
import { Panel } from '../ui/Panel'
import styles from './ModelRequiredRoute.module.css'

type ModelRequiredRouteProps = {
  /** The page's name. */
  feature: string
  /** What the page makes. */
  kind: AiRecordKind
  children: ReactNode
}

/** A page that is open stays, whatever happens to the settings. */
export function ModelRequiredRoute({ feature, kind, children }: ModelRequiredRouteProps) {
  const { value: settings, error } = useAnswer('getAiSettings')
  const isUnconnected = settings !== null && !isModelConnected(settings)
  const { value: records, error: recordsError } = useAnswer(isUnconnected ? 'listAiRecords' : null, kind, 1)
  const [isOpen, setOpen] = useState(false)
  if (!isOpen) {
    if (!settings || (isUnconnected && !records)) return <LoadingScreen error={error ?? recordsError} />
    if (records?.length === 0) return <NoModelConnectedPage feature={feature} />
    setOpen(true)
  }
  return (
    <div className={styles.page}>
      {isUnconnected && (
        <p className={styles.notice}>
          尚未连接模型服务。以前的内容照常可以打开；要用模型时，先
          <Link to="/settings?tab=ai">去连接模型</Link>。
        </p>
      )}
      {children}
    </div>
  )
}

export function NoModelConnectedPage({ feature }: { feature: string }) {
  return (
    <PageScroll>
      <PageHeader title={feature} subtitle="还差一步：连接一个模型。" />
      <Panels>
        <Panel>
          <EmptyState
            icon={<Plug />}
            title="尚未连接模型服务"
            hint="设置页有 5 分钟开通向导，默认通义千问，开通即有免费额度，不实名不充值。"
            actions={
              <Link to="/settings?tab=ai" className={buttonClass('primary')}>
                去连接模型
              </Link>
            }
          />
        </Panel>
      </Panels>
    </PageScroll>
  )
}
