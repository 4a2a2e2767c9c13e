// What the user does in the page and the desktop must hear of: shortcuts, right clicks, and which window has the focus.

import type { ContextMenuPlace } from '../pageMessages'
import { send } from './mainProcess'

/** With Control or Command these act on Chromium's own window, which Electron's pages don't have. */
const BROWSER_KEYS = new Set([...'defghjklnoprstuw0123456789+-=', 'tab', 'f4'])

export function watchInput(): void {
  afterPage('keydown', reportKey)
  afterPage('contextmenu', reportContextMenu)
  addEventListener('focus', (event) => event.target === window && send({ kind: 'focus', isFocused: true }), true)
  addEventListener('blur', (event) => event.target === window && send({ kind: 'focus', isFocused: false }), true)
}

/** Runs behind the page's own listeners, so that the page may keep the event for itself. */
function afterPage<Type extends 'keydown' | 'contextmenu'>(
  type: Type,
  then: (event: WindowEventMap[Type]) => void,
): void {
  const finished = new WeakSet<Event>()
  const finish = (event: WindowEventMap[Type]) => {
    if (finished.has(event)) return
    finished.add(event)
    if (!event.defaultPrevented) then(event)
  }
  const watch = (event: WindowEventMap[Type]) => {
    // Listed anew, it comes behind all that the page has listed since. An event that the page stops comes later.
    removeEventListener(type, finish)
    addEventListener(type, finish)
    setTimeout(finish, 0, event)
  }
  addEventListener(type, watch, true)
}

function reportKey(event: KeyboardEvent): void {
  const { key, code, ctrlKey: control, altKey: alt, shiftKey: shift, metaKey: meta } = event
  const isShortcut = control || alt || meta || /^F\d+$/.test(key)
  if (!isShortcut || event.isComposing) return
  if ((control || meta) && !alt && BROWSER_KEYS.has(key.toLowerCase())) event.preventDefault()
  send({ kind: 'key', press: { key, code, control, alt, shift, meta } })
}

function reportContextMenu(event: MouseEvent): void {
  event.preventDefault()
  send({ kind: 'contextMenu', place: describePlace(event) })
}

function describePlace({ target, clientX, clientY }: MouseEvent): ContextMenuPlace {
  const element = target instanceof Element ? target : document.documentElement
  const field = element.closest<HTMLInputElement | HTMLTextAreaElement>('input, textarea')
  const isEditable = field ? !field.readOnly && !field.disabled : (element as HTMLElement).isContentEditable === true
  const selectionText = field ? selectedIn(field) : String(getSelection() ?? '')
  const image = element.closest('img')
  const canChange = isEditable && selectionText !== ''
  return {
    x: clientX,
    y: clientY,
    isEditable,
    selectionText,
    linkURL: element.closest('a')?.href ?? '',
    srcURL: image?.src ?? '',
    mediaType: image ? 'image' : 'none',
    editFlags: {
      canUndo: isEditable,
      canRedo: isEditable,
      canCut: canChange,
      canCopy: selectionText !== '',
      canPaste: isEditable,
      canDelete: canChange,
      canSelectAll: true,
      canEditRichly: isEditable && !field,
    },
  }
}

/** Empty for a password, which can't be copied, and for fields without a text. */
function selectedIn(field: HTMLInputElement | HTMLTextAreaElement): string {
  if (field.type === 'password' || field.selectionStart === null) return ''
  return field.value.slice(field.selectionStart, field.selectionEnd ?? undefined)
}
