// What a page on the stand-in can do and what it can't, as in Electron.

import fs from 'node:fs'
import http from 'node:http'
import type { AddressInfo } from 'node:net'
import path from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { chooseFiles, dropFiles } from './files'
import { makeTemporaryFolder, until } from './program'
import { inMain, startTestProgram, TEST_PAGE } from './testProgram'

/** The test program's object in its page, for functions that run there. */
declare const program: { invoke(channel: string, ...args: unknown[]): Promise<unknown> }

test('calls carry values whole, and errors keep the message of the main process', async () => {
  const page = await startTestProgram().page()
  await inMain(page, ({ ipcMain }) => {
    ipcMain.handle('echo', (_event, value) => value)
    ipcMain.handle('fail', () => Promise.reject(new Error('数据库已锁定')))
  })
  const result = await page.evaluate(async () => {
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

test('a message goes to one window, and an ended subscription hears no more', async () => {
  const started = startTestProgram()
  const first = await started.page()
  await inMain(first, ({ openWindow }) => void openWindow())
  const pages = [first, await started.page(2)]
  for (const page of pages) await page.evaluate("subscribe('told')")
  const asking = await inMain(first, ({ event, BrowserWindow }) => {
    for (const text of ['一', '二']) BrowserWindow.fromId(2)?.webContents.send('told', text)
    return { sender: BrowserWindow.fromWebContents(event.sender)?.id, url: event.senderFrame?.url }
  })
  expect(asking).toEqual({ sender: 1, url: first.url() })
  await until('the second message', () => pages[1]?.evaluate('heard.length === 3'))
  expect(await pages[1]?.evaluate('heard')).toEqual(['once 一', '一', '二'])
  expect(await first.evaluate('heard')).toEqual([])
})

test('the filter sees every request, and what it cancels reaches nothing', async () => {
  let calls = 0
  const server = http.createServer(() => calls++).on('upgrade', () => calls++)
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void server.close())
  const host = `127.0.0.1:${(server.address() as AddressInfo).port}`
  const secret = path.join(makeTemporaryFolder(), 'secret.txt')
  fs.writeFileSync(secret, 'secret')

  const page = await startTestProgram().page()
  await inMain(page, ({ session }) => {
    session.defaultSession.webRequest.onBeforeRequest((details, respond) => {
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
  expect(calls).toBe(0)
})

test('a page shows images of a scheme that the program serves, whatever its policy says', async () => {
  const page = await startTestProgram().page()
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
  expect(await widthOf('abc-2')).toBe(0)
})

test('the program decides where a link leads', async () => {
  const started = startTestProgram()
  const page = await started.page()
  await inMain(page, ({ event }) => {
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
  await page.evaluate("location.assign('#/laws')")
  await until('the last request', () => started.output.includes('window file:///script'))
  expect(started.output.filter((line) => /^(to|window) /.test(line))).toEqual([
    'to https://example.org/',
    'to mailto:someone@example.org',
    'window https://example.org/window',
    'window file:///script',
  ])
  expect(page.url()).toBe(`file://${TEST_PAGE}#/laws`)
  expect((await started.state()).windows).toHaveLength(1)
})

test('the page learns the paths of chosen and of dropped files', async () => {
  const file = path.join(makeTemporaryFolder(), '起诉状.docx')
  fs.writeFileSync(file, 'x')
  const page = await startTestProgram().page()
  await page.evaluate('noteFiles()')
  await chooseFiles(page, '#file', [file])
  await dropFiles(page, 'p', [file])
  await until('the dropped file', () => page.evaluate('heard.length === 2'))
  expect(await page.evaluate('heard')).toEqual([
    ['change', file],
    ['drop', file],
  ])
  expect(await page.evaluate("program.getPathForFile(new File(['x'], 'made in memory'))")).toBe('')
})
