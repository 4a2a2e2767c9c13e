// What differs between the systems that the program runs on.

export const IS_MAC = navigator.userAgent.includes('Mac')

/** How a shortcut with the system's main modifier key is written: "⌘ K" or "Ctrl+K". */
export function shortcutLabel(key: string): string {
  return IS_MAC ? `⌘ ${key}` : `Ctrl+${key}`
}
