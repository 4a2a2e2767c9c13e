import { Trash2 } from 'lucide-react'
import { Button } from '../../ui/Button'
import { FloatingBox } from '../../ui/Popover'

export type PressedHighlight = { id: string; x: number; y: number }
type HighlightMenuProps = { pressed: PressedHighlight; onClose: () => void; onDelete: () => void }

const GAP = 12

/** Below the highlight that was pressed. */
export function HighlightMenu({ pressed, onClose, onDelete }: HighlightMenuProps) {
  return (
    <FloatingBox kind="popover" label="高亮" onClose={onClose} style={{ left: pressed.x, top: pressed.y + GAP }}>
      <Button variant="quiet" onClick={onDelete}>
        <Trash2 />
        删除高亮
      </Button>
    </FloatingBox>
  )
}
