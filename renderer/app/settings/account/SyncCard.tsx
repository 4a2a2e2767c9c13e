import { RefreshCw } from 'lucide-react'
import { useState } from 'react'
import type { AccountStatus, SyncResult, SyncUnlock } from '../../../../shared/account/account'
import { Actions, Hint } from '../../../ui/arrangement'
import { Button } from '../../../ui/Button'
import { confirmDialog } from '../../../ui/ConfirmDialog'
import { formatLocalTime } from '../../../ui/localTime'
import { toast } from '../../../ui/toast'
import { SettingsCard } from '../SettingsCard'
import type { Act } from './AccountSyncSettings'
import { JoinSyncDialog } from './JoinSyncDialog'
import { RecoveryCodeDialog } from './RecoveryCodeDialog'
import { showRecoveryCode, useRecoveryCode } from './recoveryCode'
import { SyncConflicts } from './SyncConflicts'
import { SyncOutcome } from './SyncOutcome'
import { SyncPassphraseDialog } from './SyncPassphraseDialog'
import { UnlockSyncDialog } from './UnlockSyncDialog'

type SyncCardProps = { status: AccountStatus; act: Act; isBusy: boolean }

export function SyncCard({ status, act, isBusy }: SyncCardProps) {
  const { syncEnabled, isSyncUnlocked, lastSyncedAt } = status
  /** Of the last sync, while the page is shown. */
  const [result, setResult] = useState<SyncResult | null>(null)
  const [dialog, setDialog] = useState<'enable' | 'regenerate' | 'join' | 'unlock' | null>(null)
  const close = () => setDialog(null)

  async function runSync() {
    const latest = await kestrane.syncNow()
    setResult(latest)
    const { conflicts, failed, unreadable, pullFailure, hasOtherKey } = latest
    const isDone = conflicts.length + failed + unreadable === 0 && !pullFailure && !hasOtherKey
    if (isDone) toast('已同步', { tone: 'success' })
  }
  const enable = () => act(async () => setDialog((await kestrane.findSharedSyncKey()) ? 'join' : 'enable'))
  const sync = () => (isSyncUnlocked ? void act(runSync) : setDialog('unlock'))
  const unlock = (input: SyncUnlock) =>
    act(async () => {
      await kestrane.unlockSync(input)
      close()
      await runSync()
    })
  const join = (recoveryCode: string, password: string) =>
    act(async () => {
      await kestrane.joinSync(recoveryCode, password)
      close()
      setResult(null)
    }, '同步已开启')
  async function regenerate() {
    const question = '重新生成恢复码？旧的那串立刻作废。如果旧码是你唯一记得的凭据，先把新码抄好。'
    if (await confirmDialog(question)) setDialog('regenerate')
  }

  return (
    <SettingsCard title="同步与恢复码">
      <p>
        笔记先在这台电脑上加密，再上传到你的账号，<b>服务器上没有能解开它的钥匙</b>
        。附件不同步。同步失败时本机一切照用，不会卡住你。
      </p>
      {syncEnabled && lastSyncedAt && <Hint>上次同步：{formatLocalTime(lastSyncedAt)}</Hint>}
      <Actions>
        {syncEnabled ? (
          <>
            <Button variant="primary" disabled={isBusy} onClick={sync}>
              <RefreshCw />
              立即同步
            </Button>
            <Button variant="quiet" onClick={() => regenerate()}>
              重新生成恢复码
            </Button>
          </>
        ) : (
          <Button variant="primary" disabled={isBusy} onClick={() => enable()}>
            开启同步
          </Button>
        )}
      </Actions>
      {syncEnabled && !isSyncUnlocked && (
        <Hint>Kestrane启动后还没有解锁过同步，点「立即同步」时要输一次同步口令。</Hint>
      )}
      {result && <SyncOutcome result={result} onJoin={enable} />}
      {result && result.conflicts.length > 0 && (
        <SyncConflicts
          conflicts={result.conflicts}
          isBusy={isBusy}
          act={act}
          onSettled={(id) =>
            setResult((old) => old && { ...old, conflicts: old.conflicts.filter(({ objectId }) => objectId !== id) })
          }
        />
      )}
      {dialog === 'unlock' && <UnlockSyncDialog isBusy={isBusy} onClose={close} onUnlock={unlock} />}
      {dialog === 'join' && (
        <JoinSyncDialog isBusy={isBusy} onClose={close} onJoin={join} onStartAnew={() => setDialog('enable')} />
      )}
      {(dialog === 'enable' || dialog === 'regenerate') && (
        <SyncPassphraseDialog
          mode={dialog}
          onClose={close}
          onSubmit={(password) => {
            close()
            const make = dialog === 'enable' ? kestrane.prepareSync : kestrane.regenerateRecoveryCode
            void act(async () => showRecoveryCode(await make(password)))
          }}
        />
      )}
      <WaitingRecoveryCode act={act} />
    </SettingsCard>
  )
}

function WaitingRecoveryCode({ act }: { act: Act }) {
  const { code } = useRecoveryCode()
  if (!code) return null
  const confirm = () =>
    act(async () => {
      await kestrane.confirmSyncEnabled()
      showRecoveryCode(null)
    }, '同步已开启')
  return <RecoveryCodeDialog code={code} onPutOff={() => showRecoveryCode(null)} onNoted={confirm} />
}
