// The one way to the maker's account service. Every failure ends in a sentence for the user, and each call that the service
// answered leaves a line in the ledger.

import { asRecord } from '../../shared/base/asRecord'
import { parseJson } from '../../shared/base/parseJson'
import { toUserMessage } from '../base/userMessages'
import { recordEgressEntry } from '../privacy/egressLedger'
import { endSignIn, held, readState, stateFile } from './accountState'

const DEFAULT_API_BASE = 'https://account.kestrane.example'
const CALL_TIMEOUT_MS = 20_000

/** Its message is a whole sentence for the user. */
export class AccountError extends Error {}
/** No connection, silence, or an answer that can't be read. The service may have carried the request out. */
export class UnansweredError extends AccountError {}
export class SignInLostError extends AccountError {}
export class RefusedError extends AccountError {
  readonly status: number
  constructor(message: string, status: number) {
    super(message)
    this.status = status
  }
}

export const SIGN_IN_LOST = '登录已失效，请重新登录。本机的数据不受影响。'
const NO_REASON = '服务这一次没有响应。本机的法律库、笔记与案件夹不受影响；稍后重试即可。'

type CallOptions = {
  method?: string
  /** Any JSON value. */
  body?: unknown
  /** False for a call that needs no sign-in. */
  auth?: boolean
  /** Answers a conflict like a success. */
  tolerate409?: boolean
  /** For a large answer: the time runs anew with each piece that arrives. */
  isLong?: boolean
}

/** The service's answer, which is unknown data. */
export type CallApi = (path: string, options?: CallOptions) => Promise<unknown>

export const callApi: CallApi = async (path, options = {}) => {
  const timer = startTimer()
  try {
    const response = await sendSignedIn(path, options, timer.signal)
    recordCall(path, options.body)
    const text = await readText(response, options.isLong ? timer.restart : () => {})
    if (response.ok || (response.status === 409 && options.tolerate409)) return JSON.parse(text)
    throw new RefusedError(readMessage(text) || (response.status === 401 ? SIGN_IN_LOST : NO_REASON), response.status)
  } catch (error) {
    // What this computer could not store is told in words of its own.
    throw toUserMessage(error, '') ? error : unanswered(error)
  } finally {
    timer.end()
  }
}

/** A refused access token is renewed once. */
async function sendSignedIn(path: string, options: CallOptions, signal: AbortSignal): Promise<Response> {
  const token = options.auth === false ? '' : held.accessToken
  const response = await send(path, options, token, signal)
  if (response.status !== 401 || options.auth === false || !readState().refresh) return response
  void response.body?.cancel().catch(() => {})
  // Another call may have renewed it meanwhile.
  if (held.accessToken === token) await beforeAbort(renewAccess(), signal)
  return send(path, options, held.accessToken, signal)
}

function send(path: string, { method = 'GET', body }: CallOptions, token: string, signal: AbortSignal) {
  return fetch(accountApiBase() + path, {
    method,
    headers: { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) },
    ...(body !== undefined && { body: JSON.stringify(body) }),
    // Elsewhere nobody must get codes and tokens.
    redirect: 'manual',
    signal,
  })
}

let renewal: Promise<void> | null = null

/** A refresh token serves once, so calls that need a new access token at the same time wait for the same one. */
function renewAccess(): Promise<void> {
  renewal ??= renew().finally(() => {
    renewal = null
  })
  return renewal
}

async function renew(): Promise<void> {
  const { refresh, deviceId } = readState()
  const body = { deviceId, refresh }
  const response = await send('/v1/auth/refresh', { method: 'POST', body }, '', AbortSignal.timeout(CALL_TIMEOUT_MS))
  // The user may have signed out or in anew meanwhile.
  const isStillOurs = () => readState().refresh === refresh
  // It is overloaded or being repaired, and has judged nothing.
  if (response.status >= 500 || response.status === 429) throw new RefusedError(NO_REASON, response.status)
  if (!response.ok) {
    if (isStillOurs()) {
      endSignIn()
      stateFile.change((state) => ({ ...state, refresh: '', deviceId: '' }))
    }
    throw new SignInLostError(SIGN_IN_LOST)
  }
  const answer = readTokens(await response.json())
  if (!isStillOurs()) throw new SignInLostError(SIGN_IN_LOST)
  stateFile.change((state) => ({ ...state, refresh: answer.refresh }))
  held.accessToken = answer.accessJWT
}

type Tokens = { accessJWT: string; refresh: string }

/** Throws for an answer without them: an empty token would count as signed out. */
export function readTokens(answer: unknown): Tokens {
  const { accessJWT, refresh } = asRecord(answer)
  if (typeof accessJWT === 'string' && typeof refresh === 'string' && refresh) return { accessJWT, refresh }
  throw unanswered('No tokens in the answer')
}

export function unanswered(cause: unknown): UnansweredError {
  const message = '连不上服务（可能是网络不通）。本机的法律库、笔记与案件夹照常可用；联网后再试。'
  return new UnansweredError(message, { cause })
}

/** An empty variable replaces the address too. */
function accountApiBase(): string {
  return process.env.KESTRANE_API_BASE ?? DEFAULT_API_BASE
}

function recordCall(path: string, body: unknown): void {
  const feature = path.startsWith('/v1/sync') ? '同步' : '账号'
  const bytes = body === undefined ? 0 : Buffer.byteLength(JSON.stringify(body))
  const { host } = new URL(accountApiBase())
  recordEgressEntry({ feature, host, model: '', bytes, masked: {}, hasImage: false, isLocal: false })
}

async function readText(response: Response, onPiece: () => void): Promise<string> {
  const decoder = new TextDecoder()
  let text = ''
  for await (const piece of response.body ?? []) {
    onPiece()
    text += decoder.decode(piece, { stream: true })
  }
  return text + decoder.decode()
}

/** What the service says to the user about a refusal. */
function readMessage(text: string): string {
  const { message } = asRecord(parseJson(text))
  return typeof message === 'string' ? message : ''
}

function startTimer() {
  const stop = new AbortController()
  const start = () => setTimeout(() => stop.abort(), CALL_TIMEOUT_MS)
  let timeout = start()
  const end = () => clearTimeout(timeout)
  function restart() {
    end()
    timeout = start()
  }
  return { signal: stop.signal, restart, end }
}

/** The work goes on after the abort: others may wait for it too. */
function beforeAbort<Value>(work: Promise<Value>, signal: AbortSignal): Promise<Value> {
  return new Promise((resolve, reject) => {
    signal.addEventListener('abort', () => reject(signal.reason), { once: true })
    work.then(resolve, reject)
  })
}
