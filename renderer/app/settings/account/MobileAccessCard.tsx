import { Copy } from 'lucide-react'
import { Button } from '../../../ui/Button'
import { copyText } from '../../../ui/copyText'
import { SettingsCard } from '../SettingsCard'
import styles from './account.module.css'

/** Nothing without an address. */
export function MobileAccessCard({ address }: { address: string }) {
  async function copy() {
    await copyText(address, '已复制，发到手机上打开')
  }
  if (!address) return null
  return (
    <SettingsCard title="手机上用">
      <p>
        在手机浏览器里打开下面的地址，用同一个手机号登录，就能查法条、读笔记、问问题、记速记。案件期限、合同审查与文书起草仍在电脑上。
      </p>
      <div className={styles.secret}>{address}</div>
      <Button onClick={() => copy()}>
        <Copy />
        复制地址
      </Button>
    </SettingsCard>
  )
}
