// What a model makes of the articles and notes of a case folder. It goes on, and stays, while the user looks at an article.

import { create } from 'zustand'
import {
  buildFolderSummaryMessages,
  isMaterial,
  renderFolderMaterials,
  SUMMARY_TAG,
} from '../../../shared/folders/folderPrompts'
import type { FolderDetail } from '../../../shared/folders/folders'
import { addNotice, collectAnswer, type RunningAnswer, tellAnswerFault } from '../../ai/collectAnswer'
import { today } from '../../ui/localTime'
import { toast } from '../../ui/toast'

type Summary = { text: string; isRunning: boolean }
const NONE: Summary = { text: '', isRunning: false }

const useSummaries = create<Record<string, Summary | undefined>>(() => ({}))
const running = new Map<string, RunningAnswer>()

export function useFolderSummary(folderId: string): Summary {
  return useSummaries((summaries) => summaries[folderId]) ?? NONE
}

export function summarizeFolder(detail: FolderDetail): void {
  const { id } = detail.folder
  if (running.has(id)) return
  if (detail.articles.length + detail.notes.filter(isMaterial).length === 0) {
    toast('案件夹里还没有可归纳的法条或笔记，先添加再归纳', { tone: 'danger' })
    return
  }
  const show = (text: string, isRunning: boolean) => useSummaries.setState({ [id]: { text, isRunning } })
  const isFresh = Boolean(useSummaries.getState()[id]?.text)
  show('', true)
  running.set(
    id,
    collectAnswer({
      messages: buildFolderSummaryMessages(detail),
      feature: '案件夹归纳',
      isFresh,
      onText: (text) => show(text, true),
      onEnd(text, end) {
        running.delete(id)
        show(addNotice(text, end, renderFolderMaterials(detail).leftOut), false)
        tellAnswerFault(text, end)
      },
    }),
  )
}

/** What has arrived stays. */
export function stopFolderSummary(folderId: string): void {
  running.get(folderId)?.stop()
}

/** As a note of the folder, with its articles. */
export async function saveFolderSummaryAsNote({ folder, articles }: FolderDetail): Promise<void> {
  const text = useSummaries.getState()[folder.id]?.text.trim()
  if (!text) return
  const note = await kestrane.createNote({
    title: `[案件归纳] ${folder.name}`,
    content: `> AI 归纳于 ${today()}，仅供参考，请以律师专业判断为准。\n\n${text}`,
    tags: [SUMMARY_TAG],
    articleIds: articles.map(({ id }) => id),
  })
  await kestrane.addFolderItem(folder.id, 'note', note.id)
  useSummaries.setState({ [folder.id]: undefined })
}
