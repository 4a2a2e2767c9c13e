// What a page and the main process tell each other. Both ends of the stand-in follow this table.

/**
 * The one name by which they reach each other. The page's end takes Chromium's way out from under it before any script
 * of the page runs, and leaves there the way in.
 */
export const PAGE_END = '__kestraneDesktop'

export type KeyPress = { key: string; code: string; control: boolean; alt: boolean; shift: boolean; meta: boolean }

export type ContextMenuPlace = Pick<
  Electron.ContextMenuParams,
  'x' | 'y' | 'isEditable' | 'selectionText' | 'linkURL' | 'srcURL' | 'mediaType'
> & { editFlags: Electron.EditFlags }

/** A window that the page would like to open. */
export type WindowRequest = { url: string; frameName: string; features: string }

/** A menu as a page draws it. `index` is the item's place among all items of its menu. */
export type DrawnItem = { index: number; label: string; isSeparator: boolean; isEnabled: boolean; items: DrawnItem[] }

export type FromPage =
  | { kind: 'invoke'; id: number; channel: string; args: unknown[] }
  | { kind: 'send'; channel: string; args: unknown[] }
  /** Asks for the paths of the files that lie in the page end's `files`. */
  | { kind: 'filePaths'; id: number }
  | { kind: 'key'; press: KeyPress }
  | { kind: 'windowOpen'; request: WindowRequest }
  | { kind: 'focus'; isFocused: boolean }
  | { kind: 'contextMenu'; place: ContextMenuPlace }
  /** The chosen item's place in the menu that is open, from the outermost menu inwards; null when none was chosen. */
  | { kind: 'menuChoice'; path: number[] | null }

export type ToPage =
  | { kind: 'reply'; id: number; result: unknown }
  | { kind: 'failure'; id: number; message: string }
  | { kind: 'event'; channel: string; args: unknown[] }
  | { kind: 'openMenu'; items: DrawnItem[]; x: number; y: number }
  | { kind: 'closeMenu' }
