// A model service for tests, which answers the very bytes that a test wants.

import http, { type IncomingHttpHeaders, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { onTestFinished } from 'vitest'

type Asked = { path: string; headers: IncomingHttpHeaders; body: Record<string, unknown> }
type Reply = (response: ServerResponse, asked: Asked) => unknown

/** Answers each request by the next reply; the last one stands for all that follow. 127.0.0.2 counts as the cloud. */
export async function startModelService(replies: Reply[], host = '127.0.0.1') {
  const asked: Asked[] = []
  const server = http.createServer(async (request, response) => {
    const sent = await text(request)
    const call = { path: request.url ?? '', headers: request.headers, body: sent ? JSON.parse(sent) : {} }
    const reply = replies[Math.min(asked.push(call), replies.length) - 1]
    await reply?.(response, call)
  })
  await new Promise<void>((resolve) => server.listen(0, host, resolve))
  onTestFinished(() => void server.close().closeAllConnections())
  return { baseUrl: `http://${host}:${(server.address() as AddressInfo).port}/v1`, asked }
}

/** One whole answer. */
export function say(content: unknown, more: object = {}): Reply {
  return (response) => response.end(JSON.stringify({ choices: [{ message: { content } }], ...more }))
}

export function fail(status: number, body = ''): Reply {
  return (response) => response.writeHead(status).end(body)
}

/** A stream of these very pieces, each sent alone. */
export function sendPieces(pieces: (string | Uint8Array)[], { isOpen = false } = {}): Reply {
  return async (response) => {
    response.writeHead(200, { 'Content-Type': 'text/event-stream' })
    for (const piece of pieces) {
      response.write(piece)
      await new Promise((resolve) => setTimeout(resolve, 1))
    }
    if (!isOpen) response.end()
  }
}

export function event(content: string, more: object = {}): string {
  return `data: ${JSON.stringify({ choices: [{ delta: { content }, ...more }] })}\n\n`
}
