// Whether the platform is ready. Much of Electron must not be used before, some of it only before.

let isPlatformReady = false

export function isReady(): boolean {
  return isPlatformReady
}

export function setReady(): void {
  isPlatformReady = true
}

export function requireReady(what: string): void {
  if (!isPlatformReady) throw new Error(`${what} before app is ready`)
}
