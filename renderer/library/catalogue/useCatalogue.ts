// What the user does in the catalogue of the maker's data host: load it, open a province, choose what to list.

import { useEffect, useMemo, useState } from 'react'
import type { CatalogLaw } from '../../../shared/corpus/lawData'
import { PROVINCES } from '../../../shared/corpus/provinces'
import { countCurrentLaws, isCurrentLawStatus } from '../../../shared/library/lawStatus'
import type { Law } from '../../../shared/library/laws'
import { PRACTICE_AREAS, type PracticeArea, recommendCurrentForArea } from '../../../shared/library/practiceAreas'
import { useAppStore } from '../../base/store'
import { useAnswer } from '../../base/useAnswer'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { cloudOnlyCategories, filterCatalog, findLocalLaws, orderRegions } from './catalogRows'

export type Catalogue = ReturnType<typeof useCatalogue>

type CatalogueView = {
  /** Loads it when this window hasn't yet. */
  isShown: boolean
  text: string
  chip: string
}

export function useCatalogue(laws: readonly Law[], { isShown, text, chip }: CatalogueView) {
  const catalog = useAppStore((state) => state.cloudCatalog)
  const regions = useAppStore((state) => state.cloudRegions)
  const [loadCloudCatalog, isLoading] = useAction(async () => {
    const result = await kestrane.checkLawDataUpdates()
    if (result.status === 'failed') return toast(result.message, { tone: 'danger' })
    useAppStore.getState().setCloudCatalog(result.catalog)
    useAppStore.getState().setCloudRegions(result.regions)
  }, '法规全集暂时拉不到，稍后再试')
  // biome-ignore lint/correctness/useExhaustiveDependencies: a failed load is tried again when the user comes back, not by itself.
  useEffect(() => {
    if (isShown && !useAppStore.getState().cloudCatalog) void loadCloudCatalog()
  }, [isShown])

  const places = usePlaces()
  const { area, region, city } = places
  const { value: outdated } = useAnswer(catalog ? 'listOutdatedLaws' : null, region ?? '')
  const outdatedIds = useMemo(() => new Set(outdated), [outdated])
  const found = useMemo(
    () => filterCatalog(catalog ?? [], { text, chip, area, region, city, outdatedIds }),
    [catalog, text, chip, area, region, city, outdatedIds],
  )
  const localLaws = useMemo(() => findLocalLaws(catalog ?? [], laws), [catalog, laws])
  const cloudCategories = useMemo(() => cloudOnlyCategories(catalog ?? [], laws, region), [catalog, laws, region])
  const recommended = useMemo(
    () => PRACTICE_AREAS.map((area) => ({ area, laws: recommendCurrentForArea(area, catalog ?? []) })),
    [catalog],
  )
  const areas = recommended.map(({ area: of, laws: wanted }) => {
    const missingCount = wanted.filter(({ lawId }) => !localLaws.has(lawId)).length
    return { area: of, missingCount, isComplete: wanted.length > 0 && missingCount === 0 }
  })
  return {
    ...found,
    // Of thousands only the first are in sight.
    rows: useMemo(() => {
      const isOutdated = ({ lawId }: CatalogLaw) => outdatedIds.has(lawId)
      return [...found.rows.filter(isOutdated), ...found.rows.filter((law) => !isOutdated(law))]
    }, [found, outdatedIds]),
    catalog,
    regions: useMemo(() => orderRegions(regions, places.preferred), [regions, places.preferred]),
    isLoading,
    loadCloudCatalog,
    localLaws,
    /** Of the national laws, or those of the open province, what lies on the desk in an earlier text. */
    outdatedIds,
    cloudCategories,
    areas,
    places,
  }
}

/** How much there is, and how much of it isn't on the desk. */
export function countCatalogue({ catalog, localLaws }: Pick<Catalogue, 'catalog' | 'localLaws'>) {
  const laws = catalog ?? []
  const missing = laws.filter(({ lawId, status }) => isCurrentLawStatus(status) && !localLaws.has(lawId))
  return { ...countCurrentLaws(laws), missingCount: missing.length }
}

/** Province, city or field of practice: one way of choosing ends the other. */
function usePlaces() {
  const [region, setRegion] = useState<string | null>(null)
  const [city, setCity] = useState<string | null>(null)
  const [area, setArea] = useState<PracticeArea | null>(null)
  const [opening, setOpening] = useState<string | null>(null)
  const question = useRegionQuestion(openRegionCatalog)

  const [openRegion] = useAction(async (wanted: string) => {
    setCity(null)
    setOpening(wanted)
    try {
      const result = await kestrane.fetchRegionCatalog(wanted)
      if (result.status === 'failed') return toast(result.message, { tone: 'danger' })
      mergeCatalog(result.catalog)
      setRegion(wanted)
      setArea(null)
    } finally {
      setOpening(null)
    }
  }, '暂时拉不到法规目录，请稍后重试')
  function openRegionCatalog(wanted: string) {
    void openRegion(wanted)
  }
  function leaveRegion() {
    setRegion(null)
    setCity(null)
  }
  /** The open province again closes it. */
  function chooseRegion(wanted: string) {
    if (wanted === region) leaveRegion()
    else if (question.isDue) question.ask(wanted)
    else openRegionCatalog(wanted)
  }
  return {
    region,
    city,
    setCity,
    area,
    setArea,
    opening,
    chooseRegion,
    leaveRegion,
    question,
    preferred: question.preferred,
  }
}

/** Asked once, before the first province is opened: where the lawyer has cases decides what stands first. */
function useRegionQuestion(open: (region: string) => void) {
  const preferences = useAnswer('getPreferences')
  const [asked, setAsked] = useState<{ selection: string[]; waiting: string | null } | null>(null)
  const [answer, setAnswer] = useState<{ preferred?: string[] } | null>(null)
  const stored = preferences.value?.preferredRegions
  const preferred = useMemo(
    () => (answer?.preferred ?? stored ?? []).filter((region) => PROVINCES.includes(region)),
    [answer, stored],
  )

  function ask(waiting: string | null) {
    setAsked({ selection: preferred.length > 0 || !waiting ? preferred : [waiting], waiting })
  }
  /** Null passes the question over, for good as well. */
  function answerRegionQuestion(selection: string[] | null) {
    setAsked(null)
    setAnswer((old) => (selection ? { preferred: selection } : (old ?? {})))
    const answered = { regionsAskAnswered: true, ...(selection && { preferredRegions: selection }) }
    // Without it the answer holds for this visit.
    kestrane.setPreferences(answered).catch(console.error)
    if (asked?.waiting) open(asked.waiting)
  }
  const isAnswered = answer !== null || preferences.value?.regionsAskAnswered === true
  return {
    preferred,
    asked,
    isAnswered,
    isDue: preferences.value !== null && !isAnswered,
    ask,
    answerRegionQuestion,
    select: (selection: string[]) => setAsked((old) => old && { ...old, selection }),
  }
}

function mergeCatalog(laws: CatalogLaw[]): void {
  const isNew = new Set(laws.map(({ lawId }) => lawId))
  const { cloudCatalog, setCloudCatalog } = useAppStore.getState()
  setCloudCatalog([...(cloudCatalog ?? []).filter(({ lawId }) => !isNew.has(lawId)), ...laws])
}
