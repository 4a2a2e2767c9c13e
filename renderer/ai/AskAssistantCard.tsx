// A way from a page to the assistant, which gets to see what the page is about.

import { Sparkles } from 'lucide-react'
import { useEffect } from 'react'
import type { AgentBotId } from '../../shared/agent/runs'
import { useAppStore } from '../base/store'
import { ActionCard } from '../ui/ActionCard'

/** The assistant's roles. */
export const BOT_LABELS: Record<AgentBotId, string> = {
  assistant: '办案助手',
  'review-bot': '审查助手',
  'draft-bot': '文书助手',
  'folder-bot': '案件助手',
  'search-bot': '检索助手',
}

type AskAssistantCardProps = {
  bot: AgentBotId
  /** What to ask it here. */
  hint: string
  folderId?: string | null
  /** Material of the page. */
  sourceContext?: string
}

export function AskAssistantCard({ bot, hint, folderId = null, sourceContext }: AskAssistantCardProps) {
  const { openAssistant, refreshAssistantMaterial } = useAppStore.getState()
  // An open panel must not answer on a contract that is no longer on the desk, nor on another case than the page.
  useEffect(
    () => refreshAssistantMaterial(bot, folderId, sourceContext),
    [bot, folderId, sourceContext, refreshAssistantMaterial],
  )
  return (
    <ActionCard
      icon={<Sparkles />}
      title={BOT_LABELS[bot]}
      hint={hint}
      onSelect={() => openAssistant(bot, folderId, sourceContext)}
    />
  )
}
