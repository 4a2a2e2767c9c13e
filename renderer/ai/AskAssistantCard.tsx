// A way from a page to the assistant, which gets to see what the page is about.

import { MessageCircleQuestion } from 'lucide-react'
import { useAppStore } from '../app/store'
import { ActionCard } from '../ui/ActionCard'

/** The assistant's roles. */
export const BOT_LABELS = {
  assistant: '办案助手',
  'review-bot': '审查助手',
  'draft-bot': '文书助手',
  'folder-bot': '案件助手',
  'search-bot': '检索助手',
} as const

type AskAssistantCardProps = {
  bot: keyof typeof BOT_LABELS
  /** What to ask it here. */
  hint: string
  folderId?: string | null
  /** Material of the page. */
  sourceContext?: unknown
}

export function AskAssistantCard({ bot, hint, folderId = null, sourceContext }: AskAssistantCardProps) {
  const openAssistant = useAppStore((state) => state.openAssistant)
  return (
    <ActionCard
      icon={<MessageCircleQuestion />}
      title={BOT_LABELS[bot]}
      hint={hint}
      onSelect={() => openAssistant(bot, folderId, sourceContext)}
    />
  )
}
