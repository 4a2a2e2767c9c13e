import { PRIVACY_URL } from '../../../shared/app/links'
import type { AnalyticsStatus } from '../../../shared/statistics/operations'
import { useAnswer } from '../../base/useAnswer'
import { Actions, Hint } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { confirmDialog } from '../../ui/ConfirmDialog'
import { CheckField } from '../../ui/SettingLine'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { SettingsCard } from './SettingsCard'

/** What the usage statistics send, and the switch that ends them. */
export function UsageAnalyticsCard() {
  const { value: status, reload, replace } = useAnswer('getAnalyticsStatus')
  const [toggle] = useAction(async (isEnabled: boolean) => {
    try {
      await kestrane.setAnalyticsEnabled(isEnabled)
    } finally {
      reload()
    }
    toast(isEnabled ? '已开启使用统计：不含材料内容' : '已关闭使用统计：本机还没发出的记录已一并删除')
  }, '使用统计的开关没有改成，请再试一次')
  const [reset] = useAction(async () => {
    const question = '重置统计标识？新数据与此前的数据将无法关联，本机尚未发出的记录会一并删除。'
    if (!(await confirmDialog(question))) return
    replace(await kestrane.resetAnalyticsId())
    toast('已重置统计标识')
  }, '统计标识没有重置，请再试一次')
  return (
    <SettingsCard title="使用统计">
      <CheckField
        label="使用统计"
        hint={
          <>
            ：发送用了哪个功能（哪种文书、哪条期限规则、哪个省的法规也算在内）、什么时候、成没成功，<b>不含材料内容</b>
            ，每次发送都记进上面的出网台账。
          </>
        }
        isChecked={status?.enabled ?? true}
        onChange={(isEnabled) => void toggle(isEnabled)}
      />
      <Hint>{describeIdentifier(status)}</Hint>
      <Actions>
        <Button isSmall onClick={() => reset()}>
          重置标识
        </Button>
        <a href={PRIVACY_URL} target="_blank" rel="noreferrer">
          看隐私政策
        </a>
      </Actions>
    </SettingsCard>
  )
}

function describeIdentifier(status: AnalyticsStatus | null): string {
  const prefix = status?.anonIdPrefix ? `${status.anonIdPrefix}…` : '还没生成'
  const identifier = `标识是本机随机生成的一串字符（${prefix}），不与设备、账号或任何材料关联。`
  if (!status) return identifier
  if (!status.hasEndpoint) return `${identifier} 这个版本还没有配统计服务地址，开着也不会有数据发出。`
  return status.queued > 0 ? `${identifier} 本机有 ${status.queued} 条还没发出。` : identifier
}
