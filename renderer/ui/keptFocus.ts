// Where the focus goes when what had it is taken away: to what has come into its place, the next row for example, and on
// another page to the page itself. Else the keyboard would start at the top of the window, and a screen reader fall silent.

/** What had the focus last. */
let focused: Element | null = null

/** Called once, for the whole window. Returns its undo. */
export function keepFocus(): () => void {
  window.addEventListener('focusin', rememberFocus)
  // A press beside everything takes the focus away too, and then nothing is to have it.
  window.addEventListener('pointerup', rememberFocus)
  const observer = new MutationObserver((changes) => {
    const place = isFocusLost() && findPlace(changes)
    if (place) focusPlace(place)
  })
  observer.observe(document.body, { childList: true, subtree: true })
  return () => {
    window.removeEventListener('focusin', rememberFocus)
    window.removeEventListener('pointerup', rememberFocus)
    observer.disconnect()
    focused = null
  }
}

/** Called by a page that has its title: whoever came by a link of the last one is on it now. */
export function focusNewPage(): void {
  const page = document.querySelector('main')
  if (page && isFocusLost()) focusPlace(page)
}

function rememberFocus() {
  focused = document.activeElement
}

function isFocusLost(): boolean {
  return focused?.isConnected === false && document.activeElement === document.body
}

/** Null where the whole page or a floating box has gone: the next page and `useLayer` know better. */
function findPlace(changes: MutationRecord[]): HTMLElement | null {
  let gone: Node | null = focused
  for (const { target, removedNodes, previousSibling, nextSibling } of changes) {
    if (![...removedNodes].some((node) => node.contains(gone))) continue
    gone = target
    if (!target.isConnected) continue
    if (!(target instanceof HTMLElement) || target.matches('main, body')) return null
    // A notice, or what stood beside the page, such as the assistant, leaves it to the page.
    if (target.matches('[role="status"]') || target.querySelector('main')) return document.querySelector('main')
    const isBeside = (change: MutationRecord) => change.target === target && change.nextSibling === nextSibling
    const replacement = changes.filter(isBeside).flatMap(({ addedNodes }) => [...addedNodes])
    return [...replacement, nextSibling, previousSibling].find(isShown) ?? target
  }
  return null
}

function isShown(node: Node | null): node is HTMLElement {
  return node instanceof HTMLElement && node.isConnected && node.checkVisibility?.() !== false
}

/** The thing as a whole, not its first button: a key that is still held down must not press that. */
export function focusPlace(place: HTMLElement) {
  if (!place.hasAttribute('tabindex')) {
    place.tabIndex = -1
    place.dataset.keepsFocus = ''
    place.addEventListener('blur', () => clearPlace(place), { once: true })
  }
  place.focus({ preventScroll: true })
}

function clearPlace(place: HTMLElement) {
  place.removeAttribute('tabindex')
  delete place.dataset.keepsFocus
}
