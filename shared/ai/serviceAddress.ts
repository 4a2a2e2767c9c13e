// The address of the user's own model service, as main process and settings page judge it.

const WEB_ADDRESS = /^https?:\/\/([^/?#\s]+)\S*$/i

/** With the port, when one is given. Null for what is no address on the web. */
export function serviceHostOf(address: string): string | null {
  return WEB_ADDRESS.exec(address)?.[1]?.toLowerCase() ?? null
}

/** Whether what the old address was trusted with, its key for one, is none of the new one's business. */
export function isOtherService(oldAddress: string, newAddress: string): boolean {
  const host = serviceHostOf(oldAddress)
  return host !== null && serviceHostOf(newAddress) !== host
}

export function describeBadAddress(address: string): string {
  return `服务地址「${address}」不完整：要以 http:// 或 https:// 开头，冒号用半角`
}
