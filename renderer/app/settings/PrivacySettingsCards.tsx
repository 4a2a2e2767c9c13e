// How material leaves the machine, which words it never carries, and what has left so far. The main process enforces all of
// it, whatever a page does.

import type { ReactNode } from 'react'
import type { Preferences } from '../../../shared/app/app'
import { Hint } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { CheckField, SettingLine } from '../../ui/SettingLine'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { EgressLedgerCard } from './EgressLedgerCard'
import { MaskTermsCard } from './MaskTermsCard'
import { SettingsCard, SettingsPart } from './SettingsCard'
import type { PreferencesProps } from './SettingsPage'
import styles from './PrivacySettingsCards.module.css'

/** `onStored` gets the preferences as an operation of its own has stored them. */
type PrivacySettingsCardsProps = PreferencesProps & { onStored: (preferences: Preferences) => void }

export function PrivacySettingsCards({ preferences, onChange, onStored }: PrivacySettingsCardsProps) {
  return (
    <>
      <EgressCard preferences={preferences} onChange={onChange} />
      <MaskTermsCard preferences={preferences} onStored={onStored} />
      <EgressLedgerCard />
    </>
  )
}

type Switch = {
  key: 'aiLocalOnly' | 'aiMaskIdentifiers' | 'aiHoldOnRisks' | 'aiPreviewBeforeSend'
  label: string
  hint: ReactNode
  /** Until the preferences are here. */
  isOnAtFirst: boolean
  told: { on: string; off: string }
}

const SWITCHES: Switch[] = [
  {
    key: 'aiLocalOnly',
    label: '仅本地模型',
    hint: '：只连你电脑上的模型，发往云端模型的请求一律拦下。 不开启时，每家云端服务首次发送材料前也会先确认。',
    isOnAtFirst: false,
    told: { on: '已开启仅本地模型：云端 AI 请求将被拦截', off: '已关闭仅本地模型' },
  },
  {
    key: 'aiMaskIdentifiers',
    label: '发送前脱敏',
    hint: (
      <>
        ：证件号、账户、联系方式、住址等换成【身份证1】式代号，姓名按裁判文书风格
        化名（李某、甲公司）；返回后在本机还原，对照表不落盘。<strong>金额、日期、案号、条号与法院名一概不动</strong>。
      </>
    ),
    isOnAtFirst: true,
    told: { on: '已开启发送前脱敏', off: '已关闭发送前脱敏：标识符将随材料原样发出' },
  },
  {
    key: 'aiHoldOnRisks',
    label: '疑似遗漏时暂停',
    hint: (
      <>
        ：疑似漏换的当事人会让发送停一下，可当场补进「强制化名」、<strong>本次就生效</strong>
        ；确认过的同一批词不再打断。
      </>
    ),
    isOnAtFirst: true,
    told: { on: '已开启：发现疑似遗漏会在发出前停一下', off: '已关闭：疑似遗漏只在事后的隐私面板里提示' },
  },
  {
    key: 'aiPreviewBeforeSend',
    label: '发送前让我过目',
    hint: '：每个功能本次运行首次出网前，把脱敏后真正要发出的全文摆给你看。',
    isOnAtFirst: false,
    told: { on: '已开启发送前预览：每个功能首次出网会先问你一次', off: '已关闭发送前预览' },
  },
]

function EgressCard({ preferences, onChange }: PreferencesProps) {
  const [change] = useAction(async ({ key, told }: Switch, isOn: boolean) => {
    await onChange({ [key]: isOn })
    toast(isOn ? told.on : told.off)
  }, '设置没有保存，请再试一次')
  const [revoke] = useAction(async () => {
    await onChange({ aiCloudConsent: {} })
    toast('已收回确认：下次发送材料会重新询问')
  }, '确认没有收回，请再试一次')
  const hasConsent = Object.values(preferences?.aiCloudConsent ?? {}).includes(true)

  return (
    <SettingsCard title="材料出网">
      <div className={styles.switches}>
        {SWITCHES.map((row) => (
          <CheckField
            key={row.key}
            label={row.label}
            hint={row.hint}
            isChecked={preferences?.[row.key] ?? row.isOnAtFirst}
            onChange={(isOn) => void change(row, isOn)}
          />
        ))}
      </div>
      {hasConsent && (
        <SettingLine label={<p>已记住发送确认，之后不再逐次询问。</p>}>
          <Button onClick={() => revoke()}>收回确认</Button>
        </SettingLine>
      )}
      <SettingsPart>
        <Hint>
          <strong>要把材料交给别人看</strong>
          ：笔记、案件夹与审查报告都能从各自的导出菜单导出化名版，与这里共用同一套名册。
        </Hint>
        <Hint>
          <strong>图片是例外</strong>：文字脱敏对图片无效，原图会整张发出。所以发图前会把图摆给你，
          <strong>可在图上拖框涂黑</strong>再发；这道确认每次都有、不设开关。
        </Hint>
      </SettingsPart>
    </SettingsCard>
  )
}
