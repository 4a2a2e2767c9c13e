// The desktop around the pages: windows, menus, dialogs, and what the system tells the program.

import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { makeTemporaryFolder, until } from './program'
import { inMain, openTestWindow, startTestProgram, test } from './testProgram'

test('windows stand where the program and the user put them', async ({ program }) => {
  const { id: first, page } = await openTestWindow(program)
  await inMain(page, ({ BrowserWindow, event: { sender } }) => {
    // The listeners hang on the first window only, so what is done to the second leaves no line.
    // The cast picks one overload of `on` for all the names.
    for (const event of ['move', 'resize', 'minimize', 'restore', 'maximize', 'unmaximize', 'leave-full-screen']) {
      BrowserWindow.fromWebContents(sender)?.on(event as 'move', () => console.log(`window: ${event}`))
    }
  })
  const place = { x: 100, y: 50, width: 900, height: 700, minWidth: 720 }
  const { id: second, page: secondPage } = await openTestWindow(program, place)
  // The page gets the full size that was asked for, so no frame or menu bar is taken off it.
  expect(await secondPage.evaluate('[innerWidth, innerHeight]')).toEqual([900, 700])

  // Without a window named, a command goes to the focused one, here the second. What `bounds`
  // leaves out stays as it was: y remains 50 and the height 700, while the width of 500 is raised
  // to the minimum of 720.
  program.control({ do: 'move', bounds: { x: 10, width: 500 } })
  program.control({ do: 'minimize', window: first })
  // Focusing a minimized window also restores it, which explains 'restore' in the list below. The
  // next command names no window and so maximizes this one.
  program.control({ do: 'focus', window: first })
  program.control({ do: 'maximize' })
  // Ids grow with each window, so this leaves out the ones that were open before the test.
  const windows = (await program.state()).windows.filter(({ id }) => id >= first)
  expect(windows.map(({ id, bounds, focused, maximized }) => ({ id, bounds, focused, maximized }))).toEqual([
    { id: first, bounds: { x: 0, y: 0, width: 1920, height: 1080 }, focused: true, maximized: true },
    { id: second, bounds: { x: 10, y: 50, width: 720, height: 700 }, focused: false, maximized: false },
  ])
  // The page learns its new width later than the program does, so it is polled.
  await until('the narrower page', () => secondPage.evaluate('innerWidth === 720'))

  await inMain(page, ({ BrowserWindow, event }) => {
    const window = BrowserWindow.fromWebContents(event.sender)
    // The window is already maximized. Leaving the full screen has to bring it back to that state,
    // or `unmaximize` would have nothing to undo and tell.
    window?.setFullScreen(true)
    window?.setFullScreen(false)
    window?.unmaximize()
  })
  await until('the last change', () => program.output.includes('window: unmaximize'))
  const changes = program.output.filter((line) => line.startsWith('window: '))
  // No 'move' or 'resize' appears although both are listened for: being maximized, minimized or
  // restored is told by its own event alone.
  expect(changes.join()).toBe(
    'window: minimize,window: restore,window: maximize,window: leave-full-screen,window: unmaximize',
  )
})

test('the focus goes to the window below when one closes', async ({ program, page }) => {
  await inMain(page, ({ app }) => {
    app.on('browser-window-focus', (_event, window) => console.log(`focus: ${window.id}`))
  })
  // The pairs are opened one after the other, so the order of the windows is certain: the second
  // ends up on top.
  const [first, second] = [await openTestWindow(program), await openTestWindow(program)].map(({ id }) => id)
  program.control({ do: 'focus', window: first })
  program.control({ do: 'close' })
  await program.take('closed')
  expect((await program.state()).windows.find(({ focused }) => focused)?.id).toBe(second)
  const focused = program.output.filter((line) => line.startsWith('focus: '))
  // One line for each change: the first window opens, the second opens, the first is focused by
  // command, and the second gets the focus back when the first closes.
  expect(focused).toEqual([first, second, first, second].map((id) => `focus: ${id}`))
})

/** The application's menu, and one for each right click in the page. */
async function setMenus(page: Page): Promise<void> {
  await inMain(page, ({ Menu, event }) => {
    // Returns the click handler and does not print at once. It is defined in here because the
    // function runs in the main process and cannot reach helpers of this module.
    const say = (text: string) => () => console.log(text)
    Menu.setApplicationMenu(
      Menu.buildFromTemplate([
        { label: '编辑', submenu: [{ role: 'selectAll' }, { role: 'copy' }, { role: 'paste' }] },
        { label: '视图', submenu: [{ role: 'zoomIn' }, { role: 'resetZoom' }] },
        {
          label: '窗口',
          submenu: [
            { label: '新建窗口', accelerator: 'CmdOrCtrl+N', click: say('new') },
            { label: '锁定', accelerator: 'CmdOrCtrl+Shift+L', click: say('lock') },
            { label: '没有', enabled: false },
          ],
        },
      ]),
    )
    // The menu is built at each right click, since its items depend on the selection and the
    // place. An editable place gets both items, any other only 复制.
    event.sender.on('context-menu', (_event, { isEditable, selectionText, editFlags }) => {
      const copy = { label: '复制', role: 'copy' as const, enabled: editFlags.canCopy }
      const more = { label: '更多', submenu: [{ label: selectionText, click: say(`chosen: ${selectionText}`) }] }
      Menu.buildFromTemplate(isEditable ? [copy, more] : [copy]).popup()
    })
  })
}

test('shortcuts of the menu work in the page, unless the page keeps the key', async ({ program, page }) => {
  await setMenus(page)
  // `preventDefault` is how a page keeps a key for itself, so Control+n in this field must not
  // reach the menu.
  await page.evaluate("document.querySelector('#file').onkeydown = (event) => event.preventDefault()")
  // A key that only stops on its way is still the menu's.
  await page.evaluate("document.querySelector('#field').onkeydown = (event) => event.stopPropagation()")
  await page.focus('#file')
  await page.keyboard.press('Control+n')
  await page.focus('#field')
  await page.keyboard.press('Control+Shift+L')
  // The bare letter is no shortcut and must not set off CmdOrCtrl+N.
  await page.keyboard.press('n')
  // 'lock' comes from a key pressed after Control+n. Once it is there, a wrongly triggered 'new'
  // would be there too, so its absence can be checked.
  await until('the shortcut', () => program.output.includes('lock'))
  expect(program.output).not.toContain('new')
  // The same item does work when chosen directly, so it was the page that held back the key and
  // not a broken item.
  program.control({ do: 'menu', path: ['窗口', '新建窗口'] })
  await until('the menu item', () => program.output.includes('new'))
})

test('the standard items edit and zoom the focused page', async ({ program, page }) => {
  await setMenus(page)
  await page.focus('#field')
  // These items have a role and no label, so the path names them by the role.
  for (const label of ['selectAll', 'copy']) program.control({ do: 'menu', path: ['编辑', label] })
  await until('the copied text', async () => (await program.state()).clipboard === '第二条')
  // The clipboard gets a text that the field does not hold. The selection from before is still
  // there, so pasting replaces the whole value and does not add to it.
  await inMain(page, ({ clipboard }) => clipboard.writeText('第三条'))
  program.control({ do: 'menu', path: ['编辑', 'paste'] })
  await until('the pasted text', async () => (await page.inputValue('#field')) === '第三条')

  // `innerWidth` counts CSS pixels: zooming in makes each larger, so fewer fit into the same
  // window. The exact width must return after the reset.
  const width = await page.evaluate('innerWidth')
  program.control({ do: 'menu', path: ['视图', 'zoomIn'] })
  await until('the larger page', () => page.evaluate(`innerWidth < ${width}`))
  program.control({ do: 'menu', path: ['视图', 'resetZoom'] })
  await until('the usual size', () => page.evaluate(`innerWidth === ${width}`))
})

test('a right click opens the menu of its place, and the user chooses in it', async ({ program, page }) => {
  await setMenus(page)
  await page.click('p', { button: 'right' })
  // Nothing is selected in the paragraph, so there is nothing to copy, and the item is shown but
  // disabled.
  expect(await program.take('popup')).toMatchObject({ menu: [{ label: '复制', enabled: false }] })
  await page.locator('#field').selectText()
  await page.click('#field', { button: 'right' })
  await program.take('popup')
  // The open menu is part of the page, with menu roles, and can be used with the mouse like any
  // element. Hovering opens the submenu, whose only item bears the selected text.
  await page.getByRole('menuitem', { name: '更多' }).hover()
  await page.getByRole('menuitem', { name: '第二条', exact: true }).click()
  await until('the chosen item', () => program.output.includes('chosen: 第二条'))
  // Choosing an item closes the menu with its submenu.
  expect(await page.getByRole('menuitem').count()).toBe(0)

  // The right click is only reported here, with its parameters given, so this works without a
  // selection in the page. The item is then chosen by its labels, from the outer menu inwards.
  program.control({ do: 'contextMenu', params: { isEditable: true, selectionText: '第九条' } })
  await program.take('popup')
  program.control({ do: 'menu', path: ['更多', '第九条'] })
  await until('the item chosen by its label', () => program.output.includes('chosen: 第九条'))
})

test('a dialog takes its answer from the queue, and without one it is cancelled', async ({ program }) => {
  const { id, page } = await openTestWindow(program)
  const choose = () =>
    inMain(page, async ({ dialog, BrowserWindow, event }) => {
      const window = BrowserWindow.fromWebContents(event.sender)
      const options: Electron.OpenDialogOptions = { title: '插入图片', properties: ['multiSelections'] }
      // `fromWebContents` may give null, which is then the result, and no dialog is shown.
      return window && dialog.showOpenDialog(window, options)
    })
  program.answerOpenDialog('a.png')
  expect(await choose()).toEqual({ canceled: false, filePaths: ['a.png'] })
  // Each answer serves one dialog. The queue is empty again, so the second dialog is cancelled.
  expect(await choose()).toEqual({ canceled: true, filePaths: [] })
  const options = { title: '插入图片', properties: ['multiSelections'] }
  // The event holds the options twice: spread out for simple checks, and whole under `options`.
  expect(await program.take('showOpenDialog')).toEqual({ event: 'showOpenDialog', window: id, ...options, options })

  const confirm = () => inMain(page, ({ dialog }) => dialog.showMessageBox({ message: '删除？', cancelId: 1 }))
  // With no answer waiting, the response is the `cancelId`, here 1. That is why the queued answer
  // below is 0: the two cannot be mistaken for each other.
  expect(await confirm()).toEqual({ response: 1, checkboxChecked: false })
  program.answerMessageBox(0)
  expect(await confirm()).toEqual({ response: 0, checkboxChecked: false })
})

test('the program sees the system as it is set, and so do its pages', async ({ program, page }) => {
  const look = () =>
    inMain(page, ({ nativeTheme, powerMonitor, screen, Notification, safeStorage }) => ({
      dark: nativeTheme.shouldUseDarkColors,
      idleSeconds: powerMonitor.getSystemIdleTime(),
      display: screen.getDisplayNearestPoint({ x: 3000, y: 0 }).workArea.width,
      notifications: Notification.isSupported(),
      secretStore: safeStorage.isEncryptionAvailable(),
    }))
  const usual = { dark: false, idleSeconds: 0, display: 1920, notifications: true, secretStore: true }
  expect(await look()).toEqual(usual)
  // The displays stand side by side, at x = 0 and x = 1920. Only their bounds are given, and the
  // work area follows from them.
  const displays = [1920, 1280].map((width, index) => ({ bounds: { x: index * 1920, y: 0, width, height: 1000 } }))
  program.control({ do: 'set', dark: true, idleSeconds: 300, notifications: false, secretStore: false, displays })
  // The pages get the colour scheme separately from the main process, so they are waited for.
  await until('the dark page', () => page.evaluate("matchMedia('(prefers-color-scheme: dark)').matches"))
  expect(await look()).toEqual({
    dark: true,
    idleSeconds: 300,
    display: 1280,
    notifications: false,
    secretStore: false,
  })
})

test('what the program asks of the desktop is told', async ({ program, page }) => {
  await inMain(page, async ({ shell, dialog, Notification }) => {
    new Notification({ title: '上诉期', body: '还有 3 天' }).show()
    await shell.openExternal('https://example.org/')
    await shell.openPath('/a.pdf')
    shell.showItemInFolder('/b.pdf')
    dialog.showErrorBox('标题', '内容')
  })
  // The program's start and its windows are events as well and are left out, so that only what
  // this test asked for remains, in its order.
  const asked = program.events.filter(({ event }) => !['ready', 'window'].includes(event))
  expect(asked).toEqual([
    { event: 'notification', title: '上诉期', body: '还有 3 天' },
    { event: 'openExternal', url: 'https://example.org/' },
    { event: 'openPath', path: '/a.pdf' },
    { event: 'showItemInFolder', path: '/b.pdf' },
    { event: 'showErrorBox', title: '标题', content: '内容' },
  ])
})

test('a wrong command is told and harms nothing', async ({ program }) => {
  // Each entry is wrong in its own way: a path that is no list, an unknown label, a null for a
  // text, a display without a size, a misspelt key, a window that does not exist. 'toString' is a
  // name that every plain object inherits, so a careless lookup would find it.
  const commands = [
    { do: 'menu', path: '窗口' },
    { do: 'menu', path: ['没有'] },
    { do: 'contextMenu', params: { selectionText: null } },
    { do: 'set', displays: [{ workArea: {} }] },
    { do: 'set', idleSecond: 300 },
    { do: 'close', window: 99 },
    { answer: 'toString', value: {} },
    { answer: 'showOpenDialog', value: { canceled: false, filePaths: 'a.docx' } },
    [],
  ]
  for (const command of commands) program.control(command)
  // The state is asked for after all the commands, so an answer also shows that the program still
  // listens.
  expect((await program.state()).windows).toHaveLength(1)
  // One error for each command: none is passed over in silence, and none is reported twice.
  expect(program.output.filter((line) => line.startsWith('{"error"'))).toHaveLength(commands.length)
})

test('the state is told although a page closes before it has answered', async ({ program }) => {
  const { id, page } = await openTestWindow(program)
  // The timer lets `evaluate` return before the page is blocked for ten seconds. `void` keeps the
  // timer's id from being its result.
  await page.evaluate('void setTimeout(() => { for (const end = Date.now() + 10_000; Date.now() < end; ); })')
  program.control({ do: 'close', window: id })
  // The blocked page cannot answer in time and is closing, yet the state must still arrive, with
  // the first window in it.
  expect((await program.state()).windows[0]?.id).toBe(1)
})

test('secrets come back from the store, and only their ciphertext leaves it', async ({ page }) => {
  const result = await inMain(page, ({ safeStorage }) => {
    const encrypted = safeStorage.encryptString('令牌')
    // `includes` on a Buffer looks for the UTF-8 bytes of the text, so it would find the secret if
    // it had been stored as it is.
    return { isHidden: !encrypted.includes('令牌'), text: safeStorage.decryptString(encrypted) }
  })
  expect(result).toEqual({ isHidden: true, text: '令牌' })
})

test('with its resources named, the program takes itself for an installed one', async ({ page }) => {
  const look = async (page: Page) =>
    inMain(page, ({ app }) => [app.isPackaged, process.resourcesPath, app.getPath('userData')])
  const resources = makeTemporaryFolder()
  // Naming the resources is the one difference between this program and that of the fixture, for
  // which `isPackaged` is false below.
  const installed = startTestProgram({ resources })
  expect(await look(await installed.page())).toEqual([true, resources, installed.userDataDir])
  expect((await look(page))[0]).toBe(false)
})
