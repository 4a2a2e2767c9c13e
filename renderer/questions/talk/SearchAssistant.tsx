import { AskAssistantCard } from '../../ai/AskAssistantCard'

/** For a question that takes more than one answer. */
export function SearchAssistant() {
  return <AskAssistantCard bot="search-bot" hint="要它自己去查法条与类案、再把几条整理成笔记。" />
}
