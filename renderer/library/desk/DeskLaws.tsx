import { Ellipsis } from 'lucide-react'
import { memo } from 'react'
import type { Law } from '../../../shared/library/laws'
import { ActionMenu } from '../../ui/ActionMenu'
import { smallIconButtonClass } from '../../ui/Button'
import { classNames } from '../../ui/classNames'
import { Entry } from '../../ui/Entry'
import { LongList } from '../../ui/LongList'
import { Panel } from '../../ui/Panel'
import { Row, rowsClass } from '../../ui/Rows'
import { formatCount } from '../../ui/text'
import { exportLawFile } from '../exportLawFile'
import { lawStatusLabel, lawStatusTone } from '../lawStatus'
import { lawListMetaLine } from './deskFilter'
import type { LawActions } from './useDesk'
import styles from './desk.module.css'

export type DeskLayout = 'list' | 'grid'

type DeskLawsProps = { laws: readonly Law[]; layout: DeskLayout; actions: LawActions }

/** Memo: a typed letter draws the field first. */
export const DeskLaws = memo(function DeskLaws({ laws, layout, actions }: DeskLawsProps) {
  const Item = layout === 'list' ? LawRow : LawCard
  return (
    <Panel className={styles.laws}>
      <LongList items={laws} className={layout === 'list' ? rowsClass : styles.grid}>
        {(law) => <Item law={law} actions={actions} />}
      </LongList>
    </Panel>
  )
})

type ItemProps = { law: Law; actions: LawActions }

const LawRow = memo(function LawRow({ law, actions }: ItemProps) {
  const metaLine = lawListMetaLine(law)
  return (
    <Row
      to={`/law/${law.id}`}
      name={law.title}
      className={styles.columns}
      facts={`${formatCount(law.articleCount)} 条`}
      actions={<LawMenu law={law} actions={actions} />}
    >
      <LawBadge status={law.status} />
      <span title={metaLine} className={styles.meta}>
        {metaLine}
      </span>
    </Row>
  )
})

const LawCard = memo(function LawCard({ law, actions }: ItemProps) {
  return (
    <Entry
      isTopLevel
      to={`/law/${law.id}`}
      title={<span title={law.title}>{law.title}</span>}
      mark={<LawBadge status={law.status} />}
      text={lawListMetaLine(law)}
      place={`${formatCount(law.articleCount)} 条　${law.sectionCount} 个章节`}
      actions={<LawMenu law={law} actions={actions} />}
    />
  )
})

/** Nearly every law is in force: only the others may be noticed. */
function LawBadge({ status }: { status: string }) {
  const tone = lawStatusTone(status)
  return (
    <span className={classNames(styles.validity, tone !== 'success' && styles[tone])}>{lawStatusLabel(status)}</span>
  )
}

function LawMenu({ law, actions }: ItemProps) {
  const { id, isFavorite } = law
  return (
    <ActionMenu
      label="法规操作"
      icon={<Ellipsis />}
      buttonClassName={smallIconButtonClass}
      items={[
        { label: isFavorite ? '取消置顶' : '置顶', onSelect: () => actions.onTogglePin(law) },
        { label: '编辑信息', onSelect: () => actions.onEdit(law) },
        { label: '导出 Word', onSelect: () => void exportLawFile(id, 'docx') },
        { label: '导出 PDF', onSelect: () => void exportLawFile(id, 'pdf') },
        { label: '导出 JSON', onSelect: () => void exportLawFile(id, 'json') },
        { label: '移入回收站', isDanger: true, onSelect: () => actions.onMoveToTrash(law) },
      ]}
    />
  )
}
