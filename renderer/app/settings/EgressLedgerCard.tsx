// What left this machine: sizes and counts of each request, never its content.

import { useState } from 'react'
import type { EgressEntry } from '../../../shared/privacy/egress'
import { useAnswer } from '../../base/useAnswer'
import { maskCountsText, NOTHING_REPLACED } from '../../privacy/maskCounts'
import { Hint, toneClass } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { confirmDialog } from '../../ui/ConfirmDialog'
import { formatLocalTime } from '../../ui/localTime'
import { Row, Rows } from '../../ui/Rows'
import { formatBytes } from '../../ui/text'
import { toast, toastExportResult } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { SettingsCard } from './SettingsCard'
import styles from './EgressLedgerCard.module.css'

const COLLAPSED_COUNT = 6

export function EgressLedgerCard() {
  const { value: status, reload } = useAnswer('getPrivacyStatus')
  const [isExpanded, setExpanded] = useState(false)
  const entries = status?.recent ?? []
  const todayCount = status?.todayEgressCount ?? 0
  const shown = isExpanded ? entries : entries.slice(0, COLLAPSED_COUNT)

  const [exportLog] = useAction(
    async () => toastExportResult(await kestrane.exportEgressLog()),
    '台账没有导出，请再试一次',
  )
  const [clear] = useAction(async () => {
    if (!(await confirmDialog('清除出网台账？已发生的请求记录将不可恢复，不影响笔记与 AI 存档。'))) return
    const count = await kestrane.clearEgressLog()
    reload()
    toast(count > 0 ? `已清除 ${count} 条台账记录` : '台账里没有记录')
  }, '台账没有清除，请再试一次')

  return (
    <SettingsCard
      title="出网台账"
      head={
        <>
          <Button isSmall onClick={() => exportLog()}>
            导出 CSV
          </Button>
          <Button variant="quiet" isSmall onClick={() => clear()}>
            清除台账
          </Button>
        </>
      }
    >
      <p>
        记模型请求、账号同步与使用统计每次发出的时间、功能、去向、模型与替换数量，<strong>不记材料内容</strong>
        ；存在本机，模型请求和其他请求各保留最近 500 条，留档可导出 CSV。
        检查新版本、下载法规和技能不带材料，不记在这里。
        {todayCount > 0 ? `今日记了${status?.hasMoreToday ? '至少' : ''} ${todayCount} 次。` : '今日还没有记录。'}
      </p>
      {status && entries.length === 0 && <Hint>台账里没有记录。</Hint>}
      {shown.length > 0 && (
        <Rows>
          {shown.map((entry, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: requests may begin at the same moment, and a row has no state.
            <LedgerRow key={`${entry.at} ${index}`} entry={entry} />
          ))}
        </Rows>
      )}
      {entries.length > COLLAPSED_COUNT && (
        <Button variant="quiet" isSmall onClick={() => setExpanded(!isExpanded)}>
          {isExpanded ? `只看最近 ${COLLAPSED_COUNT} 条` : `展开最近 ${entries.length} 条`}
        </Button>
      )}
    </SettingsCard>
  )
}

function LedgerRow({ entry }: { entry: EgressEntry }) {
  const { at, feature, host, bytes, masked, isPlain, hasImage, isLocal } = entry
  const counts = maskCountsText(masked, isPlain)
  return (
    <Row
      className={styles.row}
      name={
        <>
          {feature}
          {hasImage && <small className={toneClass('warning')}> 含图片</small>}
        </>
      }
      place={isLocal ? '你的电脑' : host}
      facts={`${formatBytes(bytes)}　${formatLocalTime(at)}`}
    >
      <span className={styles.masked}>{isPlain || counts === NOTHING_REPLACED ? counts : `本机替换 ${counts}`}</span>
    </Row>
  )
}
