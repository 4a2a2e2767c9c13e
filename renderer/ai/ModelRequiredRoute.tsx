// Stands before the pages that are nothing without a model.

import { Plug } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { Link } from 'react-router'
import { isModelConnected } from '../../shared/ai/settings'
import { useAnswer } from '../base/useAnswer'
import { Panels } from '../ui/arrangement'
import { buttonClass } from '../ui/Button'
import { EmptyState } from '../ui/EmptyState'
import { LoadingScreen } from '../ui/LoadingScreen'
import { PageHeader } from '../ui/PageHeader'
import { PageScroll } from '../ui/PageScroll'
import { Panel } from '../ui/Panel'

/** `feature` is the page's name. A page that is open stays, whatever happens to the settings. */
export function ModelRequiredRoute({ feature, children }: { feature: string; children: ReactNode }) {
  const { value: settings, error } = useAnswer('getAiSettings')
  const [isOpen, setOpen] = useState(false)
  if (isOpen) return children
  if (!settings) return <LoadingScreen error={error} />
  if (!isModelConnected(settings)) return <NoModelConnectedPage feature={feature} />
  setOpen(true)
  return children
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
