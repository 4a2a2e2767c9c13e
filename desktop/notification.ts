// System notifications. They are told, not shown.

import { EventEmitter } from 'node:events'
import type { Members } from './electronTypes'
import { reportWish } from './report'
import { system } from './system'

/**
 * Holds a title and a body, empty strings unless given, until `show` hands them to `reportWish`.
 * The `show` event is emitted within that same call, so a listener must be attached before it.
 */
export class Notification extends EventEmitter {
  static isSupported(): boolean {
    return system.notifications
  }

  readonly title: string
  readonly body: string

  constructor({ title = '', body = '' }: Electron.NotificationConstructorOptions = {}) {
    super()
    this.title = title
    this.body = body
  }

  show(): void {
    // Asked at each call; when it is false, neither the report nor the event follows.
    if (!Notification.isSupported()) return
    reportWish('notification', { title: this.title, body: this.body })
    this.emit('show')
  }
}

Notification satisfies Members<typeof Electron.Notification, 'isSupported'> &
  (new (
    options?: Electron.NotificationConstructorOptions,
  ) => Members<Electron.Notification, 'title' | 'body' | 'show'>)
