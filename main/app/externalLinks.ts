// Links that lead out of the program open in the system's browser or mail program.

import { shell } from 'electron'

const SAFE_PROTOCOLS = ['https:', 'http:', 'mailto:']

/** Any other scheme, local files included, could start a program in Kestrane's name. */
export function isSafeExternalUrl(url: string): boolean {
  return URL.canParse(url) && SAFE_PROTOCOLS.includes(new URL(url).protocol)
}

/** An address that is not safe is dropped. */
export function openExternalLink(url: string): void {
  if (isSafeExternalUrl(url)) void shell.openExternal(url)
}
