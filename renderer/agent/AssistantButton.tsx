import { Sparkles } from 'lucide-react'
import { useAppStore } from '../base/store'
import { IconButton } from '../ui/Button'
import { shortcutLabel } from '../ui/platform'
import { useAssistantRun } from './assistantRun'
import styles from './parts/panel.module.css'

/** Opens the panel and closes it. A question behind a closed panel shows on it. */
export function AssistantButton() {
  const isOpen = useAppStore((state) => state.assistant.isOpen)
  const toggleAssistant = useAppStore((state) => state.toggleAssistant)
  const isAsking = useAssistantRun((run) => run.approval !== null) && !isOpen
  return (
    <IconButton
      icon={<Sparkles />}
      label={isAsking ? '办案助手：等你确认' : '办案助手'}
      title={isAsking ? '助手在等你确认' : `交给办案助手 (${shortcutLabel('J')})`}
      isActive={isOpen}
      className={isAsking ? styles.asking : undefined}
      onClick={toggleAssistant}
    />
  )
}
