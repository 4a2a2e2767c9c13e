import { diffChars } from '../../shared/base/diffChars'

/** For a text that another window has changed, before it is drawn: that would move the cursor of the field to its end, and the
 *  next word with it. `from` is what stands there. */
export function keepCursor(from: string, to: string): void {
  const field = document.activeElement
  const isText = field instanceof HTMLTextAreaElement || (field instanceof HTMLInputElement && field.type === 'text')
  if (!isText || field.value !== from || from === to) return
  const { selectionStart, selectionEnd } = field
  const move = (place: number | null) => place && movePlace(from, to, place)
  field.value = to
  field.setSelectionRange(move(selectionStart), move(selectionEnd))
}

/** Behind the same letter as before. */
function movePlace(from: string, to: string, place: number): number {
  let [passed, moved] = [0, 0]
  for (const { type, text } of diffChars(from, to)) {
    if (passed === place) break
    const length = type === 'add' ? 0 : Math.min(text.length, place - passed)
    passed += length
    moved += type === 'add' ? text.length : type === 'same' ? length : 0
  }
  return moved
}
