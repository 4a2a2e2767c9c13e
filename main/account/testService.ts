// The maker's account service, small: for tests. It keeps what a real one promises, and fails on request.

import http from 'node:http'
import type { AddressInfo } from 'node:net'
import { onTestFinished } from 'vitest'

type Answer = { status: number; body?: unknown }
type Call = { method: string; path: string; body?: unknown; token?: string }
type Device = { id: string; name: string; platform: string; refresh: string; access: string }

/** Lost: carried out, then no answer comes. Dropped: the request never arrives. Held: silence. Or another answer. */
export type Fault = 'lost' | 'dropped' | 'held' | Answer

export class TestService {
  readonly notes = new Map<string, { ciphertext: string; version: number; at: number }>()
  readonly log: Call[] = []
  devices: Device[] = []
  /** Asked before each request. */
  fault: (call: Call) => Fault | undefined = () => undefined
  #changes = 0
  #tokens = 0

  answer(call: Call): Answer {
    const { method, path, body } = call
    this.log.push(call)
    const device = this.devices.find(({ access }) => access === call.token)
    const [, , area, id = ''] = path.split(/[/?]/)
    if (area !== 'auth' && !device) return { status: 401, body: {} }
    if (path === '/v1/auth/otp') return { status: 200, body: {} }
    if (path === '/v1/auth/login') return this.#login(body as { code: string; deviceInfo: Device })
    if (path === '/v1/auth/refresh') return this.#refresh(body as { deviceId: string; refresh: string })
    if (path === '/v1/account/delete') return { status: 200, body: { days: 30 } }
    if (area === 'devices' && method === 'GET') {
      const list = this.devices.map(({ id, name, platform }) => ({ id, name, platform, isCurrent: id === device?.id }))
      return { status: 200, body: list.map((item) => ({ ...item, lastSeenAt: '2026-03-05T08:00:00.000Z' })) }
    }
    if (area === 'devices') {
      this.devices = this.devices.filter((other) => other.id !== decodeURIComponent(id))
      return { status: 200, body: {} }
    }
    return method === 'PUT' ? this.put(path, body as { ciphertext: string; version: number }) : this.pull(path)
  }

  put(path: string, { ciphertext, version }: { ciphertext: string; version: number }): Answer {
    const id = decodeURIComponent(path.split('/').at(-1) ?? '')
    const held = this.notes.get(id)
    if (version !== (held?.version ?? 0)) {
      const answer = { status: 'conflict', serverCiphertext: held?.ciphertext ?? '', serverVersion: held?.version ?? 0 }
      return { status: 409, body: answer }
    }
    this.notes.set(id, { ciphertext, version: version + 1, at: ++this.#changes })
    return { status: 200, body: { version: version + 1 } }
  }

  pull(path: string): Answer {
    const since = Number(path.split('since=')[1])
    const items = [...this.notes].filter(([, { at }]) => at > since)
    const body = { items: items.map(([id, { ciphertext, version }]) => ({ id, ciphertext, version })) }
    return { status: 200, body: { ...body, cursor: String(this.#changes) } }
  }

  #login({ code, deviceInfo }: { code: string; deviceInfo: Device }): Answer {
    if (code !== '123456') return { status: 400, body: { message: '验证码不对，请核对后重试。' } }
    const device = { ...deviceInfo, id: `设备/${++this.#tokens}`, ...this.#makeTokens() }
    this.devices.push(device)
    return { status: 200, body: { accessJWT: device.access, refresh: device.refresh, deviceId: device.id } }
  }

  /** Each refresh token serves once. */
  #refresh({ deviceId, refresh }: { deviceId: string; refresh: string }): Answer {
    const device = this.devices.find((other) => other.id === deviceId && other.refresh === refresh)
    if (!device) return { status: 401, body: {} }
    Object.assign(device, this.#makeTokens())
    return { status: 200, body: { accessJWT: device.access, refresh: device.refresh } }
  }

  #makeTokens() {
    return { refresh: `refresh ${++this.#tokens}`, access: `access ${this.#tokens}` }
  }

  /** Answers its address. It ends with the test. */
  async listen(): Promise<string> {
    const server = http.createServer(async (request, response) => {
      let text = ''
      for await (const piece of request) text += piece
      const { method = '', url: path = '', headers } = request
      const call: Call = { method, path, ...(text && { body: JSON.parse(text) }) }
      if (headers.authorization) call.token = headers.authorization.replace('Bearer ', '')
      const fault = this.fault(call)
      if (fault === 'held') return
      if (fault === 'dropped') return request.socket.destroy()
      const { status, body } = typeof fault === 'object' ? fault : this.answer(call)
      if (fault === 'lost') return request.socket.destroy()
      response.writeHead(status, status < 400 && status >= 300 ? { Location: String(body) } : {})
      response.end(typeof body === 'string' ? body : JSON.stringify(body))
    })
    await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
    onTestFinished(() => {
      server.closeAllConnections()
      server.close()
    })
    return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  }
}
