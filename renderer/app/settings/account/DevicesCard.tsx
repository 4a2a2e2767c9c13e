import { Laptop, LogOut, Monitor, Smartphone } from 'lucide-react'
import { type AccountDevice, DEVICE_LIMIT } from '../../../../shared/account/account'
import { Hint } from '../../../ui/arrangement'
import { Badge } from '../../../ui/Badge'
import { IconButton } from '../../../ui/Button'
import { formatLocalDate } from '../../../ui/localTime'
import { Row, Rows } from '../../../ui/Rows'
import { SettingsCard } from '../SettingsCard'
import type { Act } from './AccountSyncSettings'
import styles from './account.module.css'

const ICONS: Record<string, typeof Laptop> = { mac: Laptop, win: Monitor, web: Smartphone }

/** `devices` is null while they are asked for. */
export function DevicesCard({ devices, act }: { devices: AccountDevice[] | null; act: Act }) {
  const revoke = ({ id, name }: AccountDevice) => act(() => kestrane.revokeAccountDevice(id), `已把「${name}」踢下线`)
  return (
    <SettingsCard title={devices?.length ? `设备（${devices.length}/${DEVICE_LIMIT}）` : '设备'}>
      <p>
        同一个账号最多 {DEVICE_LIMIT} 台设备，手机网页和退出了登录的也各算一台。踢掉某台之后，
        那台要重新登录才能继续同步；它本机的数据不受影响。
      </p>
      {!devices && <Hint>正在读取设备…</Hint>}
      {devices?.length === 0 && <Hint>这次没有连上服务，设备还没有列出来。</Hint>}
      <Rows>
        {devices?.map((device) => (
          <Row
            key={device.id}
            name={<DeviceName device={device} />}
            facts={`最近活动 ${formatLocalDate(device.lastSeenAt)}`}
            actions={
              !device.isCurrent && (
                <IconButton
                  icon={<LogOut />}
                  label="踢下线"
                  aria-label={`把 ${device.name} 踢下线`}
                  isSmall
                  onClick={() => revoke(device)}
                />
              )
            }
          />
        ))}
      </Rows>
    </SettingsCard>
  )
}

function DeviceName({ device }: { device: AccountDevice }) {
  const Icon = ICONS[device.platform] ?? Monitor
  return (
    <span className={styles.device}>
      <Icon aria-hidden="true" />
      {device.name}
      {device.isCurrent && <Badge>这台</Badge>}
    </span>
  )
}
