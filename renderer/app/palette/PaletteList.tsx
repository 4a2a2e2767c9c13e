import { ArrowRight, CloudDownload, FileText, Gavel, Library, NotebookPen } from 'lucide-react'
import { type ReactNode, useEffect, useRef } from 'react'
import { ArchivedBadge } from '../../library/ArchivedBadge'
import { HighlightMatch } from '../../ui/HighlightMatch'
import { ITEM_LABELS, type PaletteItem } from './paletteItems'
import styles from './CommandPalette.module.css'

const ICONS: Record<PaletteItem['type'], ReactNode> = {
  article: <FileText />,
  law: <Library />,
  case: <Gavel />,
  note: <NotebookPen />,
  action: <ArrowRight />,
  cloud: <CloudDownload />,
  'region-titles': <CloudDownload />,
}

type PaletteListProps = {
  items: PaletteItem[]
  query: string
  selected: number
  /** The entries belong to an earlier text. */
  isWaiting: boolean
  onSelect: (index: number) => void
  onChoose: (item: PaletteItem) => void
}

export function PaletteList({ items, query, selected, isWaiting, onSelect, onChoose }: PaletteListProps) {
  const list = useRef<HTMLDivElement>(null)
  useEffect(() => {
    list.current?.children[selected]?.scrollIntoView?.({ block: 'nearest' })
  }, [selected])

  if (items.length === 0) return !isWaiting && query.trim() && <p className={styles.empty}>没有找到匹配的内容</p>
  return (
    <div ref={list} id="palette-list" role="listbox" aria-label="结果" aria-busy={isWaiting} className={styles.list}>
      {items.map((item, index) => (
        <button
          key={`${item.id} ${item.title}`}
          type="button"
          role="option"
          id={paletteOptionId(index)}
          aria-selected={index === selected}
          tabIndex={-1}
          className={styles.item}
          onPointerMove={() => onSelect(index)}
          onClick={() => onChoose(item)}
        >
          {ICONS[item.type]}
          <span className={styles.text}>
            <span className={styles.title}>
              <HighlightMatch text={item.title} query={item.looseQuery ?? query} />
            </span>
            {item.snippet && (
              <span className={styles.snippet}>
                <HighlightMatch text={item.snippet} query={item.looseQuery ?? query} />
              </span>
            )}
          </span>
          <span className={styles.label}>
            <ArchivedBadge status={item.status} />
            {item.looseQuery && '近似'}
            {item.type === 'action' || item.type === 'region-titles' ? item.subtitle : ITEM_LABELS[item.type]}
          </span>
        </button>
      ))}
    </div>
  )
}

export function paletteOptionId(index: number): string {
  return `palette-option-${index}`
}
