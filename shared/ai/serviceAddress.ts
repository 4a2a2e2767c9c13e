// The address of the user's own model service, as main process and settings page judge it.

/** With the port, when one is given. What doesn't parse stays as it is written. */
export function hostOf(address: string): string {
  return URL.canParse(address) ? new URL(address).host : address
}

/** Why no request can go there, in a sentence for the user. Null when one can. */
export function refuseServiceAddress(address: string): string | null {
  const isWebAddress = URL.canParse(address) && /^https?:$/.test(new URL(address).protocol)
  return isWebAddress ? null : `服务地址「${address}」不完整：要以 http:// 或 https:// 开头，冒号用半角`
}
