/**
 * The sentence for the user about a failure: what the main process said, without the prefix that a failed request gets
 * on its way to the page. `fallback` is for a failure without words.
 */
export function errorMessage(error: unknown, fallback: string): string {
  const message = error instanceof Error ? error.message : ''
  const [, ...afterPrefix] = message.split('Error: ')
  return afterPrefix.join('Error: ').trim() || message || fallback
}
