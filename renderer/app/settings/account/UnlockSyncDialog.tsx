import { type FormEvent, useId, useState } from 'react'
import type { SyncUnlock } from '../../../../shared/account/account'
import { Button } from '../../../ui/Button'
import { TextField } from '../../../ui/fields'
import { Modal } from '../../../ui/Modal'
import { SegmentedControl } from '../../../ui/SegmentedControl'
import styles from './account.module.css'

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
  const form = useId()
  const [kind, setKind] = useState<(typeof KEYS)[number]['value']>('password')
  const [typed, setTyped] = useState('')
  const canUnlock = !isBusy && typed !== ''
  function submit(event: FormEvent) {
    event.preventDefault()
    if (canUnlock) onUnlock({ [kind]: typed })
  }
  const footer = (
    <>
      <Button onClick={onClose}>取消</Button>
      <Button type="submit" form={form} variant="primary" disabled={!canUnlock}>
        解锁并同步
      </Button>
    </>
  )
  return (
    <Modal title="解锁同步" width={440} onClose={onClose} footer={footer}>
      <p>钥匙只在Kestrane运行时留在内存里，每次启动后要解锁一次。</p>
      <SegmentedControl
        label="用什么解锁"
        options={KEYS}
        value={kind}
        onSelect={(next) => {
          setKind(next)
          setTyped('')
        }}
      />
      <form id={form} className={styles.fields} onSubmit={submit}>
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
      </form>
    </Modal>
  )
}
