// What a page on the stand-in can do and what it can't, as in Electron.

import fs from 'node:fs'
import http from 'node:http'
import type { AddressInfo } from 'node:net'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { expect, onTestFinished } from 'vitest'
import { chooseFiles, dropFiles } from './files'
import { makeTemporaryFolder, until } from './program'
import { inMain, openTestWindow, TEST_PAGE, type Tools, test } from './testProgram'

/** The test program's object in its page, for functions that run there. */
declare const program: { invoke(channel: string, ...args: unknown[]): Promise<unknown> }

test('calls carry values whole, and errors keep the message of the main process', async ({ page }) => {
  await inMain(page, ({ ipcMain }) => {
    ipcMain.handle('echo', (_event, value) => value)
    ipcMain.handle('fail', () => Promise.reject(new Error('数据库已锁定')))
  })
  const result = await page.evaluate(async () => {
    // Values that JSON would change or drop: a date, a map with a bigint, raw bytes, and a key
    // whose value is undefined. They are compared inside the page, so that the way back through
    // `evaluate` has no part in the result.
    const sent = { date: new Date(5), map: new Map([['键', 1n]]), bytes: new Uint8Array([1, 255]), none: undefined }
    const back = (await program.invoke('echo', sent)) as typeof sent
    const messageOf = (promise: Promise<unknown>) => promise.catch((error: Error) => error.message)
    return {
      isWhole: +back.date === 5 && back.map.get('键') === 1n && back.bytes[1] === 255 && 'none' in back,
      failure: await messageOf(program.invoke('fail')),
      unknown: await messageOf(program.invoke('nothing')),
      isFrozen: Object.isFrozen(program),
    }
  })
  expect(result).toEqual({
    isWhole: true,
    failure: "Error invoking remote method 'fail': Error: 数据库已锁定",
    unknown: "Error invoking remote method 'nothing': Error: No handler registered for 'nothing'",
    isFrozen: true,
  })
})

test('a late answer to a page that was reloaded is not taken for another', async ({ page }) => {
  await inMain(page, ({ ipcMain }) => {
    const waiting: ((answer: string) => void)[] = []
    ipcMain.handle('ask', (_event, question) => {
      // The new question first releases the answers of the old page, and its own comes 50 ms
      // later. The stale answers are thus on their way while the new calls are still open.
      // Releasing them again at the second and third question does nothing, since a promise
      // settles once.
      if (question === 'new') for (const answer of waiting) answer('the old answer')
      return new Promise((resolve) =>
        question === 'old' ? waiting.push(resolve) : setTimeout(resolve, 50, 'the new one'),
      )
    })
  })
  // The same number of calls before and after the reload, so that calls counted from the start of
  // each page would carry the same numbers and could be confused.
  const askThrice = (question: string) => Promise.all(Array.from({ length: 3 }, () => program.invoke('ask', question)))
  void page.evaluate(askThrice, 'old').catch(() => {}) // The page goes before it has its answers.
  await page.reload()
  expect(await page.evaluate(askThrice, 'new')).toEqual(['the new one', 'the new one', 'the new one'])
})

test('a message goes to one window, and an ended subscription hears no more', async ({ program: started }) => {
  const [teller, hearer] = [await openTestWindow(started), await openTestWindow(started)]
  for (const { page } of [teller, hearer]) await page.evaluate("subscribe('told')")
  // Runs in the main process and cannot see `hearer`, so the id comes in as an argument. What it
  // returns about the sender shows that the call is ascribed to the window that made it.
  const tellAll = ({ event, BrowserWindow }: Tools, id: number) => {
    for (const text of ['一', '二']) BrowserWindow.fromId(id)?.webContents.send('told', text)
    return { sender: BrowserWindow.fromWebContents(event.sender)?.id, url: event.senderFrame?.url }
  }
  expect(await inMain(teller.page, tellAll, hearer.id)).toEqual({ sender: teller.id, url: teller.page.url() })
  // The first message is heard twice, by the single-use listener and by the lasting one, and the
  // second message once, which makes three. A subscription that did not end would add entries of
  // its own.
  await until('the second message', () => hearer.page.evaluate('heard.length === 3'))
  expect(await hearer.page.evaluate('heard')).toEqual(['once 一', '一', '二'])
  // Read after the other window has heard everything, so a message gone astray would have had time
  // to arrive.
  expect(await teller.page.evaluate('heard')).toEqual([])
})

test('short and long messages arrive whole and in their order', async ({ page }) => {
  await page.evaluate("subscribe('told')")
  const length = await inMain(page, ({ event, ipcMain }) => {
    // The middle text has 2 × 100,000 = 200,000 characters, and more bytes than that once encoded,
    // since 法 takes three in UTF-8 and a quotation mark is escaped in JSON. The short ones around
    // it would show a long message being overtaken.
    const texts = ['short', '法"'.repeat(100_000), 'last']
    for (const text of texts) event.sender.send('told', text)
    ipcMain.handle('scan', () => ({ name: '卷宗.pdf', bytes: new Uint8Array(2_000_000).fill(7) }))
    return texts[1]?.length
  })
  // Four entries for three messages, because the first is also heard by the single-use listener:
  // lengths 10, 5, 200,000 and 4.
  await until('the last message', () => page.evaluate('heard.length === 4'))
  expect(await page.evaluate('heard.map((text) => text.length)')).toEqual(['once short'.length, 5, length, 4])
  const scan = await page.evaluate(async () => {
    const { name, bytes } = (await program.invoke('scan')) as { name: string; bytes: Uint8Array }
    // Only the length and the last byte go back, which is enough to show that nothing was cut off.
    return [name, bytes.length, bytes.at(-1)]
  })
  expect(scan).toEqual(['卷宗.pdf', 2_000_000, 7])
})

test('the filter sees every request, and what it cancels reaches nothing', async ({ page, program: started }) => {
  let calls = 0
  // A WebSocket arrives as an 'upgrade' and not as a request, so both are counted.
  const server = http.createServer(() => calls++).on('upgrade', () => calls++)
  // Port 0 lets the system choose a free one, which is read back for `host`.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void server.close())
  const host = `127.0.0.1:${(server.address() as AddressInfo).port}`
  const secret = path.join(makeTemporaryFolder(), 'secret.txt')
  fs.writeFileSync(secret, 'secret')

  const home = await started.page()
  // The filter belongs to the session and would outlive the page of this test. It is removed
  // through the program's first page, which does not depend on that one.
  onTestFinished(() => inMain(home, ({ session }) => session.defaultSession.webRequest.onBeforeRequest(null)))
  await inMain(page, ({ session }) => {
    session.defaultSession.webRequest.onBeforeRequest((details, respond) => {
      // What counts as the program's own is decided by the folder in the URL. The test page lies
      // there, so 'ownFile' is read, which shows that the filter does not simply stop everything.
      const isOwn = details.url.includes('/out/e2e/program/')
      if (!isOwn) console.log(details.url)
      respond({ cancel: !isOwn })
    })
  })
  const results = await page.evaluate(`reach(${JSON.stringify({ host, file: `file://${secret}` })})`)
  expect(results).toEqual({
    ownFile: 'read',
    foreignFile: 'refused',
    web: 'refused',
    socket: 'refused',
    worker: 'refused',
    sharedWorker: 'refused',
    sandboxedFrame: 'refused',
    popup: 'refused',
  })
  // A refusal seen by the page could also come after the request was sent. The count shows that
  // none of them reached the server.
  expect(calls).toBe(0)
})

test('a page shows images of a scheme that the program serves, whatever its policy says', async ({ page }) => {
  await inMain(page, ({ protocol }) => {
    const image = '<svg xmlns="http://www.w3.org/2000/svg" width="7" height="7"/>'
    protocol.handle('program-image', ({ url }) => {
      const isKnown = new URL(url).hostname === 'abc-1'
      return new Response(isKnown ? image : 'not found', {
        status: isKnown ? 200 : 404,
        headers: { 'content-type': 'image/svg+xml' },
      })
    })
  })
  const widthOf = (id: string) => page.evaluate(`widthOfImage('program-image://${id}')`)
  expect(await widthOf('abc-1')).toBe(7)
  // The answer for an unknown id is no image despite its content type, so nothing is decoded and
  // the width stays 0.
  expect(await widthOf('abc-2')).toBe(0)
})

test('a page has the permissions that the program gives', async ({ page }) => {
  // `isGranted` is passed on as an argument because the inner function runs in the main process,
  // where the outer variable does not exist.
  const decide = (isGranted: boolean) =>
    inMain(
      page,
      ({ session }, isGranted) =>
        session.defaultSession.setPermissionRequestHandler((_page, _permission, respond) => respond(isGranted)),
      isGranted,
    )
  const readState = () =>
    page.evaluate(
      "Promise.all(['camera', 'geolocation', 'clipboard-read'].map(async (name) => (await navigator.permissions.query({ name })).state))",
    )
  for (const [isGranted, state] of [
    [true, 'granted'],
    [false, 'denied'],
  ] as const) {
    // Granting comes first and refusing second, so the second round also shows that a permission
    // can be taken back.
    await decide(isGranted)
    await expect.poll(readState).toEqual([state, state, state])
  }
})

test('the program decides where a link leads', async ({ page, program: started }) => {
  await inMain(page, ({ event }) => {
    // Logged to show the opposite: the cancelled links and the jump within the page must leave no
    // 'at' line, so the reload below gives the only one.
    event.sender.on('did-navigate', (_event, url) => console.log(`at ${url}`))
    event.sender.on('will-navigate', (navigation) => {
      navigation.preventDefault()
      console.log(`to ${navigation.url}`)
    })
    event.sender.setWindowOpenHandler(({ url }) => {
      console.log(`window ${url}`)
      return { action: 'deny' }
    })
  })
  for (const link of ['outside', 'mail', 'window']) await page.click(`#${link}`)
  expect(await page.evaluate("window.open('/script', 'name')")).toBeNull()
  // Only the part after # changes, so the page stays loaded and `will-navigate` is not asked. The
  // list below has no 'to' line for it, while the page's URL does change.
  await page.evaluate("location.assign('#/laws')")
  await until('the last request', () => started.output.includes('window file:///script'))
  expect(started.output.filter((line) => /^(to|window) /.test(line))).toEqual([
    'to https://example.org/',
    'to mailto:someone@example.org',
    'window https://example.org/window',
    'window file:///script',
  ])
  expect(page.url()).toBe(`${pathToFileURL(TEST_PAGE)}#/laws`)
  await page.reload()
  expect(started.output.filter((line) => line.startsWith('at '))).toEqual([`at ${page.url()}`])
  // The program's first window and the one of this test: none of the links has opened another.
  expect((await started.state()).windows).toHaveLength(2)
})

test('the page learns the paths of chosen and of dropped files', async ({ page }) => {
  const file = path.join(makeTemporaryFolder(), '起诉状.docx')
  fs.writeFileSync(file, 'x')
  await page.evaluate('noteFiles()')
  await chooseFiles(page, '#file', [file])
  await dropFiles(page, 'p', [file])
  await until('the dropped file', () => page.evaluate('heard.length === 2'))
  expect(await page.evaluate('heard')).toEqual([
    ['change', file],
    ['drop', file],
  ])
  // A file made by a script lies on no disk, so its path is the empty string and not an error.
  expect(await page.evaluate("program.getPathForFile(new File(['x'], 'made in memory'))")).toBe('')
})
