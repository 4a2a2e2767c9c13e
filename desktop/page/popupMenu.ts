// Draws an open menu into the page, since Chromium has none that a program could fill.

import type { DrawnItem } from '../pageMessages'
import { listen, send } from './mainProcess'

/**
 * Shows one menu at a time and sends back what the user picks. An `openMenu` message becomes
 * nested lists in a shadow root, where an entry that can be chosen keeps its path of indexes. A
 * click on it, a press outside, Escape or the window's blur lead to `choose`, which removes the
 * menu and sends the path or null. A `closeMenu` message removes it without an answer.
 */
const STYLE = `
  :host { all: initial; position: fixed; inset: 0 auto auto 0; z-index: 2147483647; color-scheme: light dark;
    font: 13px system-ui, sans-serif; }
  ul { position: fixed; margin: 0; padding: 4px; min-width: 160px; list-style: none; border-radius: 8px;
    color: CanvasText; background: Canvas; box-shadow: 0 0 0 1px #8884, 0 8px 24px #0004; }
  ul ul { position: absolute; left: 100%; top: -4px; display: none; }
  li { position: relative; padding: 5px 12px; border-radius: 5px; white-space: nowrap; cursor: default; }
  li:hover:not([aria-disabled]) { background: Highlight; color: HighlightText; }
  li:hover > ul { display: block; }
  li[aria-disabled] { opacity: 0.45; }
  hr { margin: 4px 8px; border: 0; border-top: 1px solid #8886; }`

let openMenu: HTMLElement | null = null

export function drawMenus(): void {
  listen((message) => {
    if (message.kind === 'closeMenu') close()
    if (message.kind === 'openMenu') open(message.items, message.x, message.y)
  })
  // A click elsewhere closes the menu and still does what it does there.
  addEventListener(
    'pointerdown',
    (event) => !event.composedPath().includes(openMenu as EventTarget) && choose(null),
    true,
  )
  addEventListener('keydown', (event) => event.key === 'Escape' && choose(null), true)
  addEventListener('blur', () => choose(null))
}

function open(items: DrawnItem[], x: number, y: number): void {
  close()
  openMenu = document.createElement('desktop-menu')
  const root = openMenu.attachShadow({ mode: 'open' })
  const style = document.createElement('style')
  style.textContent = STYLE
  const list = drawItems(items, [])
  root.append(style, list)
  document.documentElement.append(openMenu)
  // Measured only now, since a list outside the document has no width. At x 950 in a window 1000
  // wide, a list of 200 moves to 800; one wider than the window starts at 0.
  list.style.left = `${Math.max(0, Math.min(x, innerWidth - list.offsetWidth))}px`
  list.style.top = `${Math.max(0, Math.min(y, innerHeight - list.offsetHeight))}px`
}

function drawItems(items: DrawnItem[], parents: number[]): HTMLElement {
  const list = document.createElement('ul')
  list.role = 'menu'
  for (const item of items) list.append(item.isSeparator ? document.createElement('hr') : drawItem(item, parents))
  return list
}

function drawItem(item: DrawnItem, parents: number[]): HTMLElement {
  // The index counts hidden items too, because `chooseFromPopup` looks it up in the unfiltered
  // `items`: with the first of three hidden, the second drawn entry has index 2.
  const path = [...parents, item.index]
  const entry = document.createElement('li')
  entry.role = 'menuitem'
  entry.append(item.label)
  if (!item.isEnabled) entry.ariaDisabled = 'true'
  else if (item.items.length) entry.append(drawItems(item.items, path))
  else entry.addEventListener('click', () => choose(path))
  // The field that the menu acts on keeps the focus and its selection.
  entry.addEventListener('mousedown', (event) => event.preventDefault())
  return entry
}

function choose(path: number[] | null): void {
  // Presses, Escape and blur come here even with no menu open, and must then send nothing.
  if (!openMenu) return
  close()
  send({ kind: 'menuChoice', path })
}

function close(): void {
  openMenu?.remove()
  openMenu = null
}
