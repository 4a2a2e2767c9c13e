// The one place from which the program talks to model services.

import type { Agent } from 'undici'
import { isLoopbackUrl } from './loopback'

let patientAgent: Agent | undefined

/** A redirect fails: it would carry the text on to a host that nobody has asked about. */
export async function fetchModel(url: string, init: RequestInit): Promise<Response> {
  // Loaded at its first use: it would take a good part of the program's start. The `fetch` of some Node versions forgets the
  // signal of a request that forbids redirects: a stopped answer would go on arriving, and be paid for.
  const { Agent, fetch } = await import('undici')
  // A model on a laptop may think for many minutes before its first word, and a download has no limit at all.
  patientAgent ??= new Agent({ headersTimeout: 0, bodyTimeout: 0 })
  const options = { ...init, redirect: 'error', ...(isLoopbackUrl(url) && { dispatcher: patientAgent }) }
  // The package does what the platform does, and only has types of its own.
  return (await fetch(url, options as never)) as unknown as Response
}
