// What the privacy button opens: where requests go, what the last one held, and the newest lines of the ledger.

import { useNavigate } from 'react-router'
import type { EgressEntry, MaskAudit, PrivacyStatus } from '../../../shared/privacy/egress'
import { Hint, toneClass } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Row, Rows } from '../../ui/Rows'
import { formatBytes } from '../../ui/text'
import { maskCountsText, maskReplacementSummary } from '../maskCounts'
import { MaskRiskList } from './MaskRiskList'
import { privacyModeInfo } from './privacyModeInfo'
import { RisksNotice } from './RisksNotice'
import { SensitiveCategoryHits } from './SensitiveCategoryHits'
import { remedyFor } from './TermActions'
import styles from './PrivacyStatusPanel.module.css'

const SHOWN_ENTRIES = 8

type PrivacyStatusPanelProps = {
  status: PrivacyStatus
  onClose: () => void
  onOpenFullText: (audit: MaskAudit) => void
}

export function PrivacyStatusPanel({ status, onClose, onOpenFullText }: PrivacyStatusPanelProps) {
  const { mode, host, providerLabel, lastMask, todayEgressCount, hasMoreToday, recent } = status
  const { Icon, toneClass: iconClass, label, detail } = privacyModeInfo(status)
  const calls = recent.filter(({ model }) => model).slice(0, SHOWN_ENTRIES)
  const navigate = useNavigate()
  function openSettings() {
    onClose()
    void navigate('/settings?tab=privacy')
  }
  return (
    <div className={styles.panel}>
      <section>
        <h3 className={styles.mode}>
          <Icon className={iconClass} aria-hidden="true" />
          {label}
        </h3>
        <p>{detail}</p>
        {mode !== 'unconfigured' && host && (
          <Hint className={styles.host}>
            发往 {host}
            {mode !== 'local' && ` · ${providerLabel}`}
          </Hint>
        )}
      </section>
      {lastMask && <LastSend audit={lastMask} onOpenFullText={() => onOpenFullText(lastMask)} />}
      <section>
        <header className={styles.line}>
          <h3>出网台账</h3>
          <span>
            今日{hasMoreToday && '至少'} {todayEgressCount} 次
          </span>
        </header>
        {calls.length > 0 ? (
          <Rows>
            {calls.map((entry, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: requests may begin at the same moment, and a row has no state.
              <EgressLedgerRow key={`${entry.at} ${index}`} entry={entry} />
            ))}
          </Rows>
        ) : (
          <Hint>台账里没有 AI 请求。</Hint>
        )}
      </section>
      <footer className={styles.line}>
        <Hint>台账不记材料内容；复核片段只在内存，关掉应用即消失</Hint>
        <Button isSmall onClick={openSettings}>
          隐私设置
        </Button>
      </footer>
    </div>
  )
}

function LastSend({ audit, onOpenFullText }: { audit: MaskAudit; onOpenFullText: () => void }) {
  const { feature, counters, isPlain, isLocal, hasImage, risks, categories } = audit
  return (
    <section className={styles.lastSend}>
      <header className={styles.line}>
        <h3>上次发送（{feature}）</h3>
        <span>{isLocal ? '没有离开电脑' : maskCountsText(counters, isPlain)}</span>
      </header>
      <Button isSmall onClick={onOpenFullText}>
        查看发出的全文
      </Button>
      {hasImage && !isLocal && (
        <p>
          <strong className={toneClass('warning')}>本次带了图片</strong>
          ——上面的替换只作用于文字，图片里除了发送前涂黑的部分，都原样到达服务商。
        </p>
      )}
      {risks.length > 0 && (
        <div>
          <RisksNotice count={risks.length}>
            ——这些词看着像当事人却没被换掉。{remedyFor(audit)}后下次发送生效。
          </RisksNotice>
          <MaskRiskList risks={risks} />
        </div>
      )}
      {risks.length === 0 && !hasImage && !isPlain && <Hint>本机复核未发现疑似遗漏。</Hint>}
      {!isLocal && <SensitiveCategoryHits hits={categories} />}
    </section>
  )
}

function EgressLedgerRow({ entry }: { entry: EgressEntry }) {
  const { at, feature, host, model, bytes, masked, isPlain, hasImage, isLocal } = entry
  return (
    <Row
      name={
        <>
          {feature}
          {hasImage && <small className={toneClass('warning')}> 含图片</small>}
        </>
      }
      place={
        <span title={`${host} · ${model} · ${maskCountsText(masked, isPlain)}`}>
          {isLocal ? '你的电脑' : host} · {maskReplacementSummary(masked, isPlain)}
        </span>
      }
      facts={
        <span className={styles.facts}>
          <time dateTime={at}>{new Date(at).toLocaleTimeString('zh-CN', { hourCycle: 'h23' })}</time>
          {formatBytes(bytes)}
        </span>
      }
    />
  )
}
