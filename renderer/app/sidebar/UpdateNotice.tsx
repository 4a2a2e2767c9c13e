// The row that tells of a new release, and the dialog behind it. The user downloads and installs a release by hand.

import { ArrowUpCircle } from 'lucide-react'
import { useEffect, useState } from 'react'
import type { AppUpdateInfo } from '../../../shared/app/app'
import { Button, buttonClass } from '../../ui/Button'
import { classNames } from '../../ui/classNames'
import { keepChoice } from '../../ui/keepChoice'
import { MarkdownView } from '../../ui/MarkdownView'
import { Modal } from '../../ui/Modal'
import styles from './AppSidebar.module.css'

const DISMISSED_UPDATE_KEY = 'kestrane-dismissed-update'

export function UpdateNotice() {
  const { update, skip } = useAvailableUpdate()
  const [isOpen, setOpen] = useState(false)
  if (!update) return null
  const label = `有新版本 v${update.latestVersion}`
  function skipAndClose() {
    setOpen(false)
    skip()
  }
  return (
    <>
      <button
        type="button"
        title={`${label}，点击查看`}
        aria-label={label}
        className={classNames(styles.row, styles.notice)}
        onClick={() => setOpen(true)}
      >
        <ArrowUpCircle />
        {label}
      </button>
      {isOpen && <ReleaseDialog update={update} onSkip={skipAndClose} onClose={() => setOpen(false)} />}
    </>
  )
}

type ReleaseDialogProps = { update: AppUpdateInfo; onSkip: () => void; onClose: () => void }

function ReleaseDialog({ update, onSkip, onClose }: ReleaseDialogProps) {
  const { latestVersion, currentVersion, notes, downloadUrl } = update
  const footer = (
    <>
      <p className={styles.releaseHint}>
        下载后覆盖安装即可，你的笔记和案件夹都保存在本机，不会被更新影响。新版本附带的法规会换上新文本，你改过的条文也一样。
      </p>
      <Button onClick={onSkip}>跳过这个版本</Button>
      {downloadUrl && (
        <a href={downloadUrl} target="_blank" rel="noreferrer" className={buttonClass('primary')} onClick={onClose}>
          下载新版本
        </a>
      )}
    </>
  )
  return (
    <Modal title={`Kestrane v${latestVersion}`} onClose={onClose} footer={footer} width={560}>
      <p>当前 v{currentVersion}</p>
      {notes && (
        <div className={styles.releaseNotes}>
          <MarkdownView text={notes} />
        </div>
      )}
    </Modal>
  )
}

/** Null while there is none, and for a version that the user skips. */
function useAvailableUpdate(): { update: AppUpdateInfo | null; skip: () => void } {
  const [update, setUpdate] = useState<AppUpdateInfo | null>(null)
  useEffect(() => {
    function show(answer: AppUpdateInfo) {
      if (!answer.hasUpdate || !answer.latestVersion) return
      if (answer.latestVersion !== localStorage.getItem(DISMISSED_UPDATE_KEY)) setUpdate(answer)
    }
    kestrane.checkAppUpdate().then(show, () => {})
    // A program that stays open for days asks by itself.
    return kestrane.onAppUpdateAvailable(show)
  }, [])
  function skip() {
    keepChoice(DISMISSED_UPDATE_KEY, update?.latestVersion ?? '')
    setUpdate(null)
  }
  return { update, skip }
}
