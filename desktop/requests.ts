// Every request of every page passes here: first the program's filter, then the schemes that the program serves. Files
// are read here as well. Chromium by itself keeps a page from reading files, its own modules included, so that no way
// leads past the filter.

import fs from 'node:fs/promises'
import path from 'node:path'
import { fileURLToPath } from 'node:url'
import { browser } from './browser'
import type { Members } from './electronTypes'
import { isReady } from './readiness'
import { findPage } from './webContents'

type Paused = {
  requestId: string
  frameId: string
  resourceType: string
  request: { url: string; method: string; headers: Record<string, string>; postData?: string }
}
type Listener = (
  details: Electron.OnBeforeRequestListenerDetails,
  respond: (answer: Electron.CallbackResponse) => void,
) => void
type PermissionHandler = (page: null, permission: string, respond: (isGranted: boolean) => void) => void
type SchemeHandler = (request: Request) => Response | Promise<Response>
type Answer = Response | 'continue' | 'cancel'

/** In Base64 it just fits into one message to Chromium. */
const LARGEST_ANSWER = 75_000_000

const privileges = new Map<string, Electron.Privileges>()
let lastRequestId = 0

/** Chromium's names for what a page may ask the user for, with Electron's. */
const PERMISSIONS = {
  camera: 'media',
  microphone: 'media',
  geolocation: 'geolocation',
  notifications: 'notifications',
  'clipboard-read': 'clipboard-read',
} as const

/** What the pages of one session may load. They share their stored data with all others. */
class Session {
  filter: { matches: Partial<Electron.WebRequestFilter>; listener: Listener } | null = null
  readonly schemeHandlers = new Map<string, SchemeHandler>()
  readonly webRequest: Members<Electron.WebRequest, 'onBeforeRequest'> = {
    onBeforeRequest: (...args: [Listener | null] | [Electron.WebRequestFilter, Listener | null]) => {
      const [matches, listener] = args.length === 1 ? [{}, args[0]] : args
      this.filter = listener && { matches, listener }
    },
  }
  /** Chromium wants to know beforehand: the handler is asked once for each permission, on behalf of no page. */
  setPermissionRequestHandler(handler: PermissionHandler): void {
    for (const [name, permission] of Object.entries(PERMISSIONS)) {
      handler(null, permission, async (isGranted) => {
        const devtools = await browser()
        await devtools.send('Browser.setPermission', {
          permission: { name },
          setting: isGranted ? 'granted' : 'denied',
        })
      })
    }
  }
  /** Chromium answers by what it was told above. */
  setPermissionCheckHandler(_handler: () => boolean): void {}
  readonly protocol: Members<Electron.Protocol, 'registerSchemesAsPrivileged' | 'handle'> = {
    registerSchemesAsPrivileged(schemes) {
      if (isReady()) throw new Error('protocol.registerSchemesAsPrivileged should be called before app is ready')
      for (const scheme of schemes) privileges.set(scheme.scheme, scheme.privileges ?? {})
    },
    handle: (scheme, handler) => {
      if (this.schemeHandlers.has(scheme)) throw new Error(`The scheme has been registered already: ${scheme}`)
      this.schemeHandlers.set(scheme, handler as SchemeHandler)
    },
  }
}

const defaultSession = new Session()
const sessions = new Map([['', defaultSession]])

export const session = {
  defaultSession,
  fromPartition(partition: string): Session {
    const known = sessions.get(partition) ?? new Session()
    sessions.set(partition, known)
    return known
  },
}

export const { protocol } = defaultSession

/** Frames within a page and workers are asked as the pages of the default session are. */
function sessionOf({ frameId }: Paused): Session {
  return session.fromPartition(findPage(frameId)?.partition ?? '')
}

/** Called once, before the first page loads anything. */
export async function interceptRequests(): Promise<void> {
  const devtools = await browser()
  devtools.on<Paused>('Fetch.requestPaused', async (paused) => {
    const { requestId } = paused
    const cancel = (errorReason: string) => devtools.send('Fetch.failRequest', { requestId, errorReason })
    try {
      const answer = await answerRequest(paused)
      if (answer === 'cancel') await cancel(cancelReason(paused))
      else if (answer === 'continue') await devtools.send('Fetch.continueRequest', { requestId })
      else await devtools.send('Fetch.fulfillRequest', { requestId, ...(await toFulfilment(answer)) })
    } catch (error) {
      const tell = () => console.error(`A page's request failed: ${paused.request.url}`, error)
      // A page that has gone on to something else meanwhile misses no answer.
      await cancel('Failed').then(tell, () => {})
    }
  })
  await devtools.send('Fetch.enable', { patterns: [{ urlPattern: '*' }] })
}

async function answerRequest(paused: Paused): Promise<Answer> {
  const { url, method, headers, postData } = paused.request
  if (isRefusedNavigation(paused) || (await isCancelledByFilter(paused))) return 'cancel'
  const scheme = url.slice(0, url.indexOf(':'))
  const handler = sessionOf(paused).schemeHandlers.get(scheme)
  if (handler) return handler(new Request(url, { method, headers, body: postData }))
  return scheme === 'file' ? readFile(url, paused.resourceType === 'Document') : 'continue'
}

function isRefusedNavigation({ frameId, resourceType, request }: Paused): boolean {
  return resourceType === 'Document' && (findPage(frameId)?.isRefused(request.url) ?? false)
}

/** An aborted navigation leaves the page as it is; a blocked one would show an error page in its place. */
function cancelReason(paused: Paused): string {
  return isRefusedNavigation(paused) ? 'Aborted' : 'BlockedByClient'
}

function isCancelledByFilter(paused: Paused): Promise<boolean> | boolean {
  const { filter } = sessionOf(paused)
  const details = describeRequest(paused)
  if (!filter || !isWanted(details, filter.matches)) return false
  return new Promise((resolve) => filter.listener(details, (answer) => resolve(answer.cancel ?? false)))
}

function isWanted(
  { url, resourceType }: Electron.OnBeforeRequestListenerDetails,
  { types, urls, excludeUrls }: Partial<Electron.WebRequestFilter>,
): boolean {
  const matches = (pattern: string) => matchesPattern(url, pattern)
  const isOfType = !types?.length || types.some((type) => type === resourceType)
  return isOfType && (!urls?.length || urls.some(matches)) && !excludeUrls?.some(matches)
}

function describeRequest({ frameId, resourceType, request }: Paused): Electron.OnBeforeRequestListenerDetails {
  const page = findPage(frameId)
  return {
    id: ++lastRequestId,
    url: request.url,
    method: request.method,
    webContentsId: page?.id,
    resourceType:
      resourceType === 'Document' ? (page ? 'mainFrame' : 'subFrame') : (RESOURCE_TYPES[resourceType] ?? 'other'),
    referrer: request.headers.Referer ?? '',
    timestamp: Date.now(),
    uploadData: [],
  }
}

const RESOURCE_TYPES: Record<string, Electron.OnBeforeRequestListenerDetails['resourceType']> = {
  Stylesheet: 'stylesheet',
  Script: 'script',
  Image: 'image',
  Font: 'font',
  Media: 'media',
  XHR: 'xhr',
  Fetch: 'xhr',
  Ping: 'ping',
  CSPViolationReport: 'cspReport',
}

/** Patterns like `*://*.example.org/*`. */
function matchesPattern(url: string, pattern: string): boolean {
  if (pattern === '<all_urls>') return true
  const escaped = pattern.replace(/[.+?^${}()|[\]\\]/g, '\\$&')
  return new RegExp(`^${escaped.replace(/^\*:/, '(https?|wss?):').replaceAll('*', '.*')}$`).test(url)
}

/** Chromium itself reads the pages that may stay as they are, and what is too long for its pipe. */
async function readFile(url: string, isDocument: boolean): Promise<Answer> {
  const file = fileURLToPath(url.replace(/[?#].*/s, ''))
  const content = await fs.readFile(file).catch(() => null)
  if (!content || content.length > LARGEST_ANSWER) return 'continue'
  const type = FILE_TYPES[path.extname(file).toLowerCase()] ?? 'application/octet-stream'
  const body = isDocument ? exemptSchemes(content.toString()) : content
  if (!body) return 'continue'
  // A page from a file counts as a stranger even to its own modules.
  return new Response(body, { headers: { 'content-type': type, 'access-control-allow-origin': '*' } })
}

const FILE_TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.pdf': 'application/pdf',
}

/**
 * The content policy doesn't apply to schemes with `bypassCSP`: the page's own policy is made to allow them. Null when
 * there is nothing to change.
 */
function exemptSchemes(html: string): string | null {
  const exempt = [...privileges].filter(([, { bypassCSP }]) => bypassCSP).map(([scheme]) => `${scheme}:`)
  if (!exempt.length) return null
  const changed = html.replace(/(img-src|media-src)(?= )/g, `$1 ${exempt.join(' ')}`)
  return changed === html ? null : changed
}

async function toFulfilment(response: Response): Promise<object> {
  return {
    responseCode: response.status,
    responseHeaders: [...response.headers].map(([name, value]) => ({ name, value })),
    body: Buffer.from(await response.arrayBuffer()).toString('base64'),
  }
}
