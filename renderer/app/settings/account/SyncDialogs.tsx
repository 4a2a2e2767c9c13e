// The dialogs about the sync's key, one at a time. The recovery code comes on top of whatever else happens.

import type { Act } from './AccountSyncSettings'
import { JoinSyncDialog } from './JoinSyncDialog'
import { RecoveryCodeDialog } from './RecoveryCodeDialog'
import { showRecoveryCode, useRecoveryCode } from './recoveryCode'
import { SyncPassphraseDialog } from './SyncPassphraseDialog'
import { UnlockSyncDialog } from './UnlockSyncDialog'

export type SyncDialog = 'enable' | 'regenerate' | 'join' | 'unlock'

type SyncDialogsProps = {
  dialog: SyncDialog | null
  onChange: (dialog: SyncDialog | null) => void
  act: Act
  actAside: Act
  isBusy: boolean
  onUnlocked: () => Promise<void>
  onJoined: () => void
}

export function SyncDialogs(props: SyncDialogsProps) {
  const { dialog, onChange, act, actAside, isBusy, onUnlocked, onJoined } = props
  const { code, isReplacement } = useRecoveryCode()
  const close = () => onChange(null)

  function makeCode(password: string) {
    close()
    const isNew = dialog === 'enable'
    const make = isNew ? kestrane.prepareSync : kestrane.regenerateRecoveryCode
    void actAside(async () => showRecoveryCode(await make(password), !isNew))
  }
  async function confirmCode(notedCode: string) {
    await kestrane.confirmSyncEnabled(notedCode)
    showRecoveryCode(null)
  }
  async function join(recoveryCode: string, password: string) {
    await kestrane.joinSync(recoveryCode, password)
    close()
    onJoined()
  }

  if (code) {
    return (
      <RecoveryCodeDialog
        code={code}
        isReplacement={isReplacement}
        onPutOff={() => showRecoveryCode(null)}
        onNoted={() => actAside(() => confirmCode(code), isReplacement ? '新恢复码已生效，旧的那串作废' : '同步已开启')}
      />
    )
  }
  switch (dialog) {
    case null:
      return null
    case 'enable':
    case 'regenerate':
      return <SyncPassphraseDialog mode={dialog} onClose={close} onSubmit={makeCode} />
    case 'join':
      return (
        <JoinSyncDialog
          isBusy={isBusy}
          onClose={close}
          onJoin={(...typed) => act(() => join(...typed), '同步已开启')}
          onStartAnew={() => onChange('enable')}
        />
      )
    case 'unlock':
      return (
        <UnlockSyncDialog
          isBusy={isBusy}
          onClose={close}
          onUnlock={(input) =>
            act(async () => {
              await kestrane.unlockSync(input)
              close()
              await onUnlocked()
            })
          }
        />
      )
  }
}
