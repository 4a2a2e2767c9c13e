import { useState } from 'react'
import type { FileActionResult } from '../../../shared/app/app'
import { type BackupStatus, MIN_BACKUP_PASSWORD_LENGTH, REPLACED_LIBRARY } from '../../../shared/backup/operations'
import { asRecord } from '../../../shared/base/asRecord'
import { useAnswer } from '../../base/useAnswer'
import { Actions, Hint } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { TextField } from '../../ui/fields'
import { formatLocalTime } from '../../ui/localTime'
import { keepInPage, readFromPage } from '../../ui/pageStorage'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { SettingsCard, SettingsPart } from './SettingsCard'

/** A copy of the whole library at a place of the user's choice, and the way back. */
export function BackupCard() {
  const { value: status } = useAnswer('getBackupStatus')
  const [password, setPassword] = useState('')
  const [outcome, setOutcome] = useState('')
  const given = password.trim()
  const [runBackup, isSaving] = useAction(async () => {
    if (given && given.length < MIN_BACKUP_PASSWORD_LENGTH) {
      toast('加密密码至少 8 位', { tone: 'danger' })
      return
    }
    const result = await kestrane.backupDatabase(given || undefined)
    if (result.status === 'success') rememberOwnBackup(result.path)
    setOutcome(describe(result, (path) => `数据库已备份：${path}`, '已取消备份'))
  }, '没能备份数据库，请再试一次')
  const [runRestore, isRestoring] = useAction(async () => {
    const result = await kestrane.restoreDatabase(given || undefined)
    setOutcome(describe(result, () => '数据库已恢复，即将刷新界面', '已取消恢复'))
  }, '没能从备份恢复，当前数据原封不动')
  const canUndoRestore = status?.backups.some(({ fileName }) => fileName === REPLACED_LIBRARY)
  return (
    <SettingsCard title="数据库备份">
      <p>备份包含笔记、收藏和阅读记录，全程在本机完成；填写密码可导出加密备份（.ksbak），恢复时填入同一密码。</p>
      <TextField
        label="备份加密密码"
        type="password"
        autoComplete="new-password"
        placeholder="加密密码（可选，至少 8 位）"
        value={password}
        onChange={setPassword}
      />
      <Actions>
        <Button disabled={isSaving || isRestoring} onClick={() => runBackup()}>
          {isSaving ? '正在备份…' : '备份数据库'}
        </Button>
        <Button disabled={isSaving || isRestoring} onClick={() => runRestore()}>
          {isRestoring ? '正在恢复…' : '恢复数据库'}
        </Button>
      </Actions>
      {outcome && <p role="status">{outcome}</p>}
      {canUndoRestore && (
        <Hint>
          恢复可以撤回：上次恢复前的数据库留在备份文件夹里，点「恢复数据库」选 {REPLACED_LIBRARY}，就回到恢复之前。
        </Hint>
      )}
      <SettingsPart>
        <p>自动备份：每次启动应用时自动备份一次，保留最近 7 份。</p>
        <Actions>
          <Hint>{describeNewest(status)}</Hint>
          <Button variant="quiet" isSmall onClick={() => void kestrane.revealBackupsFolder()}>
            打开备份文件夹
          </Button>
        </Actions>
      </SettingsPart>
    </SettingsCard>
  )
}

const OWN_BACKUP_KEY = 'kestrane-last-backup'

function rememberOwnBackup(path: string): void {
  keepInPage(OWN_BACKUP_KEY, JSON.stringify({ path, at: new Date().toISOString() }))
}

/** A backup by hand lies wherever the user wanted it, outside the folder of the automatic ones. */
function describeNewest(status: BackupStatus | null): string {
  const backups = status?.backups.filter(({ fileName }) => fileName !== REPLACED_LIBRARY) ?? []
  const { at, path } = asRecord(readFromPage(OWN_BACKUP_KEY))
  const newest = backups[0]?.modifiedAt ?? ''
  if (typeof at === 'string' && at > newest) return `最近备份：${formatLocalTime(at)}，存到 ${path}`
  return newest
    ? `最近备份：${formatLocalTime(newest)} · 共 ${backups.length} 份`
    : '尚未生成自动备份（启动后约 3 秒生成）'
}

function describe(result: FileActionResult, success: (path: string) => string, canceled: string): string {
  if (result.status === 'success') return success(result.path)
  return result.status === 'canceled' ? canceled : result.message
}
