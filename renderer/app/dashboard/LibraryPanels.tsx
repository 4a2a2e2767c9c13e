// What the desk holds: laws that have just taken effect, the counts, and the laws that are always at hand.

import { Briefcase, FileText, Library, NotebookPen } from 'lucide-react'
import type { Dashboard } from '../../../shared/app/app'
import type { Law } from '../../../shared/library/laws'
import { existingPage } from '../../base/pagePaths'
import { shortLawTitle } from '../../library/shortLawTitle'
import { Hint } from '../../ui/arrangement'
import { Disclosure } from '../../ui/Disclosure'
import { Panel, PanelHeading } from '../../ui/Panel'
import { Row, Rows } from '../../ui/Rows'
import { StatTile } from '../../ui/StatTile'
import { formatCount } from '../../ui/text'
import { type NewLaw, pickHomeLaws, pickNewLaws } from './homeLaws'
import { PanelLink } from './PanelLink'
import styles from './DashboardPage.module.css'

const SHOWN_NEW_LAWS = 5

export function NewLawsPanel({ laws }: { laws: Law[] }) {
  const newLaws = pickNewLaws(laws, Date.now())
  if (newLaws.length === 0) return null
  return (
    <Panel>
      <PanelHeading title="新法" />
      <Hint>案头里最近 30 天施行、与接下来 30 天将施行的。</Hint>
      <NewLawRows newLaws={newLaws.slice(0, SHOWN_NEW_LAWS)} />
      {newLaws.length > SHOWN_NEW_LAWS && (
        <Disclosure label={`另有 ${newLaws.length - SHOWN_NEW_LAWS} 部`}>
          <NewLawRows newLaws={newLaws.slice(SHOWN_NEW_LAWS)} />
        </Disclosure>
      )}
    </Panel>
  )
}

function NewLawRows({ newLaws }: { newLaws: NewLaw[] }) {
  return (
    <Rows>
      {newLaws.map(({ law, isPending }) => (
        <LawRow key={law.id} law={law} fact={isPending ? `${law.effectiveDate.slice(5)} 施行` : '已施行'} />
      ))}
    </Rows>
  )
}

export function OverviewPanel({ stats }: { stats: Dashboard['stats'] }) {
  return (
    <Panel>
      <PanelHeading title="数据概览" />
      <div className={styles.stats}>
        <StatTile icon={<Library />} label="法律" value={formatCount(stats.lawCount)} />
        <StatTile icon={<FileText />} label="法条" value={formatCount(stats.articleCount)} />
        <StatTile icon={<NotebookPen />} label="笔记" value={formatCount(stats.noteCount)} />
        <StatTile icon={<Briefcase />} label="案件夹" value={formatCount(stats.folderCount)} />
      </div>
    </Panel>
  )
}

export function CoreLawsPanel({ laws }: { laws: Law[] }) {
  return (
    <Panel>
      <PanelHeading title="常用法规">
        <PanelLink to="/laws">查看全部</PanelLink>
      </PanelHeading>
      <Rows>
        {pickHomeLaws(laws).map((law) => (
          <LawRow key={law.id} law={law} fact={`${formatCount(law.articleCount)} 条`} />
        ))}
      </Rows>
    </Panel>
  )
}

function LawRow({ law, fact }: { law: Law; fact: string }) {
  const name = <span title={law.title}>{shortLawTitle(law.title)}</span>
  return <Row to={existingPage(`/law/${law.id}`)} name={name} facts={fact} />
}
