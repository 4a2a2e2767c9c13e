// The lawyer's fixed details for court forms. They are saved as they are typed.

import { useEffect, useState } from 'react'
import {
  hasAnyLawyerProfile,
  LAWYER_PROFILE_FIELDS,
  type LawyerProfile,
  sanitizeLawyerProfile,
} from '../../../shared/forms/lawyerProfile'
import { useAutosave } from '../../base/autosave'
import { useAnswer } from '../../base/useAnswer'
import { Columns, Hint } from '../../ui/arrangement'
import { Badge } from '../../ui/Badge'
import { TextField } from '../../ui/fields'
import { SettingsCard, SettingsPart } from './SettingsCard'
import { savePreferences } from './savePreferences'

const SAVED_CHIP_MS = 2000

export function LawyerProfileSettingsCard() {
  const { profile, isLoaded, edit, leaveField, isJustSaved } = useLawyerProfile()
  const renderFields = (group: 'self' | 'payee') => (
    <Columns>
      {LAWYER_PROFILE_FIELDS.filter((field) => field.group === group).map(({ key, label, hint, maxLength }) => (
        <TextField
          key={key}
          id={`lawyer-profile-${label}`}
          label={label}
          placeholder={hint}
          maxLength={maxLength}
          disabled={!isLoaded}
          value={profile[key]}
          onChange={(value) => edit(key, value)}
          onBlur={leaveField}
        />
      ))}
    </Columns>
  )
  return (
    <SettingsCard
      title="文书固定信息"
      head={<span role="status">{isJustSaved && <Badge tone="success">已保存</Badge>}</span>}
    >
      <p>
        {hasAnyLawyerProfile(profile)
          ? '要素式文书里「委托诉讼代理人」那一组按这里自动填，只填一次。'
          : '填一次，以后每份要素式文书的「委托诉讼代理人」那一组自动填好，不再逐份手敲。'}
      </p>
      {renderFields('self')}
      <SettingsPart>
        <h3>收款账户</h3>
        <p>
          执行申请书这类文书里的账户栏填的是<strong>当事人</strong>
          的账户，所以不自动填：填过这里之后，那几栏下面会出现一个一键填入。
        </p>
        {renderFields('payee')}
      </SettingsPart>
      <Hint>
        这几项存在本机的配置文件里，不参与同步，也不会单独发给模型；填进文书以后，随那份文书进备份，把那份文书交给 AI
        时也在里面。
      </Hint>
    </SettingsCard>
  )
}

function useLawyerProfile() {
  const { value: preferences, replace } = useAnswer('getPreferences')
  const loaded = sanitizeLawyerProfile(preferences?.lawyerProfile)
  const { typed, type, save } = useAutosave<Partial<LawyerProfile>>('lawyer-profile', write)
  // Stored texts have no blanks at their ends; the field in hand keeps them, or no second word could follow.
  const [field, setField] = useState<{ key: keyof LawyerProfile; text: string } | null>(null)
  const [savedAt, setSavedAt] = useState(0)

  useEffect(() => {
    if (!savedAt) return
    const timer = setTimeout(() => setSavedAt(0), SAVED_CHIP_MS)
    return () => clearTimeout(timer)
  }, [savedAt])

  /** The user's own edits alone: another window may have saved other fields since. */
  async function write(edits: Partial<LawyerProfile>) {
    const clean = sanitizeLawyerProfile(edits)
    const keys = (Object.keys(edits) as (keyof LawyerProfile)[]).filter((key) => clean[key] !== loaded[key])
    if (keys.length === 0) return
    replace(await savePreferences({ lawyerProfile: Object.fromEntries(keys.map((key) => [key, clean[key]])) }))
    setSavedAt(Date.now())
  }
  function edit(key: keyof LawyerProfile, text: string) {
    setField({ key, text })
    type({ ...typed, [key]: text })
  }
  function leaveField() {
    setField(null)
    void save()
  }

  const profile = { ...loaded, ...typed, ...(field && { [field.key]: field.text }) }
  return { profile, isLoaded: preferences !== null, edit, leaveField, isJustSaved: savedAt > 0 }
}
