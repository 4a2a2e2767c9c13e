import type { AppUpdateInfo } from '../../../shared/app/app'
import { FEEDBACK_URL } from '../../../shared/app/links'
import { buttonClass } from '../../ui/Button'
import { MarkdownView } from '../../ui/MarkdownView'
import { CheckField, SettingLine } from '../../ui/SettingLine'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { SettingsCard } from './SettingsCard'
import type { PreferencesProps } from './SettingsPage'
import styles from './SettingsPage.module.css'

type SoftwareUpdateCardProps = PreferencesProps & { update: AppUpdateInfo | null }

export function SoftwareUpdateCard({ preferences, onChange, update }: SoftwareUpdateCardProps) {
  const isEnabled = preferences?.startupUpdateCheck ?? true
  const [toggleStartupUpdateCheck] = useAction(async () => {
    await onChange({ startupUpdateCheck: !isEnabled })
    toast(isEnabled ? '已关闭：启动时不再联网检查版本' : '已开启启动时自动检查新版本')
  }, '设置没有保存，请再试一次')
  return (
    <SettingsCard title="软件更新">
      <SettingLine
        label={
          <CheckField
            label="启动时检查新版本："
            hint="关闭后新版本去官网查看。"
            isChecked={isEnabled}
            onChange={() => toggleStartupUpdateCheck()}
          />
        }
      >
        <a href={FEEDBACK_URL} target="_blank" rel="noreferrer">
          反馈问题与建议
        </a>
      </SettingLine>
      {update?.hasUpdate && (
        <div className={styles.update}>
          <p>
            有新版本 v{update.latestVersion}（当前 v{update.currentVersion}）
          </p>
          {update.notes && <MarkdownView text={update.notes} />}
          {update.downloadUrl && (
            <a href={update.downloadUrl} target="_blank" rel="noreferrer" className={buttonClass('primary')}>
              下载新版本
            </a>
          )}
        </div>
      )}
    </SettingsCard>
  )
}
