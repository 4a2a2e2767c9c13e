import { useMemo } from 'react'
import type { SyncConflictSummary, SyncResolution } from '../../../../shared/account/account'
import { diffChars } from '../../../../shared/base/diffChars'
import { stripMarkdown } from '../../../../shared/base/markdown'
import { NoteContentView } from '../../../notes/NoteContentView'
import { Actions, Hint, toneClass } from '../../../ui/arrangement'
import { Button } from '../../../ui/Button'
import { formatLocalTime } from '../../../ui/localTime'
import type { Act } from './AccountSyncSettings'
import styles from './account.module.css'

const CHOICES: { resolution: SyncResolution; label: string; notice: string }[] = [
  { resolution: 'keepLocal', label: '保留本机', notice: '已保留本机那份，云端已更新；云端原来那份在回收站' },
  { resolution: 'keepRemote', label: '保留云端', notice: '已换成云端那份；本机原来那份在回收站' },
  { resolution: 'keepBoth', label: '两份都留', notice: '两份都留下了：云端那份存成了新笔记' },
]

type SyncConflictsProps = {
  conflicts: SyncConflictSummary[]
  isBusy: boolean
  act: Act
  onSettled: (objectId: string) => void
}

/** Notes that were changed on two computers: the user says which text stays. */
export function SyncConflicts({ conflicts, isBusy, act, onSettled }: SyncConflictsProps) {
  const settle = (objectId: string, resolution: SyncResolution, notice: string) =>
    act(async () => {
      await kestrane.resolveSyncConflict(objectId, resolution)
      onSettled(objectId)
    }, notice)
  if (conflicts.length === 0) return null
  return (
    <>
      <p>
        <span className={toneClass('warning')}>
          有 {conflicts.length} 条笔记
          {conflicts.every(({ hasSharedVersion }) => hasSharedVersion)
            ? '在这台电脑和另一台设备上都改过'
            : '和云端那份不一样（恢复过备份以后会这样）'}
          ，没有自动合并。 逐条选保留哪一份；选「两份都留」会把云端那份存成一条新笔记。
        </span>
      </p>
      {conflicts.map((conflict) => (
        <section key={conflict.objectId} className={styles.conflict}>
          <h3>{conflict.localTitle || '无标题笔记'}</h3>
          <Hint>{describe(conflict)}</Hint>
          <BothTexts {...conflict} />
          <Actions>
            {CHOICES.map(({ resolution, label, notice }) => (
              <Button
                key={resolution}
                variant={resolution === 'keepBoth' ? 'quiet' : 'secondary'}
                isSmall
                disabled={isBusy}
                onClick={() => settle(conflict.objectId, resolution, notice)}
              >
                {label}
              </Button>
            ))}
          </Actions>
        </section>
      ))}
    </>
  )
}

/** Side by side, each with what the other lacks marked. What they share is cut short. */
function BothTexts({ localContent, remoteContent }: SyncConflictSummary) {
  const runs = useMemo(
    () => diffChars(stripMarkdown(localContent), stripMarkdown(remoteContent)),
    [localContent, remoteContent],
  )
  const sides = [
    { heading: '本机', own: 'del', content: localContent, other: remoteContent },
    { heading: '云端', own: 'add', content: remoteContent, other: localContent },
  ] as const
  // Then they differ in what was crossed out, coloured or numbered.
  const hasSameWords = localContent !== remoteContent && runs.every(({ type }) => type === 'same')
  return (
    <div className={styles.texts}>
      {sides.map(({ heading, own, content, other }) => (
        <section key={heading}>
          <h4>{heading}</h4>
          {hasSameWords ? (
            <NoteContentView content={pickOwnLines(content, other)} />
          ) : (
            <p>
              {runs.map(({ type, text }, index) => {
                // biome-ignore lint/suspicious/noArrayIndexKey: runs are computed as a whole.
                if (type === own) return <mark key={index}>{text}</mark>
                return type === 'same' ? shorten(text, index === 0, index === runs.length - 1) : null
              })}
            </p>
          )}
        </section>
      ))}
    </div>
  )
}

/** All of it when only empty lines differ. */
function pickOwnLines(content: string, other: string): string {
  const shared = new Set(other.split('\n'))
  const own = content.split('\n').filter((line) => !shared.has(line))
  return own.join('\n') || content
}

const SHOWN_LENGTH = 60

function shorten(text: string, isFirst: boolean, isLast: boolean): string {
  const characters = [...text]
  if (characters.length <= SHOWN_LENGTH * 2) return text
  const start = isFirst ? '' : characters.slice(0, SHOWN_LENGTH).join('')
  const end = isLast ? '' : characters.slice(-SHOWN_LENGTH).join('')
  return `${start}……${end}`
}

function describe({ localTitle, localUpdatedAt, remoteTitle, remoteUpdatedAt }: SyncConflictSummary): string {
  const times = `本机改于 ${formatLocalTime(localUpdatedAt)} · 云端改于 ${formatLocalTime(remoteUpdatedAt)}`
  return localTitle === remoteTitle ? times : `${times}（云端标题是「${remoteTitle || '无标题笔记'}」）`
}
