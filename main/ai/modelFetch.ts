// The one place from which the program talks to model services.

import type { Agent } from 'undici'
import { isLoopbackUrl } from './loopback'

let patientAgent: Agent | undefined

/** A redirect fails: it would carry the text on to a host that nobody has asked about. */
export async function fetchModel(url: string, init: RequestInit): Promise<Response> {
  const dispatcher = isLoopbackUrl(url) ? await getPatientAgent() : undefined
  const options = { ...init, redirect: 'error' as const, ...(dispatcher && { dispatcher }) }
  // Node's fetch takes a dispatcher of the package too; only the types of the two are not the same.
  return fetch(url, options as RequestInit)
}

/** A model on a laptop may think for many minutes before its first word, and a download has no limit at all. */
async function getPatientAgent(): Promise<Agent> {
  // Loaded at its first use: it would take a good part of the program's start.
  const { Agent } = await import('undici')
  patientAgent ??= new Agent({ headersTimeout: 0, bodyTimeout: 0 })
  return patientAgent
}
