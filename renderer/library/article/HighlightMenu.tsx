import { Trash2 } from 'lucide-react'
import { Button } from '../../ui/Button'
import { Popover } from '../../ui/Popover'

export type PressedHighlight = { id: string; x: number; y: number }
type HighlightMenuProps = { pressed: PressedHighlight; onClose: () => void; onDelete: () => void }

const WIDTH = 128
const HALF_A_LINE = 12

/** Beside the line of the highlight that was pressed. */
export function HighlightMenu({ pressed: { x, y }, onClose, onDelete }: HighlightMenuProps) {
  const line = new DOMRect(x, y - HALF_A_LINE, 0, 2 * HALF_A_LINE)
  return (
    <Popover anchor={line} width={WIDTH} align="start" label="高亮" onClose={onClose}>
      <Button variant="quiet" onClick={onDelete}>
        <Trash2 />
        删除高亮
      </Button>
    </Popover>
  )
}
