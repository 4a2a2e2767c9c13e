import { FormDialog } from '../../../ui/FormDialog'
import { PassphraseFields, usePassphrase } from './PassphraseFields'

type SyncPassphraseDialogProps = {
  mode: 'enable' | 'regenerate'
  onClose: () => void
  onSubmit: (password: string) => void
}

export function SyncPassphraseDialog({ mode, onClose, onSubmit }: SyncPassphraseDialogProps) {
  const passphrase = usePassphrase()
  return (
    <FormDialog
      title={mode === 'enable' ? '设置同步口令' : '输入同步口令'}
      width={440}
      intro={
        <>
          笔记在这台电脑上用这把口令加密后才上传。<b>服务器上没有能解开它的钥匙，我们也帮不了忘记口令的人</b>
          ——所以下一步会给你一串恢复码当退路。
        </>
      }
      submitLabel="继续"
      canSubmit={passphrase.isSound}
      onSubmit={() => onSubmit(passphrase.first)}
      onClose={onClose}
    >
      <PassphraseFields {...passphrase} autoFocus />
    </FormDialog>
  )
}
