// What the maker's data host has that this library lacks, or holds in an older text.

import { memo } from 'react'
import type { LawDataCheckResult, LawUpdate } from '../../../shared/corpus/lawData'
import { updateLaws, useDownloads } from '../../library/downloads'
import { Button } from '../../ui/Button'
import { LongList } from '../../ui/LongList'
import { Row, rowsClass } from '../../ui/Rows'
import { SettingLine } from '../../ui/SettingLine'
import { formatCount } from '../../ui/text'

type LawUpdatesProps = { result: LawDataCheckResult; onDone: () => void }

export function LawUpdates({ result, onDone }: LawUpdatesProps) {
  // It goes on without this page.
  const isRunning = useDownloads(({ batch }) => batch?.isRunning ?? false)
  const update = async (updates: LawUpdate[]) => {
    if (await updateLaws(updates)) onDone()
  }

  if (result.status === 'failed') return <p>{result.message}</p>
  const { updates, manifestDate, localLaws, totalLaws, archivedLaws } = result
  if (updates.length === 0) {
    const archived = archivedLaws > 0 ? ` + ${archivedLaws} 部历史文本` : ''
    return (
      <p>
        本地法库已是最新（本机 {formatCount(localLaws)} 部 · 云端现行 {formatCount(totalLaws)} 部{archived} · 数据日期{' '}
        {manifestDate}）。
      </p>
    )
  }
  const newCount = updates.filter(({ kind }) => kind === 'new').length
  const changedCount = updates.length - newCount
  const counts = [newCount > 0 && `${newCount} 部可补全`, changedCount > 0 && `${changedCount} 部有更新`]
  return (
    <>
      <SettingLine
        label={`${counts.filter(Boolean).join('，')}（数据日期 ${manifestDate}）`}
        hint="安装包只内置常用法规，其余可按需补全；下载后同样存在本机，离线可查。更新会换上新文本，你改过的条文也一样，改动留在那一条的历史版本里；笔记与标注都会保留，划过的原文改了，高亮只在笔记页里看得到。"
      >
        <Button disabled={isRunning} onClick={() => void update(updates)}>
          {isRunning ? '正在下载…' : '全部下载'}
        </Button>
      </SettingLine>
      <UpdateList updates={updates} />
    </>
  )
}

const UpdateList = memo(function UpdateList({ updates }: { updates: LawUpdate[] }) {
  return (
    <LongList items={updates.map((update) => ({ id: update.lawId, update }))} className={rowsClass}>
      {({ update: { kind, title, articleCount, effectiveDate } }) => (
        <Row
          name={<span title={title}>{title}</span>}
          place={`${articleCount} 条${effectiveDate && ` · ${effectiveDate} 施行`}`}
          facts={kind === 'new' ? '补全' : '更新'}
        />
      )}
    </LongList>
  )
})
