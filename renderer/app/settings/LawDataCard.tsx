// The import ledger: which texts of the official laws this library holds, and what each import changed. Newer ones come
// when the user asks for them.

import { memo, useState } from 'react'
import type { LawDataCheckResult } from '../../../shared/corpus/lawData'
import type { LawDataVersion } from '../../../shared/library/laws'
import { useAnswer } from '../../base/useAnswer'
import { Button } from '../../ui/Button'
import { LongList } from '../../ui/LongList'
import { formatLocalTime } from '../../ui/localTime'
import { Row, rowsClass } from '../../ui/Rows'
import { useAction } from '../../ui/useAction'
import { LawUpdates } from './LawUpdates'
import { SettingsCard } from './SettingsCard'

const COLLAPSED_COUNT = 5

export function LawDataCard() {
  const versions = useAnswer('listLawDataVersions').value ?? []
  const [isExpanded, setExpanded] = useState(false)
  const [found, setFound] = useState<LawDataCheckResult | null>(null)
  const [runLawDataCheck, isChecking] = useAction(async () => {
    setFound(null)
    setFound(await kestrane.checkLawDataUpdates(true))
  }, '暂时无法连接数据更新服务，请检查网络后重试')
  const shown = isExpanded ? versions : versions.slice(0, COLLAPSED_COUNT)
  return (
    <SettingsCard
      title="法律数据版本"
      head={
        <Button variant="quiet" isSmall disabled={isChecking} onClick={() => runLawDataCheck()}>
          {isChecking ? '正在检查…' : '检查在线更新'}
        </Button>
      }
    >
      {found && <LawUpdates result={found} onDone={() => setFound(null)} />}
      <p>导入台账共 {versions.length} 条记录。</p>
      <LongList items={shown} className={rowsClass}>
        {(version) => <LedgerRow version={version} />}
      </LongList>
      {versions.length > COLLAPSED_COUNT && (
        <Button variant="quiet" isSmall onClick={() => setExpanded(!isExpanded)}>
          {isExpanded ? '收起导入记录' : `展开全部 ${versions.length} 条导入记录`}
        </Button>
      )}
    </SettingsCard>
  )
}

const LedgerRow = memo(function LedgerRow({ version }: { version: LawDataVersion }) {
  const { lawTitle, importedAt, articleCount, sourceHash } = version
  return (
    <Row
      name={<span title={lawTitle}>{lawTitle}</span>}
      place={`${formatLocalTime(importedAt)} · ${articleCount} 条 · hash ${sourceHash.slice(0, 12)}`}
      facts={`新增 ${version.addedArticleCount}　变更 ${version.updatedArticleCount}　缺失 ${version.missingArticleCount}`}
    />
  )
})
