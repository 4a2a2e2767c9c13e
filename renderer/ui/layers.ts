// Who gets a key. Dialogs, popovers, menus, the palette and side panels lie in one stack while they are open: Escape
// reaches the topmost one alone, Tab stays inside what floats, and the keys of a page rest while a dialog is open.

import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react'
import { focusPlace } from './keptFocus'

/**
 * - `panel`: stands beside the page, below all that floats.
 * - `popover`: a popover or the palette. Page-wide keys go on working.
 * - `menu`: a popover that no key closes, so Tab also leads back to the button that opened it.
 * - `dialog`: page-wide keys rest.
 * - `question`: a dialog that must be answered first. It gets Escape before any field.
 */
export type LayerKind = 'panel' | 'popover' | 'menu' | 'dialog' | 'question'

type Layer = {
  kind: LayerKind
  /** Later ones lie above. A lock takes all away, and afterwards they come back in any order. */
  place: number
  box: RefObject<HTMLElement | null>
  /** What had the focus before. */
  opener: Element | null
  onEscape: () => void
}

/** The topmost comes last. */
const layers: Layer[] = []
let lastPlace = 0

/**
 * Makes the component that draws `box` a layer while it is mounted and `isOpen`. A field inside that has its own use for
 * Escape stops the event. When the layer goes, the focus returns to where it was.
 */
export function useLayer(
  kind: LayerKind,
  box: RefObject<HTMLElement | null>,
  onEscape: () => void,
  { isOpen = true } = {},
): void {
  const handleEscape = useEffectEvent(onEscape)
  // Read while drawing: once the box stands, a field in it may have taken the focus.
  const [{ opener, place }] = useState(() => ({ opener: document.activeElement, place: ++lastPlace }))

  useLayoutEffect(() => {
    if (!isOpen) return
    const layer: Layer = { kind, place, box, opener, onEscape: () => handleEscape() }
    addLayer(layer)
    return () => {
      layers.splice(layers.indexOf(layer), 1)
      returnFocus(layer)
    }
  }, [kind, place, box, opener, isOpen])
}

/** Keys that work anywhere on a page, except behind a dialog. What is typed into a text field stays there. */
export function usePageKeys(onKey: (event: KeyboardEvent) => void): void {
  const handleKey = useEffectEvent(onKey)
  useEffect(() => {
    function handle(event: KeyboardEvent) {
      if (!isDialogOpen() && !isTyping(event)) handleKey(event)
    }
    window.addEventListener('keydown', handle)
    return () => window.removeEventListener('keydown', handle)
  }, [])
}

/** Whether it lies in a dialog, menu or popover, which has its own use for keys. */
export function isInFloatingLayer(element: Element): boolean {
  return layers.some(({ kind, box }) => kind !== 'panel' && box.current?.contains(element))
}

export function isDialogOpen(): boolean {
  return layers.some((layer) => layer.kind === 'dialog' || layer.kind === 'question')
}

function addLayer(layer: Layer) {
  const isFloating = ({ kind }: Layer) => Number(kind !== 'panel')
  layers.push(layer)
  layers.sort((one, other) => isFloating(one) - isFloating(other) || one.place - other.place)
}

/** Leaves the focus alone when the user has meanwhile put it elsewhere. */
function returnFocus({ box, opener }: Layer) {
  const focused = document.activeElement
  const isLost = focused === null || focused === document.body || box.current?.contains(focused)
  // What a button has begun may have taken its place meanwhile.
  const place = opener?.isConnected === false ? document.querySelector('main') : opener
  if (!isLost || !(place instanceof HTMLElement) || place === document.body) return
  // A page or a row has the focus only as long as nothing else gets it.
  if (place.tabIndex < 0) focusPlace(place)
  else place.focus({ preventScroll: true })
}

/** Enter, Delete and arrows edit a text as letters do. Only shortcuts with the main modifier mean the page. */
function isTyping(event: KeyboardEvent): boolean {
  const isShortcut = (event.ctrlKey || event.metaKey) && !event.altKey && event.key.length === 1
  const field = 'input, textarea, select, [contenteditable]:not([contenteditable="false"])'
  return isInList(event) || (!isShortcut && event.target instanceof Element && event.target.closest(field) !== null)
}

/** The open list of a select has its own use for Escape, Tab and letters. */
function isInList(event: KeyboardEvent): boolean {
  return event.target instanceof HTMLOptionElement
}

window.addEventListener('keydown', leaveToInputMethod, true)
window.addEventListener('keydown', (event) => layers.at(-1)?.kind === 'question' && handleLayerKey(event), true)
window.addEventListener('keydown', (event) => layers.at(-1)?.kind !== 'question' && handleLayerKey(event))

/** Chinese is typed with Enter, Escape and arrows: while an input method composes, only the text itself gets them. */
function leaveToInputMethod(event: KeyboardEvent) {
  if (!isComposing(event)) return
  // It ends the composition alone: a search field would empty itself too.
  if (event.key === 'Escape') event.preventDefault()
  // As the last listener on the text's own element it runs after an editor's, and before all others on the page.
  event.target?.addEventListener('keydown', (composing) => composing.stopPropagation(), { once: true })
}

/** Some input methods report the key that ends a composition by the code 229 alone. */
function isComposing(event: KeyboardEvent): boolean {
  return event.isComposing || event.keyCode === 229
}

function handleLayerKey(event: KeyboardEvent) {
  const layer = layers.at(-1)
  if (!layer || isInList(event) || isComposing(event)) return
  if (event.key === 'Escape') {
    event.stopImmediatePropagation()
    // A key that is held down closes one layer, not all.
    if (!event.repeat) layer.onEscape()
  }
  if (event.key === 'Tab' && layer.kind !== 'panel') keepTabInside(event, layer)
}

function keepTabInside(event: KeyboardEvent, { kind, box, opener }: Layer) {
  const stops = [...(box.current?.querySelectorAll<HTMLElement>(TAB_STOPS) ?? [])].filter(isTabStop)
  const focused = document.activeElement
  const isInside = focused !== null && box.current?.contains(focused) === true
  const side = event.shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING
  // The browser knows further stops: a text that scrolls, for example.
  if (isInside && stops.some((stop) => focused.compareDocumentPosition(stop) & side)) return
  event.preventDefault()
  // A menu's button is one more stop: from the last item back to it, and from there into the menu.
  const isButtonNext = kind === 'menu' && isInside && opener instanceof HTMLElement
  const next = isButtonNext ? opener : stops.at(event.shiftKey ? -1 : 0)
  next?.focus()
}

/** Where Shift+Tab leads from there, if that lies in the box. */
export function findStopBefore(element: Element, box: Element): HTMLElement | undefined {
  const stops = [...box.querySelectorAll<HTMLElement>(TAB_STOPS)]
  return stops.findLast(
    (stop) => stop.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_FOLLOWING && isTabStop(stop),
  )
}

const TAB_STOPS = 'a[href], button, input, select, textarea, summary, [tabindex], [contenteditable="true"]'

function isTabStop(element: HTMLElement): boolean {
  // A page without layout, as in tests, can't tell what is hidden.
  const isHidden = element.checkVisibility?.() === false
  return element.tabIndex >= 0 && !element.matches(':disabled') && !isHidden
}
