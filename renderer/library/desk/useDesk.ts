// The desk and what is done with its laws. An own change is put into the list, so that the 3,000 others aren't read again.

import { useState } from 'react'
import { isCurrentLawStatus } from '../../../shared/library/lawStatus'
import type { Law } from '../../../shared/library/laws'
import type { PracticeArea } from '../../../shared/library/practiceAreas'
import { useAnswer } from '../../base/useAnswer'
import { toast, toastUndo } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { useStableActions } from '../../ui/useStableActions'

export type LawActions = {
  onTogglePin: (law: Law) => void
  onEdit: (law: Law) => void
  onMoveToTrash: (law: Law) => void
}

export type Desk = ReturnType<typeof useDesk>

export function useDesk() {
  const laws = useAnswer('listLaws')
  const summary = useAnswer('deskSummary')
  const archived = useAnswer('archivedDeskLaws')
  const [edited, setEdited] = useState<Law | null>(null)

  function reloadDesk() {
    for (const answer of [laws, summary, archived]) answer.reload()
  }
  function change(changed: Law) {
    laws.replace((old) => old.map((law) => (law.id === changed.id ? changed : law)))
    summary.reload()
    archived.reload()
  }
  const [togglePin] = useAction(async (law: Law) => {
    const isFavorite = await kestrane.toggleLawFavorite(law.id)
    change({ ...law, isFavorite })
    toast(isFavorite ? `已置顶《${law.title}》` : `已取消置顶《${law.title}》`)
  }, '置顶没有改变，请再试一次')

  const [moveToTrash] = useAction(async (law: Law) => {
    await kestrane.deleteLaw(law.id)
    laws.replace((old) => old.filter(({ id }) => id !== law.id))
    summary.reload()
    archived.reload()
    toastUndo(`已将《${law.title}》移入回收站`, async () => {
      await kestrane.restoreLaw(law.id)
      reloadDesk()
    })
  }, '没有移入回收站，请再试一次')

  const [pinPracticeAreaLaws] = useAction(async (area: PracticeArea) => {
    // Pinning toggles: what another window has pinned meanwhile would be unpinned.
    // An older text of a law may bear the same title.
    const current = (await kestrane.listLaws()).filter(({ status }) => isCurrentLawStatus(status))
    const stored = new Map(current.map((law) => [law.title, law]))
    const core = area.coreTitles.map((title) => stored.get(title))
    let pinnedCount = 0
    for (const law of core) {
      if (law && !law.isFavorite && (await kestrane.toggleLawFavorite(law.id))) pinnedCount += 1
    }
    reloadDesk()
    const missingCount = core.filter((law) => !law).length
    const message = pinnedCount > 0 ? `已置顶 ${pinnedCount} 部${area.name}常用法规` : '这些法规已经置顶了'
    if (missingCount === 0) return toast(message, { tone: 'success' })
    const way = '可到法规全集按方向上架'
    if (missingCount === core.length) return toast(`${area.name}常用法规都不在案头，${way}`, { tone: 'danger' })
    toast(`${message}；还有 ${missingCount} 部不在案头，${way}`, { tone: 'danger' })
  }, '置顶没有完成，请再试一次')

  const actions: LawActions = useStableActions({
    onTogglePin: (law) => void togglePin(law),
    onEdit: setEdited,
    onMoveToTrash: (law) => void moveToTrash(law),
  } satisfies LawActions)
  return {
    laws: laws.value,
    summary: summary.value,
    archived: archived.value ?? [],
    edited,
    setEdited,
    change,
    reloadDesk,
    pinPracticeAreaLaws,
    actions,
  }
}
