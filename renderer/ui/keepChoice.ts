import { CHOICE_NOT_KEPT, keepInPage } from './pageStorage'
import { toast } from './toast'

/** Keeps a choice of the user for later windows. This one follows it in any case. */
export function keepChoice(key: string, value: string): void {
  if (!keepInPage(key, value)) toast(CHOICE_NOT_KEPT, { tone: 'danger' })
}
