// The import ledger: which texts of the preinstalled laws this library holds, and what each import changed.

import { memo, useState } from 'react'
import type { LawDataVersion } from '../../../shared/library/laws'
import { Button } from '../../ui/Button'
import { LongList } from '../../ui/LongList'
import { formatLocalTime } from '../../ui/localTime'
import { Row, rowsClass } from '../../ui/Rows'
import { useAnswer } from '../useAnswer'
import { SettingsCard } from './SettingsCard'

const COLLAPSED_COUNT = 5

export function LawDataCard() {
  const versions = useAnswer('listLawDataVersions').value ?? []
  const [isExpanded, setExpanded] = useState(false)
  const shown = isExpanded ? versions : versions.slice(0, COLLAPSED_COUNT)
  return (
    <SettingsCard title="法律数据版本">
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
