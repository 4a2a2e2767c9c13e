import { Button } from '../../ui/Button'
import { SettingLine } from '../../ui/SettingLine'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { SettingsCard } from './SettingsCard'
import type { PreferencesProps } from './SettingsPage'
import styles from './SettingsPage.module.css'

export function OfficialLawsCard({ preferences, onChange }: PreferencesProps) {
  const isAllowed = preferences?.allowOfficialEdits ?? false
  const [toggleOfficialEdits] = useAction(async () => {
    await onChange({ allowOfficialEdits: !isAllowed })
    toast(isAllowed ? '内置法规的条文已恢复只读' : '已允许修订内置法规')
  }, '设置没有保存，请再试一次')
  return (
    <SettingsCard title="内置法规保护">
      <SettingLine
        label={
          <p>
            内置法规的条文默认只读，AI 的引用要拿官方原文来核对。官方 docx
            偶有错字，确需修正时再开；你自己导入的法规不受限。
          </p>
        }
      >
        <Button
          aria-pressed={isAllowed}
          className={isAllowed ? styles.allowed : undefined}
          onClick={() => toggleOfficialEdits()}
        >
          {isAllowed ? '已允许修订·点击关闭' : '允许修订内置法规'}
        </Button>
      </SettingLine>
    </SettingsCard>
  )
}
