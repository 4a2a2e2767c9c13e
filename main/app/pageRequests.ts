// What a page may load: the program's own page folder, the images of its notes, and what it holds in memory. Nothing on
// the network and no other file of the user. The main process's own requests go through Node's `fetch`, past this filter.

import { protocol, session } from 'electron'
import { getDatabase } from '../base/database'
import { readAttachment } from '../notes/attachments'
import { isAppLocked } from './appLock'
import { isInPageFolder } from './appPage'

const IMAGE_SCHEME = 'kestrane-att'

/** The last three are the page engine's own internal pages. */
const ALLOWED_PREFIXES = [`${IMAGE_SCHEME}://`, 'data:', 'blob:', 'devtools://', 'chrome://', 'about:']

/** Before the platform is ready. */
export function registerImageScheme(): void {
  const privileges = { standard: true, secure: true, supportFetchAPI: true, corsEnabled: true, bypassCSP: true }
  protocol.registerSchemesAsPrivileged([{ scheme: IMAGE_SCHEME, privileges }])
}

export function lockDownRendererNetwork(): void {
  session.defaultSession.webRequest.onBeforeRequest((details, respond) => {
    respond({ cancel: !isAllowedRequest(details.url) })
  })
}

/** Camera, microphone, place, the clipboard's content: no page of the program needs any of them. */
export function refusePermissions(): void {
  session.defaultSession.setPermissionRequestHandler((_page, _permission, respond) => respond(false))
  session.defaultSession.setPermissionCheckHandler(() => false)
}

export function isAllowedRequest(url: string): boolean {
  return isInPageFolder(url) || ALLOWED_PREFIXES.some((prefix) => url.startsWith(prefix))
}

export function serveNoteImages(): void {
  protocol.handle(IMAGE_SCHEME, (request) => answerImageRequest(request.url))
}

/** The address is `kestrane-att://` and the image's id. */
export function answerImageRequest(url: string): Response {
  if (isAppLocked()) return new Response('locked', { status: 403 })
  try {
    const image = readAttachment(getDatabase(), new URL(url).hostname)
    if (!image) return new Response('not found', { status: 404 })
    return new Response(image.data, { headers: { 'content-type': image.mime, 'cache-control': 'no-cache' } })
  } catch (error) {
    console.error('A note image could not be read:', error)
    return new Response('error', { status: 500 })
  }
}
