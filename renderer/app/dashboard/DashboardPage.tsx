// The home page: what is due, where work stands, and what is new on the desk. It changes nothing.

import { useAnswer } from '../../base/useAnswer'
import { changedNotes } from '../../notes/changedNotes'
import { Panels } from '../../ui/arrangement'
import { LoadingScreen } from '../../ui/LoadingScreen'
import { PageHeader } from '../../ui/PageHeader'
import { PageScroll } from '../../ui/PageScroll'
import { usePageHeading } from '../../ui/pageTitle'
import { ContinueReadingPanel } from './ContinueReadingPanel'
import { ActiveFoldersPanel, UpcomingDeadlinesPanel } from './FolderPanels'
import { HomeOnboarding } from './HomeOnboarding'
import { CoreLawsPanel, NewLawsPanel, OverviewPanel } from './LibraryPanels'
import { RandomNoteReview, RecentNotesPanel } from './NotePanels'
import styles from './DashboardPage.module.css'

export function DashboardPage() {
  // At once: while the data is on its way, the top bar would show the last page's title.
  usePageHeading('工作台')
  const { value: data, error, replace } = useAnswer('dashboard')
  // Panels that come later or fail stay away.
  const { value: deadlines } = useAnswer('upcomingDeadlines', 30)
  const { value: folders } = useAnswer('listFolders')
  if (!data) return <LoadingScreen error={error} />
  return (
    <PageScroll>
      <PageHeader title="工作台" subtitle="离线法律库与办案笔记，都存在本机。" />
      <Panels>
        <HomeOnboarding stats={data.stats} />
        <div className={styles.columns}>
          <Panels>
            <UpcomingDeadlinesPanel deadlines={deadlines ?? []} />
            <ActiveFoldersPanel folders={folders ?? []} />
            <ContinueReadingPanel recent={data.recentArticles} favorites={data.favoriteArticles} />
            <RecentNotesPanel
              notes={data.recentNotes}
              onChanged={(noteId, note) =>
                replace((old) => ({ ...old, recentNotes: changedNotes(old.recentNotes, noteId, note) }))
              }
            />
            <RandomNoteReview notes={data.untouchedNotes} />
          </Panels>
          <Panels>
            <NewLawsPanel laws={data.laws} />
            <OverviewPanel stats={data.stats} />
            <CoreLawsPanel laws={data.laws} />
          </Panels>
        </div>
      </Panels>
    </PageScroll>
  )
}
