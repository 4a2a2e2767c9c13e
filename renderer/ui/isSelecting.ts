/** Holds when a press has selected words: then it opens nothing. */
export function isSelecting(): boolean {
  return getSelection()?.isCollapsed === false
}
