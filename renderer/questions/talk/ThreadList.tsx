import { Plus, Trash2 } from 'lucide-react'
import { Hint } from '../../ui/arrangement'
import { Button, IconButton } from '../../ui/Button'
import { Entry } from '../../ui/Entry'
import { Pane, PaneDivider } from '../../ui/Panes'
import { useResizableWidth } from '../../ui/useResizableWidth'
import { formatThreadTime, type QaThread } from '../threads'
import styles from './talk.module.css'

type ThreadListProps = {
  threads: readonly QaThread[]
  shownId?: string
  onSelect: (threadId: string) => void
  onNewTalk: () => void
  onDelete: (thread: QaThread) => void
  /** Undefined when these are all. */
  onShowEarlier?: () => void
}

export function ThreadList({ threads, shownId, onSelect, onNewTalk, onDelete, onShowEarlier }: ThreadListProps) {
  const { width, startResize } = useResizableWidth({
    storageKey: 'kestrane-qa-thread-width',
    initial: 240,
    min: 180,
    max: 420,
  })
  return (
    <>
      <Pane
        label="对话"
        kind="rail"
        width={width}
        head={
          <Button isSmall onClick={onNewTalk}>
            <Plus />
            新建对话
          </Button>
        }
      >
        {threads.length === 0 && <Hint>还没有对话</Hint>}
        <ul className={styles.threads}>
          {threads.map((thread) => (
            <Entry
              key={thread.id}
              text={thread.title}
              place={[formatThreadTime(thread.updatedAt), thread.entries.length > 1 && `${thread.entries.length} 问`]
                .filter(Boolean)
                .join(' · ')}
              isCurrent={thread.id === shownId}
              onSelect={() => onSelect(thread.id)}
              actions={<IconButton icon={<Trash2 />} label="删除对话" isSmall onClick={() => onDelete(thread)} />}
            />
          ))}
        </ul>
        {onShowEarlier && (
          <Button variant="quiet" isSmall onClick={onShowEarlier}>
            更早的对话
          </Button>
        )}
      </Pane>
      <PaneDivider label="拖动调整对话栏宽度" onResizeStart={startResize} />
    </>
  )
}
