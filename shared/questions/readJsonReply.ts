import { isRecord } from '../base/asRecord'
import { parseModelJson } from '../base/parseJson'

/** The JSON object in a model's reply, whatever stands around it. Null when there is none that can be read. */
export function readJsonReply(raw: string): Record<string, unknown> | null {
  const text = raw.replaceAll(/```(?:json)?/g, '')
  const [start, end] = [text.indexOf('{'), text.lastIndexOf('}')]
  if (start < 0 || end < start) return null
  const reply = parseModelJson(text.slice(start, end + 1))
  return isRecord(reply) ? reply : null
}
