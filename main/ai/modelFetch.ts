// The one place from which the program talks to model services.

import { Agent } from 'undici'
import { isLoopbackUrl } from './loopback'

/** A model on a laptop may think for many minutes before its first word, and a download has no limit at all. */
const patient = new Agent({ headersTimeout: 0, bodyTimeout: 0 })

/** A redirect fails: it would carry the text on to a host that nobody has asked about. */
export function fetchModel(url: string, init: RequestInit): Promise<Response> {
  const options = { ...init, redirect: 'error' as const, ...(isLoopbackUrl(url) ? { dispatcher: patient } : {}) }
  // Node's fetch takes a dispatcher of the package too; only the types of the two are not the same.
  return fetch(url, options as RequestInit)
}
