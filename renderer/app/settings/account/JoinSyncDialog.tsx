import { useState } from 'react'
import { Button } from '../../../ui/Button'
import { confirmDialog } from '../../../ui/ConfirmDialog'
import { FormDialog } from '../../../ui/FormDialog'
import { TextField } from '../../../ui/fields'
import { PassphraseFields, usePassphrase } from './PassphraseFields'

type JoinSyncDialogProps = {
  isBusy: boolean
  onClose: () => void
  /** The dialog stays open until it has succeeded. */
  onJoin: (recoveryCode: string, password: string) => void
  /** Without the code only a new key is left. */
  onStartAnew: () => void
}

const INTRO =
  '这个账号已经开启过同步，云端的笔记是用当时那把钥匙锁的。输入当时抄下的恢复码，再给这台电脑设一把同步口令。码不在手边，就在还能同步的另一台电脑上点「重新生成恢复码」。'
const START_ANEW_QUESTION =
  '换一把新钥匙重新开始？云端已有的笔记从此打不开，只有这台电脑上的笔记会重新上传；另一台电脑上的笔记还在那台电脑里，但它要用新的恢复码才能继续同步。'

/** The account's notes are locked with a key that this computer doesn't have. */
export function JoinSyncDialog({ isBusy, onClose, onJoin, onStartAnew }: JoinSyncDialogProps) {
  const [code, setCode] = useState('')
  const passphrase = usePassphrase()
  async function startAnew() {
    if (await confirmDialog(START_ANEW_QUESTION)) onStartAnew()
  }
  return (
    <FormDialog
      title="输入恢复码"
      width={460}
      intro={INTRO}
      submitLabel="开启同步"
      canSubmit={!isBusy && code.trim() !== '' && passphrase.isSound}
      onSubmit={() => onJoin(code, passphrase.first)}
      onClose={onClose}
      aside={
        <Button variant="quiet" onClick={() => startAnew()}>
          没有恢复码
        </Button>
      }
    >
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
    </FormDialog>
  )
}
