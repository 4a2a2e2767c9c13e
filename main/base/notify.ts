// Notifications of the operating system.

import { Notification } from 'electron'
import { bringToFront, listAppWindows } from './appWindows'

/** What nobody holds, macOS takes off the screen again, and its click is never heard. */
const shown: Notification[] = []
const MAX_HELD = 50

/** False when the system shows none. A click brings the program to the front, which Windows doesn't do by itself, or does what
 *  the caller says. */
export function showNotification(content: { title: string; body: string }, onClick = showFirstWindow): boolean {
  if (!Notification.isSupported()) return false
  const notification = new Notification(content)
  shown.push(notification)
  shown.splice(0, shown.length - MAX_HELD)
  notification.on('click', onClick)
  notification.on('failed', (_event, error) => console.error('Notification failed:', content.title, error))
  notification.show()
  return true
}

function showFirstWindow(): void {
  const [window] = listAppWindows()
  if (window) bringToFront(window)
}
