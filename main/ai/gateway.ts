// The maker's own model service.

const DEFAULT_GATEWAY = ''

/** Without a slash at its end. Empty when there is none: nothing is offered then, and nothing asked. */
export function gatewayBaseUrl(): string {
  return (process.env.KESTRANE_AI_GATEWAY?.trim() || DEFAULT_GATEWAY).replace(/\/+$/, '')
}

export function isGatewayAvailable(): boolean {
  return gatewayBaseUrl() !== ''
}
