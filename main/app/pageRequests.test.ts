// A page reads the program's own page folder and its note images, nothing else of the disk or the network.

import { expect, test, vi } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import { isAppLocked } from './appLock'
import { appPageUrl } from './appPage'
import { answerImageRequest, isAllowedRequest } from './pageRequests'

const db = openTestDatabase()
vi.mock('../base/database', () => ({ getDatabase: () => db }))
vi.mock('./appLock', () => ({ isAppLocked: vi.fn() }))

const folder = appPageUrl().replace(/index\.html$/, '')

const requests = [
  { url: `${folder}index.html#/laws`, isAllowed: true },
  { url: `${folder}assets/page.js`, isAllowed: true },
  { url: 'kestrane-att://5d1c', isAllowed: true },
  { url: 'data:image/png;base64,AA==', isAllowed: true },
  { url: 'blob:null/5d1c', isAllowed: true },
  { url: 'file:///etc/passwd', isAllowed: false },
  { url: `${folder}../main.cjs`, isAllowed: false },
  { url: `${folder}%2e%2e/main.cjs`, isAllowed: false },
  { url: `${folder}..%2Fmain.cjs`, isAllowed: false },
  { url: `${folder.slice(0, -1)}-old/index.html`, isAllowed: false },
  { url: 'file://server/share/index.html', isAllowed: false },
  { url: 'https://www.kestrane.example/', isAllowed: false },
  { url: 'ws://127.0.0.1:9222/', isAllowed: false },
]

for (const { url, isAllowed } of requests) {
  test(`${url.replace(folder, '<pages>/')} is ${isAllowed ? 'allowed' : 'cancelled'}`, () => {
    expect(isAllowedRequest(url)).toBe(isAllowed)
  })
}

test('a note image arrives with its type, and none while the program is locked', async () => {
  db.prepare(
    `INSERT INTO note_attachments (id, mime, width, height, byte_size, data, created_at)
     VALUES ('5d1c', 'image/png', 1, 1, 2, x'0102', '')`,
  ).run()
  const found = answerImageRequest('kestrane-att://5d1c/')
  expect([found.status, found.headers.get('content-type')]).toEqual([200, 'image/png'])
  expect(new Uint8Array(await found.arrayBuffer())).toEqual(new Uint8Array([1, 2]))
  const missing = answerImageRequest('kestrane-att://none')
  expect([missing.status, await missing.text()]).toEqual([404, 'not found'])
  vi.mocked(isAppLocked).mockReturnValueOnce(true)
  expect(answerImageRequest('kestrane-att://5d1c').status).toBe(403)
})
