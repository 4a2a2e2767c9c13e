import { useState } from 'react'
import type { FileActionResult } from '../../../shared/app/app'
import {
  type BackupFile,
  type BackupStatus,
  DAILY_COPIES_KEPT,
  describeLibrary,
  isDailyCopy,
  isReplacedLibrary,
  MIN_BACKUP_PASSWORD_LENGTH,
  REPLACED_DAYS_KEPT,
} from '../../../shared/backup/operations'
import { asRecord } from '../../../shared/base/asRecord'
import { Actions, Hint, toneClass } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { confirmDialog } from '../../ui/ConfirmDialog'
import { TextField } from '../../ui/fields'
import { formatLocalTime } from '../../ui/localTime'
import { keepInPage, readFromPage } from '../../ui/pageStorage'
import { Row, Rows } from '../../ui/Rows'
import { toast, toastRunFailure } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { useBackupStatus } from '../useBackupStatus'
import { SettingsCard, SettingsPart } from './SettingsCard'

const RESTORE_QUESTION =
  '恢复会把现在的整个数据库换成备份里的：笔记、案件夹、期限、填过的文书、AI 存档都以备份为准，两边的内容不会合并。' +
  '法规也可能回到较早的文本，恢复以后请点一次「检查在线更新」。' +
  `换下的数据库另存一份，保留 ${REPLACED_DAYS_KEPT} 天。`

/** A copy of the whole library at a place of the user's choice, and the way back. */
export function BackupCard() {
  const [password, setPassword] = useState('')
  const [outcome, setOutcome] = useState('')
  const given = password.trim()
  function tell(result: FileActionResult, success: (path: string) => string, canceled: string) {
    setOutcome(describe(result, success, canceled))
    // It takes a while: whoever works on another page by now would take it for done.
    if (result.status === 'failed') toastRunFailure(result.message)
  }
  const [runBackup, isSaving] = useAction(async () => {
    if (given && given.length < MIN_BACKUP_PASSWORD_LENGTH) {
      toast('加密密码至少 8 位', { tone: 'danger' })
      return
    }
    const result = await kestrane.backupDatabase(given || undefined)
    if (result.status === 'success') rememberOwnBackup(result.path)
    tell(result, (path) => `数据库已备份：${path}`, '已取消备份')
  }, '没能备份数据库，请再试一次')
  const [runRestore, isRestoring] = useAction(async () => {
    if (!(await confirmDialog(RESTORE_QUESTION, '选择备份'))) return
    const result = await kestrane.restoreDatabase(given || undefined)
    tell(result, () => '数据库已恢复，即将刷新界面', '已取消恢复')
  }, '没能从备份恢复，当前数据原封不动')
  return (
    <SettingsCard title="数据库备份">
      <p>
        备份包含笔记、案件夹、法律库、收藏、阅读记录和 AI
        记录，不含案件夹绑定的文件本身、装上的技能和设置（如强制化名、永不发送两张名单）。全程在本机完成；填写密码可导出加密备份（.ksbak），恢复时填入同一密码。
      </p>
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
      <SettingsPart>
        <AutomaticBackups />
      </SettingsPart>
    </SettingsCard>
  )
}

function AutomaticBackups() {
  const status = useBackupStatus()
  return (
    <>
      <p>自动备份：每天一次，保留最近 {DAILY_COPIES_KEPT} 份。</p>
      {status?.failure && (
        <p>
          <span className={toneClass('danger')}>上次自动备份没有成功：{status.failure}</span>
        </p>
      )}
      <Actions>
        <Hint>{status ? describeNewest(status) : '正在核对备份…'}</Hint>
        <Button variant="quiet" isSmall onClick={() => void kestrane.revealBackupsFolder()}>
          打开备份文件夹
        </Button>
      </Actions>
      {status && <OtherCopies {...status} />}
    </>
  )
}

const OWN_BACKUP_KEY = 'kestrane-last-backup'

function rememberOwnBackup(path: string): void {
  keepInPage(OWN_BACKUP_KEY, JSON.stringify({ path, at: new Date().toISOString() }))
}

/** A backup by hand lies wherever the user wanted it, outside the folder of the automatic ones. */
function describeNewest({ backups, failure }: BackupStatus): string {
  const whole = backups.filter((copy) => copy.content && !isReplacedLibrary(copy))
  const [newest] = whole
  const { at, path } = asRecord(readFromPage(OWN_BACKUP_KEY))
  if (typeof at === 'string' && at > (newest?.modifiedAt ?? '')) {
    return `最近备份：${formatLocalTime(at)}，存到 ${path}`
  }
  if (newest) return `最近备份：${formatLocalTime(newest.modifiedAt)} · 共 ${whole.length} 份`
  return failure ? '还没有能恢复的自动备份' : '尚未生成自动备份（启动后约 3 秒生成）'
}

/** What else lies in the folder: replaced libraries, a copy that stays longer, and whatever can't be restored. */
function OtherCopies({ backups }: BackupStatus) {
  const daily = backups.filter((copy) => copy.content && isDailyCopy(copy)).slice(0, DAILY_COPIES_KEPT)
  const others = backups.filter((copy) => !copy.content || isReplacedLibrary(copy) || isDailyCopy(copy))
  const shown = others.filter((copy) => !daily.includes(copy))
  if (shown.length === 0) return null
  return (
    <>
      {shown.some((copy) => copy.content && isReplacedLibrary(copy)) && (
        <Hint>
          恢复可以撤回：点「恢复数据库」选下面那份恢复前的数据库，就回到那次恢复之前。它们各保留 {REPLACED_DAYS_KEPT}{' '}
          天。
        </Hint>
      )}
      <Rows>
        {shown.map((copy) => (
          <Row key={copy.fileName} name={nameCopy(copy)} place={copy.fileName} facts={describeContent(copy)} />
        ))}
      </Rows>
    </>
  )
}

function nameCopy(copy: BackupFile): string {
  if (isReplacedLibrary(copy)) return `${formatLocalTime(copy.modifiedAt)} 恢复前的数据库`
  return copy.content ? '内容比后来多得多的备份，不会自动删除' : '备份'
}

function describeContent({ content }: BackupFile): string {
  if (content) return describeLibrary(content)
  return content === null ? '已损坏，恢复不了' : '现在读不出来，下次打开时再核对'
}

function describe(result: FileActionResult, success: (path: string) => string, canceled: string): string {
  if (result.status === 'success') return success(result.path)
  return result.status === 'canceled' ? canceled : result.message
}
