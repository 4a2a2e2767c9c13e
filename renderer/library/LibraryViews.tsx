// What the law library shows below its heading: the desk, the catalogue of the maker's data host, or the downloads. Desk
// and catalogue share the filter above them.

import { CloudDownload, LayoutGrid, List, TriangleAlert } from 'lucide-react'
import { useEffect, useMemo, useState } from 'react'
import { useSearchParams } from 'react-router'
import { searchCloudCatalog } from '../../shared/corpus/cloudCatalog'
import type { Law } from '../../shared/library/laws'
import { useAppStore } from '../base/store'
import { useExperiment } from '../base/usage'
import { useOpenRoute } from '../base/useOpenRoute'
import { Button } from '../ui/Button'
import { EmptyState } from '../ui/EmptyState'
import { SearchField } from '../ui/fields'
import { keepChoice } from '../ui/keepChoice'
import { usePageKeys } from '../ui/layers'
import { SegmentedControl } from '../ui/SegmentedControl'
import { TabBar } from '../ui/Tabs'
import { Toolbar } from '../ui/Toolbar'
import { formatCount } from '../ui/text'
import { useSettled } from '../ui/useSettled'
import { CatalogSection } from './catalogue/CatalogSection'
import { DownloadManagerList } from './catalogue/DownloadManagerList'
import { RegionPackGrid } from './catalogue/RegionPackGrid'
import { RegionQuestionDialog } from './catalogue/RegionQuestionDialog'
import { type Catalogue, countCatalogue, useCatalogue } from './catalogue/useCatalogue'
import { CategoryChips } from './desk/CategoryChips'
import { DeskHealthNotice } from './desk/DeskHealthNotice'
import { DeskLaws, type DeskLayout } from './desk/DeskLaws'
import { ALL, describeDesk, describeRegions, filterDesk, shortCategory } from './desk/deskFilter'
import { PinnedLawStrip, PinningHint } from './desk/PinnedLaws'
import type { Desk } from './desk/useDesk'
import { useDownloads } from './downloads'
import { LawMetaDialog } from './LawMetaDialog'
import { CloudSuggestions } from './search/CloudSuggestions'
import styles from './LibraryViews.module.css'

const LIBRARY_TABS = [
  { id: 'desk', label: '案头', hint: '案头是你手上的法规，置顶和效力状态一眼可见；笔记在各部法规的条文旁。' },
  { id: 'catalog', label: '目录', hint: '目录是全集：按省整省上架，或按执业方向、效力级别按件挑。' },
  { id: 'downloads', label: '下载管理', hint: '下载中可以离开页面，完成后会有系统通知。' },
] as const
type LibraryView = (typeof LIBRARY_TABS)[number]['id']

const LAYOUTS = [
  { value: 'list', label: '紧凑列表', icon: <List /> },
  { value: 'grid', label: '卡片视图', icon: <LayoutGrid /> },
] as const
const LAW_VIEW_KEY = 'kestrane-law-view'

export function LibraryViews({ desk, laws }: { desk: Desk; laws: Law[] }) {
  const { view, wantedTitle, selectLibraryView } = useLibraryView()
  const [text, setText] = useState(wantedTitle)
  useEffect(() => {
    if (wantedTitle) setText(wantedTitle)
  }, [wantedTitle])
  const [chip, setChip] = useState(ALL)
  const [layout, setLayout] = useState<DeskLayout>(() =>
    localStorage.getItem(LAW_VIEW_KEY) === 'grid' ? 'grid' : 'list',
  )
  const wanted = useSettled(text.trim())
  const shown = useMemo(() => filterDesk(laws, chip, wanted), [laws, chip, wanted])
  const catalogue = useCatalogue(laws, { isShown: view === 'catalog', text: wanted, chip })
  function chooseLayout(value: DeskLayout) {
    setLayout(value)
    keepChoice(LAW_VIEW_KEY, value)
  }
  const isDesk = view === 'desk'
  const section = <CatalogSection catalogue={catalogue} text={wanted} chip={chip} onChooseChip={setChip} />
  return (
    <>
      <LibraryViewTabs view={view} onSelect={selectLibraryView} />
      <div role="tabpanel" id="library-view-tabpanel" aria-labelledby={`library-view-${view}`}>
        {view === 'downloads' ? (
          <DownloadManagerList />
        ) : (
          <>
            <Toolbar
              search={
                <SearchField label="筛选法规" placeholder="筛选法规名称、发文机关" value={text} onChange={setText} />
              }
              count={
                wanted
                  ? `${formatCount(shown.length)} / ${formatCount(laws.length)} 部`
                  : describeDesk(laws, desk.summary)
              }
              countHint={describeRegions(desk.summary)}
            >
              <CatalogButton
                catalogue={catalogue}
                isOpen={!isDesk}
                onToggle={() => selectLibraryView(isDesk ? 'catalog' : 'desk')}
              />
              {isDesk && (
                <SegmentedControl isIconOnly label="排列" options={LAYOUTS} value={layout} onSelect={chooseLayout} />
              )}
            </Toolbar>
            <CategoryChips laws={laws} cloudCategories={catalogue.cloudCategories} chosen={chip} onChoose={setChip} />
            {isDesk ? (
              <>
                {!wanted && (
                  <DeskHealthNotice
                    laws={desk.archived}
                    catalog={catalogue.catalog ?? []}
                    localLaws={catalogue.localLaws}
                  />
                )}
                {!wanted && chip === ALL && <PinnedLawStrip laws={laws} />}
                <PinningHint laws={laws} onPin={desk.pinPracticeAreaLaws} />
                {shown.length > 0 && <DeskLaws laws={shown} layout={layout} actions={desk.actions} />}
                {wanted && catalogue.rows.length > 0 && section}
                {shown.length === 0 && !(wanted && catalogue.rows.length > 0) && (
                  <EmptyDesk wanted={wanted} chip={chip} hasLaws={laws.length > 0} catalogue={catalogue} />
                )}
              </>
            ) : (
              <>
                {!catalogue.catalog && <MissingCatalog catalogue={catalogue} />}
                {!wanted && !catalogue.places.region && (
                  <RegionPackGrid regions={catalogue.regions} summary={desk.summary} places={catalogue.places} />
                )}
                {section}
              </>
            )}
          </>
        )}
      </div>
      <RegionQuestionDialog question={catalogue.places.question} />
      {desk.edited && (
        <LawMetaDialog
          law={desk.edited}
          onClose={() => desk.setEdited(null)}
          onSaved={(law) => {
            desk.setEdited(null)
            desk.change(law)
          }}
        />
      )}
    </>
  )
}

/** Changing the view adds no step to the history. */
function useLibraryView() {
  const [query, setQuery] = useSearchParams()
  const view: LibraryView = LIBRARY_TABS.find(({ id }) => id === query.get('view'))?.id ?? 'desk'
  function selectLibraryView(id: LibraryView) {
    setQuery(id === 'desk' ? {} : { view: id }, { replace: true })
  }
  usePageKeys(({ key }) => {
    if (key === 'Escape' && view === 'downloads') selectLibraryView('desk')
  })
  // Of the law for which another page leads here.
  return { view, wantedTitle: query.get('title') ?? '', selectLibraryView }
}

type LibraryViewTabsProps = { view: LibraryView; onSelect: (view: LibraryView) => void }

function LibraryViewTabs({ view, onSelect }: LibraryViewTabsProps) {
  const isCollapsed = useExperiment('exp-region-entry').variant === 'collapsed'
  const runningCount = useDownloads(
    ({ regionDownloads }) => Object.values(regionDownloads).filter(({ status }) => status === 'running').length,
  )
  const tabs = LIBRARY_TABS.filter(({ id }) => id !== 'catalog' || view === id || !isCollapsed)
  return (
    <div className={styles.tabs}>
      <TabBar
        label="法律库视图"
        tabIdPrefix="library-view-"
        panelId="library-view-tabpanel"
        tabs={tabs.map(({ id, label }) => ({
          id,
          label: id === 'downloads' && runningCount > 0 ? `${label} ${runningCount}` : label,
        }))}
        selected={view}
        onSelect={onSelect}
      />
      <p>{LIBRARY_TABS.find(({ id }) => id === view)?.hint}</p>
    </div>
  )
}

type CatalogButtonProps = { catalogue: Catalogue; isOpen: boolean; onToggle: () => void }

function CatalogButton({ catalogue, isOpen, onToggle }: CatalogButtonProps) {
  const { catalog, localLaws, outdatedIds, isLoading } = catalogue
  const { lawCount, archivedCount, missingCount } = useMemo(
    () => countCatalogue({ catalog, localLaws }),
    [catalog, localLaws],
  )
  if (!catalog) {
    return (
      <Button
        variant="quiet"
        title="浏览法规全集，案头没有的可按部上架"
        disabled={isLoading}
        onClick={() => (isOpen ? catalogue.loadCloudCatalog() : onToggle())}
      >
        {isLoading ? '正在取目录…' : '法规全集'}
      </Button>
    )
  }
  const news = [
    missingCount > 0 && `可上架 ${formatCount(missingCount)}`,
    outdatedIds.size > 0 && `${formatCount(outdatedIds.size)} 部有更新`,
  ].filter(Boolean)
  const archived =
    archivedCount > 0 ? `，另有 ${archivedCount} 部已废止/已修订的历史文本可按部上架（不计入现行数）` : ''
  return (
    <Button
      variant="quiet"
      aria-pressed={isOpen}
      title={`${isOpen ? '回到案头' : '浏览法规全集（含已在案头的）'}；现行 ${formatCount(lawCount)} 部${archived}`}
      onClick={onToggle}
    >
      {lawCount === 0
        ? '法规全集'
        : `法规全集 ${formatCount(lawCount)} 部 · ${news.join(' · ') || '全国性的已全在案头'}`}
    </Button>
  )
}

/** A failed load has told its reason. It isn't tried again by itself. */
function MissingCatalog({ catalogue: { isLoading, loadCloudCatalog } }: { catalogue: Catalogue }) {
  if (isLoading) return <EmptyState icon={<CloudDownload />} title="正在取法规全集目录" />
  return (
    <EmptyState
      icon={<CloudDownload />}
      title="法规全集目录还没有取到"
      hint="目录要联网才能看。案头的法规照常可用。"
      actions={<Button onClick={() => loadCloudCatalog()}>再试一次</Button>}
    />
  )
}

type EmptyDeskProps = { wanted: string; chip: string; hasLaws: boolean; catalogue: Catalogue }

function EmptyDesk({ wanted, chip, hasLaws, catalogue: { catalog, isLoading, loadCloudCatalog } }: EmptyDeskProps) {
  const openRoute = useOpenRoute()
  // The catalogue lists the laws of a province only once that was opened.
  const regionTitles = useAppStore((state) => state.regionTitles)
  const isNowhere =
    catalog !== null &&
    regionTitles !== null &&
    searchCloudCatalog(wanted, new Set(), [...catalog, ...regionTitles]).length === 0
  return (
    <EmptyState
      icon={<TriangleAlert />}
      title={hasLaws ? describeNothing(wanted, chip) : '法律库还是空的，导入或新建一部法规开始'}
      hint={
        wanted && isNowhere
          ? '法规全集里也没有这部。缺哪部法？在「设置 → 反馈问题与建议」告诉我们，核对官方文本后尽快上架。'
          : undefined
      }
      actions={
        wanted &&
        (catalog ? (
          <CloudSuggestions query={wanted} onOpen={({ route }) => openRoute(route)} />
        ) : (
          <Button disabled={isLoading} onClick={() => loadCloudCatalog()}>
            {isLoading ? '正在取目录…' : '浏览法规全集'}
          </Button>
        ))
      }
    />
  )
}

function describeNothing(wanted: string, chip: string): string {
  const place = chip === ALL ? '' : `「${shortCategory(chip)}」里`
  return `${place}${wanted ? `没有匹配“${wanted}”的` : '还没有'}本地法规`
}
