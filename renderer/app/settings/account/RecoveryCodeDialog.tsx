import { Copy } from 'lucide-react'
import { useState } from 'react'
import { Button, IconButton } from '../../../ui/Button'
import { copyText } from '../../../ui/copyText'
import { Modal } from '../../../ui/Modal'
import { CheckField } from '../../../ui/SettingLine'
import styles from './account.module.css'

type RecoveryCodeDialogProps = { code: string; isReplacement: boolean; onPutOff: () => void; onNoted: () => void }

/** Nothing but its own buttons closes it: the code is never shown again. */
export function RecoveryCodeDialog({ code, isReplacement, onPutOff, onNoted }: RecoveryCodeDialogProps) {
  const [isNoted, setNoted] = useState(false)
  async function copy() {
    await copyText(code, '已复制')
  }
  const footer = (
    <>
      <Button onClick={onPutOff}>{isReplacement ? '不换了，旧的继续用' : '稍后再说'}</Button>
      <Button variant="primary" disabled={!isNoted} onClick={onNoted}>
        {isReplacement ? '已抄好，换成这串' : '已抄好，开启同步'}
      </Button>
    </>
  )
  return (
    <Modal title="抄下这串恢复码" width={460} footer={footer}>
      <p>
        笔记在这台电脑上加密后才上传，服务器上没有能解开它的钥匙。
        <b>忘了同步口令时，这串恢复码是唯一的退路。</b>它只显示这一次。
        {isReplacement && '抄好并送到云端之前，旧的那串继续有效。'}
      </p>
      <div className={styles.secret}>
        {code}
        <IconButton icon={<Copy />} label="复制" aria-label="复制恢复码" isSmall onClick={() => copy()} />
      </div>
      <CheckField
        label="我已经把这串码抄到了Kestrane之外的地方（纸上、密码管理器里都行）。"
        hint={<small className={styles.line}>抄在这台电脑的文本文件里不算——电脑坏了两样一起没。</small>}
        isChecked={isNoted}
        onChange={setNoted}
      />
    </Modal>
  )
}
