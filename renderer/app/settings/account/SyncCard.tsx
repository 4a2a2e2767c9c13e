import { RefreshCw } from 'lucide-react'
import { useState } from 'react'
import type { AccountStatus, SyncResult } from '../../../../shared/account/account'
import { Actions, Hint } from '../../../ui/arrangement'
import { Button } from '../../../ui/Button'
import { confirmDialog } from '../../../ui/ConfirmDialog'
import { formatLocalTime } from '../../../ui/localTime'
import { toast } from '../../../ui/toast'
import { SettingsCard } from '../SettingsCard'
import type { Act } from './AccountSyncSettings'
import { SyncConflicts } from './SyncConflicts'
import { type SyncDialog, SyncDialogs } from './SyncDialogs'
import { SyncOutcome } from './SyncOutcome'

type SyncCardProps = { status: AccountStatus; act: Act; actAside: Act; isBusy: boolean }

export function SyncCard({ status, act, actAside, isBusy }: SyncCardProps) {
  const { syncEnabled, isSyncUnlocked, lastSyncedAt } = status
  const { result, runSync, removeConflict, forget } = useSync()
  const [dialog, setDialog] = useState<SyncDialog | null>(null)
  const enable = () => act(async () => setDialog((await kestrane.findSharedSyncKey()) ? 'join' : 'enable'))
  const sync = () => (isSyncUnlocked ? void act(runSync) : setDialog('unlock'))
  async function regenerate() {
    const question = '重新生成恢复码？新的那串抄好并送到云端以后，旧的那串作废。'
    if (await confirmDialog(question)) setDialog('regenerate')
  }
  return (
    <SettingsCard title="同步与恢复码">
      <p>
        笔记先在这台电脑上加密，再上传到你的账号，<b>服务器上没有能解开它的钥匙</b>
        。同步的是标题和正文；标签、星标、关联的法条和案例、图片留在各自的电脑上。删除不同步：在这里删掉的笔记，云端和别的电脑上还在。同步失败时本机一切照用，不会卡住你。
      </p>
      {syncEnabled && lastSyncedAt && <Hint>上次同步：{formatLocalTime(lastSyncedAt)}</Hint>}
      <Actions>
        <Button variant="primary" disabled={isBusy} onClick={syncEnabled ? sync : enable}>
          {syncEnabled && <RefreshCw />}
          {syncEnabled ? '立即同步' : '开启同步'}
        </Button>
        {syncEnabled && (
          <Button variant="quiet" onClick={() => regenerate()}>
            重新生成恢复码
          </Button>
        )}
      </Actions>
      {syncEnabled && !isSyncUnlocked && <Hint>同步还锁着，点「立即同步」时要输一次同步口令。</Hint>}
      {result && <SyncOutcome result={result} onJoin={enable} />}
      {result && <SyncConflicts conflicts={result.conflicts} isBusy={isBusy} act={act} onSettled={removeConflict} />}
      <SyncDialogs {...{ dialog, act, actAside, isBusy }} onChange={setDialog} onUnlocked={runSync} onJoined={forget} />
    </SettingsCard>
  )
}

/** What the last sync found, while the page is shown. */
function useSync() {
  const [result, setResult] = useState<SyncResult | null>(null)
  async function runSync() {
    const latest = await kestrane.syncNow()
    setResult(latest)
    const { conflicts, failed, unreadable, pullFailure, hasOtherKey } = latest
    if (pullFailure) toast(pullFailure, { tone: 'danger' })
    else if (conflicts.length + failed + unreadable === 0 && !hasOtherKey) toast('已同步', { tone: 'success' })
  }
  function removeConflict(settledId: string) {
    const withoutIt = ({ conflicts }: SyncResult) => conflicts.filter(({ objectId }) => objectId !== settledId)
    setResult((old) => old && { ...old, conflicts: withoutIt(old) })
  }
  return { result, runSync, removeConflict, forget: () => setResult(null) }
}
