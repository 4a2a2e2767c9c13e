// Lets the user black out parts of an image before it goes to a model service, since only text can be masked.

import { pushEvent } from '../base/appWindows'
import { askUser, waitForTurn } from './userQuestions'

/** Answers the image to send as a data URL, or null: then it must not be sent. */
export async function reviewImageBeforeSend(
  dataUrl: string,
  host: string,
  signal?: AbortSignal,
): Promise<string | null> {
  const endTurn = await waitForTurn(signal)
  if (!endTurn) return null
  try {
    return await askUser<string | null>(
      (window, id) => pushEvent(window, 'onImagePreview', { id, dataUrl, host }),
      null,
      { signal },
    )
  } finally {
    endTurn()
  }
}
