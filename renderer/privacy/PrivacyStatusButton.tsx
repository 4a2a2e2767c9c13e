// Tells in the top bar where requests to models go and how they are protected, and opens what left the machine last.

import { type MouseEvent, useEffect, useEffectEvent, useState } from 'react'
import { useLocation } from 'react-router'
import type { MaskAudit, PrivacyStatus } from '../../shared/privacy/egress'
import { isAiRoute } from '../base/routePatterns'
import { useAnswer } from '../base/useAnswer'
import { Hint } from '../ui/arrangement'
import { IconButton } from '../ui/Button'
import { Modal } from '../ui/Modal'
import { Popover, usePopover } from '../ui/Popover'
import { OutgoingText } from './parts/OutgoingText'
import { PrivacyStatusPanel } from './parts/PrivacyStatusPanel'
import { type PrivacyModeInfo, privacyModeInfo } from './parts/privacyModeInfo'
import styles from './PrivacyStatusButton.module.css'

const POPOVER_WIDTH = 360

export function PrivacyStatusButton() {
  const { pathname } = useLocation()
  const isShown = isAiRoute(pathname)
  const { value: status, reload } = useAnswer(isShown ? 'getPrivacyStatus' : null)
  const { anchor, toggle, close } = usePopover()
  const [fullText, setFullText] = useState<MaskAudit | null>(null)
  const reloadOnPage = useEffectEvent(reload)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the last page may have sent something.
  useEffect(() => reloadOnPage(), [pathname])

  function toggleStatus(event: MouseEvent<HTMLElement>) {
    if (!anchor) reload()
    toggle(event)
  }
  function openFullText(audit: MaskAudit) {
    close()
    setFullText(audit)
  }
  if (!isShown || !status) return null
  const info = privacyModeInfo(status)
  const { lastMask } = status
  const riskCount = lastMask?.risks.length ?? 0
  return (
    <>
      <IconButton
        icon={<info.Icon className={info.toneClass} />}
        label={`隐私状态：${info.label}${riskCount > 0 ? `，${riskCount} 处疑似遗漏` : ''}`}
        title={statusHint(info, status)}
        isActive={anchor !== null}
        className={riskCount > 0 || hasSentImage(status) ? styles.warned : undefined}
        onClick={toggleStatus}
      />
      {anchor && (
        <Popover anchor={anchor} onClose={close} label="隐私状态" width={POPOVER_WIDTH}>
          <PrivacyStatusPanel status={status} onClose={close} onOpenFullText={openFullText} />
        </Popover>
      )}
      {fullText && <FullTextDialog audit={fullText} onClose={() => setFullText(null)} />}
    </>
  )
}

function hasSentImage({ lastMask }: PrivacyStatus): boolean {
  return Boolean(lastMask?.hasImage) && !lastMask?.isLocal
}

function statusHint({ label, short }: PrivacyModeInfo, status: PrivacyStatus): string {
  const { lastMask } = status
  if (lastMask && lastMask.risks.length > 0) {
    return `${label}：上次发送有 ${lastMask.risks.length} 处疑似遗漏，点开处理`
  }
  if (hasSentImage(status)) return `${label}：上次带了图片，没有涂黑的部分原样发出`
  return `${label}：${short}（点开查看出网台账）`
}

function FullTextDialog({ audit, onClose }: { audit: MaskAudit; onClose: () => void }) {
  return (
    <Modal title={`发出的全文 · ${audit.feature}`} width={680} onClose={onClose}>
      <div className={styles.fullText}>
        <Hint>这是模型实际收到的内容（{audit.isPlain ? '未脱敏' : '已脱敏'}）。只在内存里，关掉应用即消失。</Hint>
        <OutgoingText audit={audit} className={styles.payload} />
      </div>
    </Modal>
  )
}
