// The address of the user's own model service, as main process and settings page judge it.

const WEB_ADDRESS = /^https?:\/\/([^/?#\s]+)\S*$/i

/** With the port, when one is given. Null for what is no address on the web. */
export function serviceHostOf(address: string): string | null {
  return WEB_ADDRESS.exec(address)?.[1]?.toLowerCase() ?? null
}

const OWN_HOST =
  /^(?:localhost|127\.0\.0\.1|\[::1\]|10(?:\.\d+){3}|192\.168(?:\.\d+){2}|172\.(?:1[6-9]|2\d|3[01])(?:\.\d+){2}|[^.:]+|.+\.(?:local|lan))(?::\d+)?$/

/** On this machine or in the firm's own network, where services seldom ask for a key. It says nothing of what may be sent there. */
export function isOwnService(address: string): boolean {
  return OWN_HOST.test(serviceHostOf(address) ?? '.')
}

/** Whether what the old address was trusted with, its key for one, is none of the new one's business. */
export function isOtherService(oldAddress: string, newAddress: string): boolean {
  const host = serviceHostOf(oldAddress)
  return host !== null && serviceHostOf(newAddress) !== host
}

/** Whoever stands between can read what goes there. */
export function isUnencrypted(address: string): boolean {
  return /^http:/i.test(address)
}

export function describeBadAddress(address: string): string {
  return `服务地址「${address}」不完整：要以 http:// 或 https:// 开头，冒号用半角`
}
