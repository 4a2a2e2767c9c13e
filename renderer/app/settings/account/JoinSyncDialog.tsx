import { type FormEvent, useId, useState } from 'react'
import { Button } from '../../../ui/Button'
import { confirmDialog } from '../../../ui/ConfirmDialog'
import { TextField } from '../../../ui/fields'
import { Modal } from '../../../ui/Modal'
import { PassphraseFields, usePassphrase } from './PassphraseFields'
import styles from './account.module.css'

type JoinSyncDialogProps = {
  isBusy: boolean
  onClose: () => void
  /** The dialog stays open until it has succeeded. */
  onJoin: (recoveryCode: string, password: string) => void
  /** Without the code only a new key is left. */
  onStartAnew: () => void
}

const START_ANEW_QUESTION =
  '换一把新钥匙重新开始？云端已有的笔记从此打不开，只有这台电脑上的笔记会重新上传；另一台电脑上的笔记还在那台电脑里，但它要用新的恢复码才能继续同步。'

/** Another computer has locked the account's notes. */
export function JoinSyncDialog({ isBusy, onClose, onJoin, onStartAnew }: JoinSyncDialogProps) {
  const form = useId()
  const [code, setCode] = useState('')
  const passphrase = usePassphrase()
  const canJoin = !isBusy && code.trim() !== '' && passphrase.isSound
  function submit(event: FormEvent) {
    event.preventDefault()
    if (canJoin) onJoin(code, passphrase.first)
  }
  async function startAnew() {
    if (await confirmDialog(START_ANEW_QUESTION)) onStartAnew()
  }
  const footer = (
    <>
      <Button variant="quiet" onClick={() => startAnew()}>
        没有恢复码
      </Button>
      <Button onClick={onClose}>取消</Button>
      <Button type="submit" form={form} variant="primary" disabled={!canJoin}>
        开启同步
      </Button>
    </>
  )
  return (
    <Modal title="输入恢复码" width={460} onClose={onClose} footer={footer}>
      <p>
        你在另一台电脑上已经开启过同步，云端的笔记是用那把钥匙锁的。输入当时抄下的恢复码，再给这台电脑设一把同步口令。
        码不在手边，就在那台电脑上点「重新生成恢复码」。
      </p>
      <form id={form} className={styles.fields} onSubmit={submit}>
        <TextField
          label="恢复码"
          placeholder="KESTRANE-XXXX-XXXX-XXXX-XXXX-XXXX"
          autoComplete="off"
          spellCheck={false}
          autoFocus
          value={code}
          onChange={setCode}
        />
        <PassphraseFields {...passphrase} />
      </form>
    </Modal>
  )
}
