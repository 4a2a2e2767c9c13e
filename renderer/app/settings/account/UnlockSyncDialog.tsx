import { useState } from 'react'
import type { SyncUnlock } from '../../../../shared/account/account'
import { FormDialog } from '../../../ui/FormDialog'
import { TextField } from '../../../ui/fields'
import { SegmentedControl } from '../../../ui/SegmentedControl'

const KEYS = [
  { value: 'password', label: '用口令' },
  { value: 'recoveryCode', label: '用恢复码' },
] as const

type UnlockSyncDialogProps = {
  isBusy: boolean
  onClose: () => void
  /** The dialog stays open until it has succeeded. */
  onUnlock: (input: SyncUnlock) => void
}

/** The key is kept only while the program runs. */
export function UnlockSyncDialog({ isBusy, onClose, onUnlock }: UnlockSyncDialogProps) {
  const [kind, setKind] = useState<(typeof KEYS)[number]['value']>('password')
  const [typed, setTyped] = useState('')
  function choose(next: typeof kind) {
    setKind(next)
    setTyped('')
  }
  return (
    <FormDialog
      title="解锁同步"
      width={440}
      intro="钥匙只在Kestrane运行时留在内存里，每次启动后要解锁一次。"
      submitLabel="解锁并同步"
      canSubmit={!isBusy && typed !== ''}
      onSubmit={() => onUnlock({ [kind]: typed })}
      onClose={onClose}
    >
      <SegmentedControl label="用什么解锁" options={KEYS} value={kind} onSelect={choose} />
      <TextField
        key={kind}
        label={kind === 'password' ? '同步口令' : '恢复码'}
        type={kind === 'password' ? 'password' : 'text'}
        autoComplete="off"
        spellCheck={false}
        autoFocus
        value={typed}
        onChange={setTyped}
      />
    </FormDialog>
  )
}
