// The account tab: signed out a way in, else the account, its devices and the note sync.

import { useEffect, useEffectEvent, useState } from 'react'
import type { AccountDevice, AccountStatus } from '../../../../shared/account/account'
import { LoadingScreen } from '../../../ui/LoadingScreen'
import { toast } from '../../../ui/toast'
import { useAction } from '../../../ui/useAction'
import { AccountCard } from './AccountCard'
import { DevicesCard } from './DevicesCard'
import { LoginCard } from './LoginCard'
import { MobileAccessCard } from './MobileAccessCard'
import { SyncCard } from './SyncCard'
import styles from './account.module.css'

/** Runs one action, reads the status anew and then tells of the success. */
export type Act = (run: () => Promise<unknown>, success?: string) => Promise<void>

export function AccountSyncSettings() {
  const { status, devices, reload } = useAccountStatus()
  const run: Act = async (action, success) => {
    try {
      await action()
    } catch (error) {
      // Its message doesn't wait for a network that may be down.
      void reload()
      throw error
    }
    await reload()
    if (success) toast(success, { tone: 'success' })
  }
  const failure = '这一步没有完成，请再试一次'
  const [act, isBusy] = useAction(run, failure)
  // Not everything waits for a long sync: leaving the account doesn't, nor does a new recovery code.
  const [actAside] = useAction(run, failure)

  if (!status) return <LoadingScreen label="正在读取账号…" />
  return (
    <>
      {status.isSignedIn ? (
        <>
          <div className={styles.pair}>
            <AccountCard act={actAside} />
            <DevicesCard devices={devices} act={actAside} />
          </div>
          <SyncCard {...{ status, act, actAside, isBusy }} />
        </>
      ) : (
        <LoginCard act={act} isBusy={isBusy} />
      )}
      <MobileAccessCard address={status.mobileWebUrl} />
    </>
  )
}

const SIGNED_OUT: AccountStatus = {
  isSignedIn: false,
  syncEnabled: false,
  isSyncUnlocked: false,
  lastSyncedAt: null,
  mobileWebUrl: '',
}

/** Asked when the tab opens and after each action, not whenever some data changes: the devices come over the network, and
 *  nothing waits for them. */
function useAccountStatus() {
  const [status, setStatus] = useState<AccountStatus | null>(null)
  /** Null until the service has answered for the first time, or failed to. */
  const [devices, setDevices] = useState<AccountDevice[] | null>(null)
  // A lock that came meanwhile lets nothing be read: it must not take away what a sync has found.
  const readStatus = () => kestrane.getAccountStatus().catch(() => status ?? SIGNED_OUT)
  async function loadDevices() {
    setDevices(await kestrane.listAccountDevices().catch(() => []))
    // The service may have ended the sign-in.
    setStatus(await readStatus())
  }
  async function reload() {
    const latest = await readStatus()
    setStatus(latest)
    if (latest.isSignedIn) void loadDevices()
    else setDevices(null)
  }
  const load = useEffectEvent(reload)
  useEffect(() => void load(), [])
  return { status, devices, reload }
}
