// The models of a service on the user's own machine. It always listens at the same address, whatever the settings say.

import type { OllamaPullResult, OllamaStatus } from '../../shared/ai/settings'
import type { Task } from '../base/serve'
import { jsonMember, jsonText } from './jsonMember'
import { isPassedOn } from './loopback'
import { fetchModel } from './modelFetch'

const SERVICE = 'http://127.0.0.1:11434'
const STATUS_TIMEOUT_MS = 2500

export async function getOllamaStatus(): Promise<OllamaStatus> {
  try {
    const reply = await fetchModel(`${SERVICE}/api/tags`, { signal: AbortSignal.timeout(STATUS_TIMEOUT_MS) })
    if (!reply.ok) return { isRunning: false, models: [] }
    const models = jsonMember(await reply.json(), 'models')
    const names = Array.isArray(models) ? models.filter(runsHere).map((model) => jsonText(model, 'name')) : []
    return { isRunning: true, models: names.filter(Boolean) }
  } catch {
    return { isRunning: false, models: [] }
  }
}

/** The service also lists models that it only passes on to its maker's computers. */
function runsHere(model: unknown): boolean {
  return !jsonText(model, 'remote_host') && !isPassedOn(jsonText(model, 'name'))
}

/** Takes as long as it takes: some gigabytes. It goes on when the window that asked is closed. */
export async function pullOllamaModel({ push }: Task, model: string): Promise<OllamaPullResult> {
  try {
    const reply = await fetchModel(`${SERVICE}/api/pull`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ name: model }),
    })
    if (!reply.ok || !reply.body) {
      const said = jsonText(await reply.json().catch(() => null), 'error')
      return refuse(said || String(reply.status))
    }
    for await (const line of readLines(reply.body)) {
      const message = jsonText(line, 'error')
      if (message) return refuse(message)
      push('onOllamaPullProgress', { model, status: jsonText(line, 'status'), percent: readPercent(line) })
    }
    return { ok: true, message: '模型下载完成' }
  } catch {
    return { ok: false, message: '连不上本地模型服务，模型没有下载。确认 Ollama 已启动后再试一次。' }
  }
}

function refuse(said: string): OllamaPullResult {
  return { ok: false, message: `模型没有下载完，本地模型服务说：${said}` }
}

/** One JSON value a line. What can't be read is left out; a last line counts without its line end too. */
async function* readLines(body: ReadableStream<Uint8Array>): AsyncGenerator<unknown> {
  const decoder = new TextDecoder()
  let rest = ''
  for await (const bytes of body) {
    const lines = (rest + decoder.decode(bytes, { stream: true })).split('\n')
    rest = lines.pop() ?? ''
    yield* lines.flatMap(parseLine)
  }
  yield* parseLine(rest)
}

function parseLine(line: string): unknown[] {
  try {
    return [JSON.parse(line)]
  } catch {
    return []
  }
}

function readPercent(line: unknown): number | null {
  const [completed, total] = [Number(jsonMember(line, 'completed')), Number(jsonMember(line, 'total'))]
  return completed && total ? Math.round((completed / total) * 100) : null
}
