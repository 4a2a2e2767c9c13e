import { EmptyState } from '../../ui/EmptyState'
import { Row } from '../../ui/Rows'
import { ListPanel } from './ListPanel'

type TagRowsProps = { tags: [tag: string, count: number][]; onChoose: (tag: string) => void }

export function TagRows({ tags, onChoose }: TagRowsProps) {
  if (tags.length === 0) return <EmptyState title="还没有标签。写笔记时在标签框用逗号分隔即可添加。" />
  return (
    <ListPanel>
      {tags.map(([tag, count]) => (
        <Row key={tag} name={`#${tag}`} facts={`${count}`} onSelect={() => onChoose(tag)} />
      ))}
    </ListPanel>
  )
}
