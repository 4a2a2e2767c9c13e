// The home page: what is due, where work stands, and what is new on the desk. It changes nothing.

import { useEffect, useState } from 'react'
import type { Dashboard } from '../../../shared/app/app'
import type { Folder, UpcomingEvent } from '../../../shared/folders/folders'
import { LoadingScreen } from '../../ui/LoadingScreen'
import { PageHeader } from '../../ui/PageHeader'
import { PageScroll } from '../../ui/PageScroll'
import { usePageHeading } from '../../ui/pageTitle'
import { ContinueReadingPanel } from './ContinueReadingPanel'
import { ActiveFoldersPanel, UpcomingDeadlinesPanel } from './FolderPanels'
import { CoreLawsPanel, NewLawsPanel, OverviewPanel } from './LibraryPanels'
import { RandomNoteReview, RecentNotesPanel } from './NotePanels'
import styles from './DashboardPage.module.css'

export function DashboardPage() {
  // At once: while the data is on its way, the top bar would show the last page's title.
  usePageHeading('工作台')
  const { data, deadlines, folders } = useDashboard()
  if (!data) return <LoadingScreen />
  return (
    <PageScroll>
      <PageHeader title="工作台" subtitle="离线法律库与办案笔记，材料只在本机。" />
      <div className={styles.columns}>
        <div className={styles.column}>
          <UpcomingDeadlinesPanel deadlines={deadlines} />
          <ActiveFoldersPanel folders={folders} />
          <ContinueReadingPanel recent={data.recentArticles} favorites={data.favoriteArticles} />
          <RecentNotesPanel notes={data.recentNotes} />
          <RandomNoteReview />
        </div>
        <div className={styles.column}>
          <NewLawsPanel laws={data.laws} />
          <OverviewPanel stats={data.stats} />
          <CoreLawsPanel laws={data.laws} />
        </div>
      </div>
    </PageScroll>
  )
}

/** The page stands as soon as its main data is here; panels that come later or fail stay away. */
function useDashboard() {
  const [data, setData] = useState<Dashboard | null>(null)
  const [deadlines, setDeadlines] = useState<UpcomingEvent[]>([])
  const [folders, setFolders] = useState<Folder[]>([])
  useEffect(() => {
    void kestrane.dashboard().then(setData)
    kestrane.upcomingDeadlines(30).then(setDeadlines, () => {})
    kestrane.listFolders().then(setFolders, () => {})
  }, [])
  return { data, deadlines, folders }
}
