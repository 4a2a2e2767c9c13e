// Menus: the one of the application, whose shortcuts work in every window, and those that pop up in a page.

import { isPressed } from './accelerators'
import type { BrowserWindow } from './browserWindow'
import type { Names } from './electronTypes'
import { focusedWindow } from './openWindows'
import type { DrawnItem, KeyPress } from './pageMessages'
import { reportEvent, WrongCommand } from './report'
import { findRole } from './roles'

type Template = Electron.MenuItemConstructorOptions
type Popup = { menu: Menu; window: BrowserWindow; onClose: (() => void) | undefined }

/** What the door for tests tells of an item, in Electron's names. Enabled is the rule, so only the exception is told. */
export type ItemDescription =
  { type: 'separator' } | { label: string; accelerator?: string; enabled?: false; submenu?: ItemDescription[] }

let applicationMenu: Menu | null = null
let popup: Popup | null = null

export class MenuItem {
  readonly label: string
  readonly type: string
  readonly role: string | undefined
  readonly accelerator: string | null
  readonly submenu: Menu | undefined
  enabled: boolean
  visible: boolean
  readonly #click: Template['click']

  constructor({ label, role, type, accelerator, submenu, enabled = true, visible = true, click }: Template) {
    this.label = label ?? role ?? ''
    this.role = role
    this.type = type ?? (submenu ? 'submenu' : 'normal')
    this.accelerator = accelerator ?? findRole(role)?.shortcut ?? null
    this.submenu = Array.isArray(submenu) ? Menu.buildFromTemplate(submenu) : (submenu as Menu | undefined)
    this.enabled = enabled
    this.visible = visible
    this.#click = click
  }

  /** As if the user had chosen it in this window. An item with a role does nothing else. */
  choose(window: BrowserWindow | null): void {
    const role = findRole(this.role)
    if (role && window) role.act(window)
    if (this.role) return
    // The item and the window are the stand-in's own, which have fewer members than Electron's.
    const [item, asking] = [this, window ?? undefined] as unknown as [
      Electron.MenuItem,
      Electron.BaseWindow | undefined,
    ]
    this.#click?.(item, asking, {})
  }
}

export class Menu {
  readonly items: MenuItem[] = []

  static buildFromTemplate(template: (Template | MenuItem)[]): Menu {
    const menu = new Menu()
    for (const item of template) menu.append(item instanceof MenuItem ? item : new MenuItem(item))
    return menu
  }

  static setApplicationMenu(menu: Menu | null): void {
    applicationMenu = menu
  }

  static getApplicationMenu(): Menu | null {
    return applicationMenu
  }

  append(item: MenuItem): void {
    this.items.push(item)
  }

  /** Opens where the user last clicked, unless a place is given. */
  popup({
    window,
    x,
    y,
    callback,
  }: {
    window?: BrowserWindow
    x?: number
    y?: number
    callback?: () => void
  } = {}): void {
    const owner = window ?? focusedWindow()
    if (!owner) return
    popup = { menu: this, window: owner, onClose: callback }
    const place = owner.webContents.menuPlace
    owner.webContents.tell({ kind: 'openMenu', items: drawItems(this), x: x ?? place.x, y: y ?? place.y })
    reportEvent('popup', { window: owner.id, menu: describeMenu(this) })
  }
}

Menu satisfies Names<typeof Electron.Menu, 'buildFromTemplate' | 'setApplicationMenu' | 'getApplicationMenu'>
Menu satisfies new () => Names<Electron.Menu, 'items' | 'append' | 'popup'>

export function pressShortcut(press: KeyPress, window: BrowserWindow): void {
  const item = allItems(applicationMenu).find(({ accelerator, enabled, role }) => {
    return enabled && accelerator && !findRole(role)?.isPageShortcut && isPressed(accelerator, press)
  })
  item?.choose(window)
}

/** The user's choice in the menu that the page has drawn; null when the menu was left. */
export function chooseFromPopup(path: number[] | null, window: BrowserWindow): void {
  if (popup?.window !== window) return
  const [first, ...deeper] = path ?? []
  let item = first === undefined ? undefined : popup.menu.items[first]
  for (const index of deeper) item = item?.submenu?.items[index]
  closePopup(popup)
  item?.choose(window)
}

/** Looks in the open popup first, then in the application menu. Throws when there is no such item to choose. */
export function chooseByLabels(labels: string[]): void {
  const inPopup = findByLabels(popup?.menu ?? null, labels)
  const item = inPopup ?? findByLabels(applicationMenu, labels)
  if (!item) throw new WrongCommand(`No such menu item: ${labels.join(' › ')}`)
  if (!item.enabled) throw new WrongCommand(`The menu item is disabled: ${labels.join(' › ')}`)
  const window = inPopup && popup ? popup.window : focusedWindow()
  if (popup) closePopup(popup)
  item.choose(window)
}

export function describeMenu(menu: Menu | null): ItemDescription[] {
  return visibleItems(menu).map(({ label, type, accelerator, enabled, submenu }) => {
    if (type === 'separator') return { type }
    return {
      label,
      ...(accelerator && { accelerator }),
      ...(!enabled && { enabled }),
      ...(submenu && { submenu: describeMenu(submenu) }),
    }
  })
}

function closePopup({ window, onClose }: Popup): void {
  popup = null
  window.webContents.tell({ kind: 'closeMenu' })
  onClose?.()
}

function findByLabels(menu: Menu | null, labels: string[]): MenuItem | undefined {
  const [label, ...deeper] = labels
  const item = visibleItems(menu).find((item) => item.label === label)
  return deeper.length ? findByLabels(item?.submenu ?? null, deeper) : item
}

function drawItems(menu: Menu): DrawnItem[] {
  return visibleItems(menu).map((item) => ({
    index: menu.items.indexOf(item),
    label: item.label,
    isSeparator: item.type === 'separator',
    isEnabled: item.enabled,
    items: item.submenu ? drawItems(item.submenu) : [],
  }))
}

function visibleItems(menu: Menu | null): MenuItem[] {
  return menu?.items.filter(({ visible }) => visible) ?? []
}

function allItems(menu: Menu | null): MenuItem[] {
  return visibleItems(menu).flatMap((item) => [item, ...allItems(item.submenu ?? null)])
}
