// The lawyer's fixed details for court forms. Each field is saved when the user leaves it.

import { useEffect, useState } from 'react'
import {
  EMPTY_LAWYER_PROFILE,
  hasAnyLawyerProfile,
  LAWYER_PROFILE_FIELDS,
  type LawyerProfile,
  sanitizeLawyerProfile,
} from '../../../shared/forms/lawyerProfile'
import { Badge } from '../../ui/Badge'
import { classNames } from '../../ui/classNames'
import { TextField } from '../../ui/fields'
import { Panel, PanelHeading } from '../../ui/Panel'
import { toast } from '../../ui/toast'
import { usePageState } from '../pageStores'
import styles from './SettingsPage.module.css'

const SAVED_CHIP_MS = 2000

export function LawyerProfileSettingsCard() {
  const { profile, isLoaded, edit, commit, isJustSaved } = useLawyerProfile()
  const renderFields = (group: 'self' | 'payee') => (
    <div className={styles.pair}>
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
          onBlur={() => commit(key)}
        />
      ))}
    </div>
  )
  return (
    <Panel className={styles.wide}>
      <PanelHeading title="文书固定信息">
        <span role="status">{isJustSaved && <Badge tone="success">已保存</Badge>}</span>
      </PanelHeading>
      <p className={styles.text}>
        {hasAnyLawyerProfile(profile)
          ? '要素式文书里「委托诉讼代理人」那一组按这里自动填，只填一次。'
          : '填一次，以后每份要素式文书的「委托诉讼代理人」那一组自动填好，不再逐份手敲。'}
      </p>
      {renderFields('self')}
      <div className={styles.section}>
        <h3>收款账户</h3>
        <p className={styles.text}>
          执行申请书这类文书里的账户栏填的是<strong>当事人</strong>的账户，
          所以不自动填：填过这里之后，那几栏下面会出现一个一键填入。
        </p>
        {renderFields('payee')}
      </div>
      <p className={classNames(styles.hint, styles.section)}>
        这几项只存在本机的配置文件里，不进备份、不参与同步，也不会发给任何模型。
      </p>
    </Panel>
  )
}

function useLawyerProfile() {
  // A field that the user is writing in outlives a lock.
  const [{ edits }, change] = usePageState<{ edits: Partial<LawyerProfile> }>('lawyer-profile', { edits: {} })
  // Null until it is here. A save sends the whole profile: without it, one field would empty all others.
  const [saved, setSaved] = useState<LawyerProfile | null>(null)
  const [savedAt, setSavedAt] = useState(0)
  const profile = { ...EMPTY_LAWYER_PROFILE, ...saved, ...edits }

  useEffect(() => {
    void kestrane.getPreferences().then(({ lawyerProfile }) => setSaved(sanitizeLawyerProfile(lawyerProfile)))
  }, [])
  useEffect(() => {
    if (!savedAt) return
    const timer = setTimeout(() => setSavedAt(0), SAVED_CHIP_MS)
    return () => clearTimeout(timer)
  }, [savedAt])

  function edit(key: keyof LawyerProfile, value: string) {
    change(({ edits }) => ({ edits: { ...edits, [key]: value } }))
  }

  async function commit(key: keyof LawyerProfile) {
    if (!saved || profile[key] === saved[key]) return
    const { lawyerProfile } = await kestrane.setPreferences({ lawyerProfile: profile })
    setSaved(lawyerProfile)
    if (lawyerProfile[key] !== sanitizeLawyerProfile(profile)[key]) {
      toast('没有保存成功，配置文件里还是原来的内容。检查磁盘空间后再试一次。', { tone: 'danger' })
      return
    }
    setSavedAt(Date.now())
    // What the user has typed since is still an edit.
    change(({ edits }) => ({ edits: dropSame(edits, profile) }))
  }

  return { profile, isLoaded: saved !== null, edit, commit, isJustSaved: savedAt > 0 }
}

function dropSame(edits: Partial<LawyerProfile>, sent: LawyerProfile): Partial<LawyerProfile> {
  const kept = Object.entries(edits).filter(([key, value]) => value !== sent[key as keyof LawyerProfile])
  return Object.fromEntries(kept)
}
