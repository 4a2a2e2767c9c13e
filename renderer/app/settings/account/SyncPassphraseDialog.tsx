import { type FormEvent, useId } from 'react'
import { Button } from '../../../ui/Button'
import { Modal } from '../../../ui/Modal'
import { PassphraseFields, usePassphrase } from './PassphraseFields'
import styles from './account.module.css'

type SyncPassphraseDialogProps = {
  mode: 'enable' | 'regenerate'
  onClose: () => void
  onSubmit: (password: string) => void
}

export function SyncPassphraseDialog({ mode, onClose, onSubmit }: SyncPassphraseDialogProps) {
  const form = useId()
  const passphrase = usePassphrase()
  function submit(event: FormEvent) {
    event.preventDefault()
    if (passphrase.isSound) onSubmit(passphrase.first)
  }
  const footer = (
    <>
      <Button onClick={onClose}>取消</Button>
      <Button type="submit" form={form} variant="primary" disabled={!passphrase.isSound}>
        继续
      </Button>
    </>
  )
  const title = mode === 'enable' ? '设置同步口令' : '输入同步口令'
  return (
    <Modal title={title} width={440} onClose={onClose} footer={footer}>
      <p>
        笔记在这台电脑上用这把口令加密后才上传。<b>服务器上没有能解开它的钥匙，我们也帮不了忘记口令的人</b>
        ——所以下一步会给你一串恢复码当退路。
      </p>
      <form id={form} className={styles.fields} onSubmit={submit}>
        <PassphraseFields {...passphrase} />
      </form>
    </Modal>
  )
}
